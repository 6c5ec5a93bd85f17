#pragma once

#include <functional>
#include <string>
#include <vector>

#include "app/core/viewer/TaggedSkyObject.h"

namespace Corvane::Sky {
class SolarObject;
}

namespace Corvane::Kelvara2 {

/// What the camera follows: the selection first, then what people reached by zooming out of it.
class FollowStages {
public:
    using SkyObject = Sky::SkyObject;

    /// Hears of each new entry but those of `SetFollowed` and `Reset`.
    using Reaction = std::function<void(bool onSelection)>;
    explicit FollowStages(Reaction followedChanged)
        : followedChanged_(std::move(followedChanged)) {}

    const std::vector<FollowEntry>& Entries() const { return entries_; }
    /// Normally the last entry; null before the first selection.
    const FollowEntry& Followed() const { return followed_; }
    const FollowEntry& Previous() const { return previous_; }
    SkyObject* FollowedObject() const { return followed_ ? followed_->SkyObj : nullptr; }
    /// Place in the stack; -1 when it isn't there.
    int StageOf(const FollowEntry& entry) const;

    /// Leaves the entries alone.
    void SetFollowed(FollowEntry entry);
    /// `onSelection` begins a new stack.
    void Add(SkyObject* object, const std::string& tag, bool onSelection);
    /// Back to the selection.
    void Reset();

    void StageInwards();
    void StageOutwards();
    /// Keeps the second entry at the body where the selected spacecraft is.
    void FollowParentOfMission();

private:
    Reaction followedChanged_;
    std::vector<FollowEntry> entries_;
    FollowEntry followed_, previous_;
};

}  // namespace Corvane::Kelvara2
