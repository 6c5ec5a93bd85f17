#pragma once

#include <functional>

/// Threads for work that would hold up the main one. Results come back through whoever asked: the
/// pool promises nothing but that the action runs on one of its threads.
namespace Engine::ThreadPool {

/// Any thread. An action that throws is logged; one that comes while the pool ends is dropped.
void Run(std::function<void()> action);

/// Drops what hasn't begun, waits for what has, and ends the threads. The next `Run` starts new
/// ones. Called at the end of the layer, by its main thread.
void Join();

}  // namespace Engine::ThreadPool
