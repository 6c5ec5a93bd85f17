/*
 * Reads clips from JSON into one track for each node path, with keys sorted by time, and sets the
 * nodes by them. Apply looks up each node anew by its path and blends between the two keys around
 * the time. A clip holds no state of a run, so one can serve several animations.
 */
#include "engine/render/AnimationClip.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/assets/Resources.h"
#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/scene/Node.h"

namespace Engine {

namespace {

template <class T, class Convert>
void ReadKeys(std::vector<std::pair<float, T>>& keys, const Json& track, const char* name,
              Convert&& convert) {
    // Without keys the list stays empty, and Apply then leaves that property of the node alone.
    if (!track.contains(name))
        return;
    for (const Json& key : track[name]) {
        const auto numbers = key.get<std::vector<float>>();
        if (numbers.size() != 4)
            throw FormatError(
                fmt::format("{}: expected a time and three numbers, got {}", name, key.dump()));
        keys.emplace_back(numbers[0], convert(Vector3{numbers[1], numbers[2], numbers[3]}));
    }
    // Blending relies on this order. Keys of equal time stay as in the file, which allows a jump:
    // the later one counts from that time on.
    std::ranges::stable_sort(keys, {}, [](const auto& key) { return key.first; });
}

// Needs at least one key. Before the first and after the last key their values hold.
template <class T, class Blend>
T ValueAt(const std::vector<std::pair<float, T>>& keys, float time, Blend&& blend) {
    const auto after =
        std::ranges::find_if(keys, [&](const auto& key) { return key.first > time; });
    if (after == keys.begin())
        return keys.front().second;
    if (after == keys.end())
        return keys.back().second;
    const auto before = after - 1;
    // Keys at 0 and 2 give a share of 0.25 at time 0.5. The divisor is above 0, since the key
    // before is at or before the time and the one after is later.
    return blend(before->second, after->second,
                 (time - before->first) / (after->first - before->first));
}

[[maybe_unused]] const bool Registered =
    Resources::RegisterKind(".anim.json", [](const AssetFile& file) -> Ref<Asset> {
        return file.part.empty() ? Make<AnimationClip>(Json::parse(file.bytes)) : nullptr;
    });

}  // namespace

AnimationClip::AnimationClip(const Json& json) : length_(json.at("length").get<float>()) {
    // Written this way round, NaN is refused too. A looping animation divides by this length.
    if (!(length_ > 0))
        throw FormatError(fmt::format("length: expected seconds above 0, got {}", length_));
    const auto same = [](const Vector3& value) { return value; };
    for (const auto& [path, keys] : json.at("nodes").items()) {
        Track& track = tracks_.emplace_back();
        track.path = path;
        ReadKeys(track.positions, keys, "position", same);
        ReadKeys(track.rotations, keys, "rotation",
                 [](const Vector3& angles) { return Quaternion::Euler(angles); });
        ReadKeys(track.scales, keys, "scale", same);
    }
}

void AnimationClip::Apply(Node& root, float time) const {
    for (const Track& track : tracks_) {
        Node* node = track.path.empty() ? &root : root.Find(track.path);
        // A clip may name nodes that this tree lacks; the rest still moves.
        if (!node)
            continue;
        if (!track.positions.empty())
            node->SetLocalPosition(ValueAt(track.positions, time, Vector3::Lerp));
        if (!track.rotations.empty())
            node->SetLocalRotation(ValueAt(track.rotations, time, Quaternion::Slerp));
        if (!track.scales.empty())
            node->SetLocalScale(ValueAt(track.scales, time, Vector3::Lerp));
    }
}

}  // namespace Engine
