#pragma once

namespace Engine::MainThread {

/// Makes the calling thread the main one. Until then it is the thread that started the program.
void Claim();
bool IsCurrent();

}  // namespace Engine::MainThread
