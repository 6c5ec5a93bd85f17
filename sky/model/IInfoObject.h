#pragma once

#include <optional>
#include <string>
#include <vector>

#include "sky/model/ISearchObject.h"

namespace Corvane::Sky {

class INavigator;
class SkyObject;

/// What the information panel reads of an object.
class IInfoObject : public virtual INamedObject {
public:
    virtual std::string galleryTag() = 0;
    /// Whether the panel may offer the object's 3D view.
    virtual bool Allowed3D() = 0;
    virtual std::vector<std::string> GetFactsIdentifiers() = 0;
    /// The table of figures to show; none for an object without one.
    virtual std::optional<std::string> GetFiguresKind() = 0;
    virtual std::optional<std::string> GetInfographicsKind() = 0;
    /// The text of one figure; none when the key doesn't apply.
    virtual std::optional<std::string> GetValueForKey(const std::string& key, double JD,
                                                      SkyObject& sun, INavigator& navigator) = 0;
    /// Whether there is a map of named features.
    virtual bool AtlasAvailability() = 0;
    /// Tags of the spacecraft that went there; none when the object has no such list.
    virtual std::optional<std::vector<std::string>> Missions() = 0;
};

}  // namespace Corvane::Sky
