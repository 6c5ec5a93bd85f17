#pragma once

#include <memory>
#include <string>

namespace Corvane::Sky {
class SkyObject;
}

namespace Corvane::Kelvara2 {

/// An object that the camera follows, and why. Two entries for the same object are different ones,
/// so entries are shared and compared by address.
class TaggedSkyObject {
public:
    // The reasons
    static constexpr const char* Base = "base";    // selected, or the parent of what was
    static constexpr const char* Auto = "auto";    // a followed spacecraft left its body
    static constexpr const char* Solar = "solar";  // the Sun amid the whole solar system
    static constexpr const char* Star = "star";    // the Sun as a star among others

    TaggedSkyObject(Sky::SkyObject* object, std::string tag)
        : SkyObj(object), Tag(std::move(tag)) {}

    Sky::SkyObject* const SkyObj;
    const std::string Tag;

    Sky::SkyObject* GetObj() const { return SkyObj; }
    const std::string& GetTag() const { return Tag; }
};

using FollowEntry = std::shared_ptr<TaggedSkyObject>;

}  // namespace Corvane::Kelvara2
