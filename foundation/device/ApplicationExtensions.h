#pragma once

#include <functional>

/// Main thread.
namespace ApplicationExtensions {

/// `check` is asked before the program ends; false keeps it running. The number removes it again.
int AddCanQuitCheck(std::function<bool()> check);
void RemoveCanQuitCheck(int number);

/// Ends the program when no check objects, and forgets the checks then.
void Quit();

}  // namespace ApplicationExtensions

namespace ApplicationQuit {

/// Without asking anybody.
void DoQuit();

}  // namespace ApplicationQuit
