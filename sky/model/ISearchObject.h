#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/Ref.h"
#include "sky/model/SkyObjectType.h"

namespace Engine {
class Texture2D;
}

namespace Corvane::Sky {

/// What both contracts below have in common. An object answers it once for all of them.
class INamedObject {
public:
    virtual ~INamedObject() = default;

    /// The object's key in the text tables.
    virtual std::string tag() = 0;
    virtual SkyObjectType type() const = 0;
    virtual std::string Title() = 0;
    virtual std::string ShortTitle() = 0;
};

/// What the search index reads of an object.
class ISearchObject : public virtual INamedObject {
public:
    virtual std::optional<std::string> Comment() = 0;
    /// The texts under which it is found.
    virtual std::vector<std::string> Search() = 0;
    /// Null when there is no picture.
    virtual Engine::Ref<Engine::Texture2D> Icon() = 0;
    virtual std::string IconName() = 0;
    virtual std::string DefaultIconName() = 0;
};

}  // namespace Corvane::Sky
