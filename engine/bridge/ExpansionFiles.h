#pragma once

#include <optional>
#include <string>

namespace Engine::Android {

/// The archive with large content that comes beside the program. The settings "ExpansionFolder" and
/// "ExpansionFile" say where it lies; "ExpansionSource" names the file that a download copies. By
/// default a small archive that the build makes is in place.
class ExpansionFiles {
public:
    virtual ~ExpansionFiles() = default;

    /// None when the storage isn't available.
    virtual std::optional<std::string> Folder();
    /// The archive in this folder; none while it is missing.
    virtual std::optional<std::string> MainFile(const std::string& folder);
    /// Works on another thread; `MainFile` finds the archive when it is complete.
    virtual void StartDownload();
};

}  // namespace Engine::Android
