#pragma once

#include "engine/runtime/Routine.h"

namespace Engine::Android {
class StoragePermission;
}

namespace Corvane::Initializer {

/// The way to the archive with large content: asks the person for the permission to read and write
/// files, and downloads the archive when it is missing.
class ExpansionFileAccess {
public:
    /// Ends when the permissions are there and a missing archive is on its way. The object must
    /// outlive it.
    Engine::Routine Obtain();

    /// To be called each frame. True from the time when the archive is found, while the permissions
    /// hold.
    bool Update();

private:
    void AskToRead();
    void AskToWrite();
    void StartMissingDownload() const;

    bool isReady_ = false;
    bool permissionRequested_ = false;
    bool secondPermissionsRequested_ = false;
    Engine::Android::StoragePermission* plugin_ = nullptr;
};

}  // namespace Corvane::Initializer
