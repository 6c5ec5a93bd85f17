#pragma once

#include <string>

/// A random name for this installation, which servers see. Main thread.
namespace Corvane::Service::ViewerState {

/// Made at the first question ever, and then kept.
std::string Id();

}  // namespace Corvane::Service::ViewerState
