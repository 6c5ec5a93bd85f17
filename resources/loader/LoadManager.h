#pragma once

#include <functional>
#include <string>

#include "engine/assets/AssetBundle.h"

/// Opens bundle files, each request for itself: nothing is counted, shared or closed. Nothing in
/// this program needs it: `AssetBundleLoader` does more. Any thread; needs the Dispatcher.
namespace Corvane::LoadManager {

/// Null when there is no such bundle. The bundle belongs to the callback.
using CompleteDelegate = std::function<void(const Engine::Ref<Engine::AssetBundle>&)>;

/// A path or an address. Reports in a later frame, but for missing plain files, which are answered
/// inside the call.
void LoadAsset(const std::string& path, CompleteDelegate complete);

}  // namespace Corvane::LoadManager
