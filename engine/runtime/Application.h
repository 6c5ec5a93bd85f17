#pragma once

#include <filesystem>
#include <functional>
#include <string>

#include "engine/core/Event.h"

namespace Engine::Application {

/// Folders with what comes with the program, what belongs to this user, and what may be deleted.
std::filesystem::path PackagedDataPath();
std::filesystem::path PersistentDataPath();
std::filesystem::path TemporaryCachePath();
std::filesystem::path DataPath();

std::string ProductName();
std::string BundleId();

/// Ends the program after this frame.
void Quit();
/// Opens a web or mail address with the desktop's program for it.
void OpenUrl(const std::string& address);

/// True: the program went to the background; false: it is back.
Event<bool>& Paused();
Event<std::string>& LowMemory();

/// `action` runs each time the layer has ended. Whatever a file keeps in static state is cleared
/// there, since one process may start and end the layer many times. Call it from a static object
/// or from the first use; an action stays for the whole process.
void OnReset(std::function<void()> action);
/// Called by the runtime at its end.
void RunResetActions();

}  // namespace Engine::Application
