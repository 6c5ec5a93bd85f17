/*
 * Derives the texts and the image of a search row from a sky object. A row either refers to an
 * object that is held elsewhere or owns one that was made for it. The texts come from the object
 * given at construction, while SkyObject() may look the body up again and return null.
 */
#include "app/screens/search/KelvaraSearchItem.h"

#include "app/core/viewer/SkyObjectExtensions.h"
#include "sky/model/Objects.h"
#include "sky/model/SearchIcon.h"
#include "sky/model/Star.h"
#include "sky/model/satellites/SatelliteSolarObject.h"
#include "ui/texts/Localization.h"

namespace Corvane::Kelvara2 {

KelvaraSearchItem::KelvaraSearchItem(Sky::SkyObject& object, bool accessible, bool selectable,
                                     const Kelvara2::SelectTime& time)
    : SelectTime(time), object_(object) {
    isAccessible = accessible;
    isSelectable = selectable;
}

KelvaraSearchItem::KelvaraSearchItem(std::unique_ptr<Sky::SkyObject> object, bool accessible,
                                     bool selectable)
    : KelvaraSearchItem(*object, accessible, selectable, Kelvara2::SelectTime::Nothing()) {
    // The delegated constructor has bound object_ to the pointee before this move. Moving the
    // pointer leaves the object where it is, so the reference stays valid.
    owned_ = std::move(object);
}

Sky::SkyObject* KelvaraSearchItem::SkyObject() const {
    // Only elliptical bodies that the row does not own are looked up again, by type and id; the
    // rest are returned as given.
    if (owned_ || !object_.IsElliptical())
        return &object_;
    const auto& bodies = Sky::Objects::Instance().map[object_.type()];
    const auto body = std::ranges::find(bodies, object_.id, &Sky::SkyObject::id);
    return body != bodies.end() ? *body : nullptr;
}

bool KelvaraSearchItem::IsEnabledInOrrery() const {
    return SkyObjectExtensions::IsEnabledInOrrery(SkyObject());
}

std::vector<std::string> KelvaraSearchItem::searchTexts() const {
    std::vector<std::string> texts = object_.Search();
    // Whoever writes in other letters still types "mars" at times.
    if (const auto english = Localization::FindEnglish("name_" + object_.tag(), "name"))
        texts.push_back(*english);
    return texts;
}

std::string KelvaraSearchItem::MakeName() const {
    return object_.name;
}

std::string KelvaraSearchItem::MakeDisplayName() const {
    if (const auto* satellite = dynamic_cast<Sky::SatelliteSolarObject*>(&object_))
        return Sky::SatelliteSolarObject::GetSearchName(satellite->name, satellite->idString);
    return object_.Title();
}

std::string KelvaraSearchItem::MakeComment() const {
    // A star shows its magnitude in the number format of the region; others show their own
    // comment, or nothing.
    const auto* star = dynamic_cast<Sky::Star*>(&object_);
    if (!star)
        return object_.Comment().value_or("");
    return Localization::Localize("VISUAL_MAGNITUDE_TAG_NAME", "infotags") + " " +
           Localization::RegionCultureInfo().FormatNumber(star->magnitude());
}

Engine::Ref<Engine::Texture2D> KelvaraSearchItem::MakeItemImage() const {
    const auto load = [](const std::string& icon) {
        return icon.empty() ? nullptr : Sky::LoadSearchIcon(icon);
    };
    // The object's own icon comes first. If its name is empty or loading gives null, the default
    // icon is tried, and the result may still be null.
    const auto image = load(SkyObjectExtensions::GetIconName(object_));
    return image ? image : load(object_.DefaultIconName());
}

}  // namespace Corvane::Kelvara2
