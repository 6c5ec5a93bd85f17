#include "resources/net/RemoteFileLoader.h"

#include <algorithm>
#include <utility>

#include "engine/runtime/Application.h"
#include "engine/scene/Node.h"

namespace Corvane {

using Engine::Node;

ENGINE_REGISTER(Corvane::RemoteFileLoader, "RemoteFileLoader")
void RemoteFileLoader::Describe(Engine::ClassBuilder<RemoteFileLoader>&) {}

RemoteFileLoader* RemoteFileLoader::Instance() {
    static Engine::Ref<RemoteFileLoader> instance;
    if (!instance) {
        Node* node = Node::Create("RemoteFileLoader");
        node->KeepAcrossLoads();
        instance = node->Add<RemoteFileLoader>();
    }
    return instance.Get();
}

Engine::Event<std::string>& RemoteFileLoader::RemoteFileAdded() {
    static auto& added = Engine::Application::PerRun<Engine::Event<std::string>>();
    return added;
}

RemoteFile& RemoteFileLoader::CreateRemoteFile(const std::string& remoteFileURL,
                                               const std::string& localFilePath) {
    std::unique_ptr<RemoteFile>& file = processingFiles_[localFilePath];
    if (!file) {
        file = std::make_unique<RemoteFile>(remoteFileURL, localFilePath);
        RemoteFileAdded().Raise(localFilePath);
    }
    return *file;
}

void RemoteFileLoader::RegisterDelegates(const std::string&, const std::string& localFilePathKey,
                                         RemoteFile::ProgressDelegate progress,
                                         RemoteFile::CompleteDelegate complete) {
    if (RemoteFile* file = Find(localFilePathKey))
        file->RegisterDelegates(std::move(progress), std::move(complete));
}

void RemoteFileLoader::StartFileProcessing(const std::string& localFilePathKey,
                                           const std::string& inappid) {
    RemoteFile* file = Find(localFilePathKey);
    if (!file)
        return;
    auto& ids = file->loaderIDs;
    if (std::find(ids.begin(), ids.end(), inappid) == ids.end())
        ids.push_back(inappid);
    StartRoutine(file->Download());
}

void RemoteFileLoader::StopFileProcessing(const std::string& localFilePathKey,
                                          const std::string& inappid) {
    RemoteFile* file = Find(localFilePathKey);
    if (file && std::erase(file->loaderIDs, inappid) > 0 && file->loaderIDs.empty())
        file->ReadingFinished();
}

bool RemoteFileLoader::IsLoadingAnyFile(const std::string& inappID) const {
    return std::any_of(processingFiles_.begin(), processingFiles_.end(), [&](const auto& entry) {
        const auto& ids = entry.second->loaderIDs;
        return std::find(ids.begin(), ids.end(), inappID) != ids.end();
    });
}

RemoteFile* RemoteFileLoader::Find(const std::string& localFilePath) const {
    const auto file = processingFiles_.find(localFilePath);
    return file == processingFiles_.end() ? nullptr : file->second.get();
}

}  // namespace Corvane
