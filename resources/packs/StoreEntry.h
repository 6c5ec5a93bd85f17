#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/JsonForward.h"
#include "resources/net/RemoteFile.h"
#include "resources/net/ThreadedExtractor.h"

namespace Corvane {

/// Kept in the preferences.
enum class StoreItemState : int32_t { NotInstalled = 0, Installing = 1, Installed = 2 };

/// What a person can do with a pack now.
enum class StoreActionButtonState : int32_t {
    Undefined = 0,
    Install = 1,
    Wait = 2,
    Download = 3,  // It is loading: the action pauses.
    Pause = 4,     // It isn't: the action goes on.
    Open = 5
};

/// A content pack: files that add finer ground or models to worlds. It loads them, unpacks an
/// archive, and goes on after any interruption, also in a later run. A bundle has no files of its
/// own but other packs. Main thread.
class StoreEntry {
public:
    /// Throws a FormatError for an id or a file name that isn't one plain name: both become paths.
    explicit StoreEntry(const Json& pack);
    /// Stands for a child whose own object comes later in the catalogue.
    explicit StoreEntry(std::string inappID);
    StoreEntry(const StoreEntry&) = delete;
    StoreEntry& operator=(const StoreEntry&) = delete;

    /// Where all packs lie; made when missing.
    static std::string StorageDir();

    const std::string inappID;
    std::string title_tag, description_tag;  // keys of the table "store"
    bool canOpen = false;
    bool enabled = false;
    std::string parentStoreID;

    Engine::Event<StoreEntry&> StateChanged;
    Engine::Event<StoreEntry&, float> ProgressChanged;
    Engine::Event<std::string> OnItemOpen;

    // --- State ---

    StoreItemState State() const { return state_; }
    void SetState(StoreItemState state);
    StoreActionButtonState ButtonState() const { return buttonState_; }
    void SetButtonState(StoreActionButtonState state);
    /// 0 to 1.
    float Progress() const { return progress_; }
    void SetProgress(float progress);
    /// It was here before and needs an update.
    bool PrevInstalled() const { return prevInstalled_; }
    void SetPrevInstalled(bool installed);
    /// Only the person lets it go on.
    bool IsUserPaused() const { return isUserPaused_; }
    void SetIsUserPaused(bool paused);
    /// As the last run left it. Once, after all children are known.
    void LoadState();

    StoreEntry* Parent() const { return parent_; }
    void SetParent(StoreEntry* parent) { parent_ = parent; }
    const std::vector<StoreEntry*>& Children() const { return children_; }
    void AddChild(StoreEntry& child);
    void ClearChildren() { children_.clear(); }
    void ChildStateChanged();
    void ForceStateChanged() { StateChanged.Raise(*this); }

    bool HasFiles() const { return !files_.empty(); }
    bool Hidden() const { return hidden_ && state_ == StoreItemState::NotInstalled; }
    int64_t DataSize() const;
    int64_t LoadedSize() const;
    bool ContentDownloaded() const;
    int Version() const;

    // --- What a person wants ---

    /// By the state of the button.
    void PerformAction(const std::string& buttonName = "");
    /// Not `manually`: after an interruption, unless the person paused it, its archive is always
    /// damaged, or it couldn't be unpacked in this run.
    void Install(bool manually);
    void PauseDownloadingContent();
    void Uninstall(bool forcedRemove);

    /// Files lie where an earlier layout of folders kept them.
    bool ShouldMoveFiles() const;
    void UninstallOlderFiles();

private:
    struct File {
        std::string name;
        int64_t size = 0, loaded = 0;

        std::string Path() const { return StorageDir() + "/" + name; }
        bool IsArchive() const { return name.ends_with(".zip"); }
    };

    bool NeedsExtract() const { return HasFiles() && files_.front().IsArchive(); }
    /// Null when all are there.
    File* FileToLoad();
    bool IsContentAvailable() const;
    float CalculateProgress() const;
    std::string DataURL(const File& file) const;
    std::string Folder() const { return StorageDir() + "/" + inappID; }
    void SetExtracted(bool extracted);

    void DownloadContent();
    void Complete();
    void OnExtracted(ThreadedExtractor::ExtractResult result);
    void OnCreatedRemoteFile(const std::string& path);
    void StoreEntryProgress(int64_t loaded, const std::string& path);
    void StoreEntryComplete(RemoteFile::LoadStatus status, const std::string& path);
    void InstallSubtree();

    std::vector<File> files_;
    bool hidden_ = false;
    StoreItemState state_ = StoreItemState::NotInstalled;
    StoreActionButtonState buttonState_ = StoreActionButtonState::Undefined;
    float progress_ = 0;
    bool prevInstalled_ = false, isUserPaused_ = false;
    bool extractInProgress_ = false, cantExtract_ = false;
    int badArchives_ = 0;  // of this run
    StoreEntry* parent_ = nullptr;
    std::vector<StoreEntry*> children_;
    Engine::Subscription fileAdded_;
};

}  // namespace Corvane
