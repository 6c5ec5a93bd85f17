#pragma once

#include <functional>
#include <string>

/// Newer elements of comets and asteroids, from a server. They are merged into the database, which
/// tells `ObjectsDB::OnUpdateEllipticals`. Main thread.
namespace Corvane::Sky::EllipticalUpdates {

/// Without a server nothing happens.
void Request(std::function<void()> updateCompleted);
/// Takes two answers of the server: elements and descriptions. False, with a log line, when they
/// can't be used.
bool Merge(const std::string& elements, const std::string& info);

}  // namespace Corvane::Sky::EllipticalUpdates
