#pragma once

#include <string>
#include <vector>

#include "engine/core/Event.h"

namespace Corvane {

/// Gives the program another icon.
class IconChanger {
public:
    virtual ~IconChanger() = default;
    virtual bool IsSupportOnDevice() const = 0;
    virtual bool ChangeIcon(const std::string& iconName) = 0;
};

/// This platform keeps the icon that it was given.
class AlternateIconsChanger : public IconChanger {
public:
    bool IsSupportOnDevice() const override { return false; }
    bool ChangeIcon(const std::string&) override { return false; }
};

/// The icons that a person may choose from. This program has only one and doesn't ask.
class AlternateIcons {
public:
    AlternateIcons(std::vector<std::string> alternateIcons, std::string defaultIcon);

    const std::string& CurrentIcon() const { return currentIcon_; }
    void SetCurrentIcon(std::string iconName) { currentIcon_ = std::move(iconName); }
    bool IsSupportOnDevice() const { return iconChanger_.IsSupportOnDevice(); }

    /// Another one of the list, if nobody objects.
    bool IsAvaliable(const std::string& iconName) const;
    bool SetIcon(const std::string& iconName);

    /// The last answer counts.
    Engine::MultiFunction<bool(std::string)> AvaliableIconEvent;

private:
    std::vector<std::string> alternateIcons_;
    std::string currentIcon_;
    AlternateIconsChanger iconChanger_;
};

}  // namespace Corvane
