#pragma once

#include <string>

#include "foundation/device/VersionNumber.h"

/// Which build is running, as the packaged file versions.json tells it. Main thread.
namespace Versions {

struct Facts {
    std::string filePath;
    VersionNumber version{0, 0, 0};
    /// The version of the last start; 0.0 until `IsNewVersionLaunch` was asked.
    VersionNumber previousVersion;
    std::string gitHash = "Unknown";
    std::string bundleId = "Unknown";
    /// The file was read.
    bool isInited = false;
};

/// Read at the first question; may be changed.
Facts& Current();
/// Reads the file again. True when there is one.
bool Init();

VersionNumber Version();
VersionNumber PreviousVersion();
std::string GitHash();
std::string BundleId();
std::string FilePath();
bool IsInited();

/// Whether this is the first start of this version. All who ask in one run get the same answer.
bool IsNewVersionLaunch();

}  // namespace Versions
