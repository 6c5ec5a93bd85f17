/*
 * Keeps the list of icons and the current one, and changes it only when the icon is listed,
 * differs from the current one, meets no objection and is accepted by the changer.
 */
#include "foundation/device/AlternateIcons.h"

#include <algorithm>

namespace Corvane {

AlternateIcons::AlternateIcons(std::vector<std::string> alternateIcons, std::string defaultIcon)
    : alternateIcons_(std::move(alternateIcons)), currentIcon_(std::move(defaultIcon)) {}

bool AlternateIcons::IsAvaliable(const std::string& iconName) const {
    const bool isKnown = std::find(alternateIcons_.begin(), alternateIcons_.end(), iconName) !=
                         alternateIcons_.end();
    if (!isKnown || iconName == currentIcon_)
        return false;
    // Without handlers nobody can object, so the answer is yes.
    return !AvaliableIconEvent.HasHandlers() || AvaliableIconEvent.Raise(iconName);
}

bool AlternateIcons::SetIcon(const std::string& iconName) {
    if (!IsAvaliable(iconName) || !iconChanger_.ChangeIcon(iconName))
        return false;
    currentIcon_ = iconName;
    return true;
}

}  // namespace Corvane
