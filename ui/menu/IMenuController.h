#pragma once

#include <optional>
#include <string>

#include "engine/core/Event.h"
#include "foundation/numbers/Range.h"

namespace Corvane::Interface::Menu {

/// The menu's host. Rows and lists ask it by the rows' names, and know nothing of settings.
/// A name of a setting or an action that it doesn't hold is an error.
class IMenuController {
public:
    virtual ~IMenuController() = default;

    /// The screen has got another shape.
    virtual Engine::Event<>& OrientationChanged() = 0;

    virtual bool IsItemEnabled(const std::string& name) = 0;
    /// Also asked about the headers of sections, by their text keys.
    virtual bool IsItemVisible(const std::string& name) = 0;
    /// None: every row but the last of its section has a line below it.
    virtual std::optional<bool> ItemHasSeparator(const std::string& name) = 0;

    virtual void PlayClick() = 0;
    virtual void PerformAction(const std::string& name,
                               const std::optional<std::string>& parameter) = 0;
    /// Before a row loads a page: whether it may.
    virtual bool PerformResultAction(const std::string& name, const std::string& parameter) = 0;

    virtual bool GetBoolean(const std::string& name) = 0;
    virtual void SetBoolean(const std::string& name, bool value) = 0;
    virtual std::string GetString(const std::string& name) = 0;
    virtual void SetString(const std::string& name, const std::string& value) = 0;
    /// From 0 to 1.
    virtual float GetFloat(const std::string& name) = 0;
    virtual void SetFloat(const std::string& name, float value) = 0;
    virtual FloatRange GetFloatRange(const std::string& name) = 0;
    virtual void SetFloatRange(const std::string& name, const FloatRange& value) = 0;

    /// Points. A header's height of 0 or less means the usual one.
    virtual float DefaultItemHeight() const = 0;
    virtual float DefaultSectionHeaderHeight() const = 0;
    /// Whether the first page has a title bar.
    virtual bool UseDefaultRootTitleBar() const = 0;
    /// Template of a section's header, below "Templates/Interface/".
    virtual std::string GetMenuSectionHeaderPath() const = 0;
};

}  // namespace Corvane::Interface::Menu
