#pragma once

#include <filesystem>
#include <functional>

namespace Engine {

class RenderTarget;

/// Pictures of finished frames.
namespace ScreenCapture {

/// Writes the present frame as an upright PNG once all has been drawn. A relative name lies in the
/// persistent folder. `done` gets the whole path; an empty one when it failed, also without a
/// context.
void Request(const std::filesystem::path& file,
             std::function<void(const std::filesystem::path&)> done = nullptr);

/// Called with the finished frame.
void Write(RenderTarget& screen);

}  // namespace ScreenCapture

}  // namespace Engine
