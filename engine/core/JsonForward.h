#pragma once

#include <nlohmann/json_fwd.hpp>

namespace Engine {
template <class Key, class T, class, class Allocator>
class JsonObject;
}  // namespace Engine

/// Ordered, because many files rely on the order of their members.
///
/// For headers that only hand values on: the library itself is slow to compile. Sources that look
/// into a value include `engine/core/Json.h`.
using Json = nlohmann::basic_json<Engine::JsonObject>;
