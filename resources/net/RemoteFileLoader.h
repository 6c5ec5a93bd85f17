#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/core/Classes.h"
#include "engine/core/Event.h"
#include "engine/scene/Component.h"
#include "resources/net/RemoteFile.h"

namespace Corvane {

/// All transfers of large files, by their local paths. Several packs may want the same file; its
/// transfer stops when the last of them lets go. Main thread.
class RemoteFileLoader : public Engine::Component {
    ENGINE_CLASS(RemoteFileLoader)

public:
    /// Made on first use; survives scene changes.
    static RemoteFileLoader* Instance();
    /// Raised with the local path for each new file.
    static Engine::Event<std::string>& RemoteFileAdded();

    /// The file of this local path, with the address that it was first made with.
    RemoteFile& CreateRemoteFile(const std::string& remoteFileURL,
                                 const std::string& localFilePath);
    void RegisterDelegates(const std::string& inappID, const std::string& localFilePathKey,
                           RemoteFile::ProgressDelegate progress,
                           RemoteFile::CompleteDelegate complete);
    void StartFileProcessing(const std::string& localFilePathKey, const std::string& inappid);
    void StopFileProcessing(const std::string& localFilePathKey, const std::string& inappid);
    bool IsLoadingAnyFile(const std::string& inappID) const;

private:
    RemoteFile* Find(const std::string& localFilePath) const;

    std::map<std::string, std::unique_ptr<RemoteFile>> processingFiles_;
};

}  // namespace Corvane
