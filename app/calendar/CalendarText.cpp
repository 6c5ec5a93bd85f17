/*
 * Tells string table references from plain text by their marks, and localizes only the references.
 */
#include "app/calendar/CalendarText.h"

#include "ui/toolkit/drawing/SpriteText.h"

namespace Corvane::Kelvara2::CalendarText {

bool IsReference(const std::string& text) {
    constexpr size_t Marks = 4;
    // The length rules out "%%%", whose marks would overlap.
    return text.size() > Marks && text.starts_with("%%") && text.ends_with("%%");
}

std::string Read(const std::string& text) {
    return IsReference(text) ? Interface::SpriteText::LocalizeString(text) : text;
}

}  // namespace Corvane::Kelvara2::CalendarText
