/*
 * Turns a category document into one of two kinds of category and supplies its texts, picture and
 * icon cell. Create picks the kind from what data names; the base constructor keeps the raw
 * strings, and Name and Description pass them through CalendarText at each call. A category by
 * type falls back on eventType for what its own document leaves empty. That pointer is null after
 * construction, and until it is set the icon is empty and the texts are the category's own.
 */
#include "app/calendar/CalendarCategory.h"

#include <algorithm>
#include <string_view>
#include <utility>

#include "app/calendar/CalendarText.h"
#include "engine/core/Json.h"
#include "foundation/texts/JsonMembers.h"

namespace Corvane::Kelvara2 {

std::shared_ptr<CalendarCategory> CalendarCategory::Create(const Json& document) {
    const Json& data = document.at("data");
    // The type is asked first, so a document that names both an eventType and an object becomes a
    // category by type.
    if (!TextOrEmpty(data, "eventType").empty())
        return std::make_shared<CalendarCategoryByType>(document);
    if (!TextOrEmpty(data, "object").empty())
        return std::make_shared<CalendarCategoryByObject>(document);
    return nullptr;
}

CalendarCategory::CalendarCategory(const Json& document)
    : categoryID_(TextOrEmpty(document, "_id")) {
    const Json& data = document.at("data");
    name_ = TextOrEmpty(data, "name");
    description_ = TextOrEmpty(data, "description");
    mediaID_ = TextOrEmpty(data, "media");
}

std::string CalendarCategory::Name() const {
    return CalendarText::Read(name_);
}

std::string CalendarCategory::Description() const {
    return CalendarText::Read(description_);
}

// --- By type ---

CalendarCategoryByType::CalendarCategoryByType(const Json& document)
    : CalendarCategory(document), EventTypeID(TextOrEmpty(document.at("data"), "eventType")) {}

std::string CalendarCategoryByType::Name() const {
    // Emptiness is tested after reading, so a name whose text reads as empty falls back as well.
    const std::string own = CalendarCategory::Name();
    return own.empty() && eventType ? eventType->Name() : own;
}

std::string CalendarCategoryByType::Description() const {
    const std::string own = CalendarCategory::Description();
    return own.empty() && eventType ? eventType->Description() : own;
}

std::string CalendarCategoryByType::MediaID() const {
    const std::string own = CalendarCategory::MediaID();
    return own.empty() && eventType ? eventType->MediaID() : own;
}

Engine::Rect CalendarCategoryByType::IconRect() const {
    return eventType ? eventType->IconRect() : Engine::Rect{};
}

// --- By object ---

CalendarCategoryByObject::CalendarCategoryByObject(const Json& document)
    : CalendarCategory(document), ObjectID(TextOrEmpty(document.at("data"), "object")) {}

Engine::Rect CalendarCategoryByObject::IconRect() const {
    // Cells are in points of the sheet that CalendarFormatter::Icon loads: "6-25544" starts at 40,
    // 120, which is pixel 80, 240 at scale 2. An id that isn't listed gets the empty rectangle.
    static constexpr std::pair<std::string_view, Engine::Rect> icons[] = {
        {"6-25544", {40, 120, 40, 40}},        // the space station
        {"6-20580", {0, 120, 40, 40}},         // Hubble
        {"10-201107001", {80, 120, 40, 40}},   // Curiosity
        {"10-199706101", {120, 120, 40, 40}},  // Cassini
        {"10-200600101", {0, 160, 40, 40}},    // New Horizons
    };
    const auto* icon =
        std::ranges::find(icons, ObjectID, &std::pair<std::string_view, Engine::Rect>::first);
    return icon == std::end(icons) ? Engine::Rect{} : icon->second;
}

}  // namespace Corvane::Kelvara2
