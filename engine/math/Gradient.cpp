/*
 * Evaluates a gradient whose colours and alphas have separate keys, each looked up by Between.
 */
#include "engine/math/Gradient.h"

namespace Engine {

namespace {

/// Finds the two keys around t and the weight of the second.
template <class Key, class Blend>
auto Between(const std::vector<Key>& keys, float t, Blend blend) {
    // Needs at least one key, and keys in ascending time. With keys at 0, 0.5 and 1, t = 0.6 lies
    // between the last two with weight 0.2. Outside the keys, both ends are the same key.
    size_t next = 0;
    while (next < keys.size() && keys[next].time <= t)
        ++next;
    const Key& to = keys[std::min(next, keys.size() - 1)];
    const Key& from = next == 0 ? to : keys[next - 1];
    return blend(from, to, Math::InverseLerp(from.time, to.time, t));
}

}  // namespace

Color Gradient::Evaluate(float t) const {
    Color color = Color::White;
    if (!colorKeys.empty())
        color = Between(colorKeys, t, [](const ColorKey& from, const ColorKey& to, float weight) {
            return Color::Lerp(from.color, to.color, weight);
        });
    // Alpha comes from alphaKeys alone; a colour key's own is dropped.
    color.a = 1;
    if (!alphaKeys.empty())
        color.a = Between(alphaKeys, t, [](const AlphaKey& from, const AlphaKey& to, float weight) {
            return Math::Lerp(from.alpha, to.alpha, weight);
        });
    return color;
}

}  // namespace Engine
