/*
 * Gives rows without a real sky object a title and an icon. The tag is kept as the name, which is
 * the key for the title; the type alone picks the icon.
 */
#include "app/screens/search/SearchObjectGroup.h"

#include "engine/render/Texture2D.h"
#include "sky/model/SearchIcon.h"
#include "ui/texts/Localization.h"

namespace Corvane::Kelvara2 {

using Sky::SkyObjectType;

SearchObjectGroup::SearchObjectGroup(const std::string& tag, SkyObjectType type) : type_(type) {
    name = tag;
}

std::string SearchObjectGroup::Title() {
    // Looked up on first use and kept, so later calls need not go to the table.
    if (!title_)
        title_ = Localization::Localize(name, "name");
    return *title_;
}

std::string SearchObjectGroup::IconName() {
    switch (type_) {
        case SkyObjectType::Asteroid:
            return "Asteroids/Asteroid";
        case SkyObjectType::Comet:
            return "Other/Comet";
        case SkyObjectType::Dwarf:
            return "Dwarfs/Dwarf";
        case SkyObjectType::MeteorShower:
            return "Other/MeteorShower";
        case SkyObjectType::Satellite:
            return "Other/Satellites";
        case SkyObjectType::None:
            return "Other/Search";
        // Other types have no group icon; Icon() turns the empty name into null without loading
        // anything.
        default:
            return {};
    }
}

Engine::Ref<Engine::Texture2D> SearchObjectGroup::Icon() {
    const std::string icon = IconName();
    return icon.empty() ? nullptr : Sky::LoadSearchIcon(icon);
}

}  // namespace Corvane::Kelvara2
