#pragma once

#include <string>

#include "engine/core/Event.h"

namespace Corvane::Sky {
class SkyObject;
}

/// The exhibit mode: an organisation's screen that shows one object and what belongs to it. A link
/// begins it, and the end of the program ends it. Main thread.
namespace Corvane::Kelvara2::LockObjectManager {

bool IsLocked();
/// Null when nothing is locked.
Sky::SkyObject* LockObject();
/// Set the organisation first. Null ends the mode.
void SetLockObject(Sky::SkyObject* object);
/// Another object is locked, or none any more.
Engine::Event<>& LockChanged();

const std::string& LockOrganization();
/// The screen of "Brennick" never sleeps.
void SetLockOrganization(const std::string& name);
bool IsBrennickVersion();

/// Whether people may go there: the locked object and what goes round it now.
bool IsObjectAvailable(Sky::SkyObject* object);

}  // namespace Corvane::Kelvara2::LockObjectManager
