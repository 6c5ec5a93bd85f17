#pragma once

/// What floats above the whole picture sees each event first: text fields, then web views.
namespace Engine::ScreenInput {

/// Called by whoever puts something there.
void Follow();

}  // namespace Engine::ScreenInput
