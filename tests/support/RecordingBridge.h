#pragma once

#include <fmt/ranges.h>

#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <set>
#include <string>
#include <thread>
#include <tuple>
#include <utility>
#include <vector>

#include "engine/bridge/Bridge.h"

namespace Engine {

/// Callers who wait for an answer that the test gives, now or later. Any thread.
template <class... A>
class Waiting {
public:
    using Callback = std::function<void(A...)>;

    /// Set: everybody gets this answer inside the call.
    std::optional<std::tuple<A...>> atOnce;

    void Add(Callback callback) {
        if (atOnce) {
            std::apply(callback, *atOnce);
            return;
        }
        const std::scoped_lock lock(mutex_);
        callbacks_.push_back(std::move(callback));
    }

    /// Calls all who wait, each once.
    void Answer(A... answer) {
        std::vector<Callback> callbacks;
        {
            const std::scoped_lock lock(mutex_);
            callbacks.swap(callbacks_);
        }
        for (const Callback& callback : callbacks)
            callback(answer...);
    }
    void AnswerFromAnotherThread(A... answer) {
        std::thread([&] { Answer(answer...); }).join();
    }

private:
    std::mutex mutex_;
    std::vector<Callback> callbacks_;
};

/// Every call with its arguments, in order: "Activity.MoveTaskToBack(true)". Any thread.
class CallRecord {
public:
    template <class... A>
    void Add(std::string_view operation, const A&... arguments) {
        const std::scoped_lock lock(mutex_);
        calls_.push_back(fmt::format("{}({})", operation, fmt::join(std::tie(arguments...), ", ")));
    }
    /// Takes them all out.
    std::vector<std::string> Take() {
        const std::scoped_lock lock(mutex_);
        return std::exchange(calls_, {});
    }

private:
    std::mutex mutex_;
    std::vector<std::string> calls_;
};

/// The device's services as a test wants them: they write down every call and give the answers that
/// the test has put into their fields. In place as long as this object lives.
class RecordingBridge {
    using Texts = std::vector<std::string>;
    using Text = std::string;
    using Values = std::map<std::string, std::string>;

    template <class S>
    struct Twin : S {
        using Service = S;
        explicit Twin(CallRecord& record) : calls(record) {}
        CallRecord& calls;
    };

public:
    RecordingBridge();
    ~RecordingBridge();
    RecordingBridge(const RecordingBridge&) = delete;
    RecordingBridge& operator=(const RecordingBridge&) = delete;

    /// Those since the last time.
    Texts TakeCalls() { return calls_.Take(); }

    struct Activity : Twin<Android::Activity> {
        using Twin::Twin;
        std::optional<Text> externalFilesDir = "/external";
        Text filesDir = "/internal";
        bool hasSettingsPage = true;
        int widthPixels = 1080;
        float density = 2.5f;

        std::optional<Text> ExternalFilesDir() override;
        Text FilesDir() override;
        void MoveTaskToBack(bool nonRoot) override;
        void ClearIntentData() override;
        bool OpenAppSettings() override;
        int WidthPixels() override { return widthPixels; }
        float Density() override { return density; }
    };

    /// Keeps what is put, like the real one.
    struct PreferenceFiles : Twin<Android::PreferenceFiles> {
        using Twin::Twin;
        void PutBool(const Text& container, std::string_view key, bool value) override;
        void PutInt(const Text& container, std::string_view key, int value) override;
        void PutFloat(const Text& container, std::string_view key, float value) override;
        void PutString(const Text& container, std::string_view key, Text value) override;
        void Remove(const Text& container, std::string_view key) override;
        void Clear(const Text& container) override;
        bool Commit(const Text& container) override;
    };

    struct SystemInfo : Twin<Android::SystemInfo> {
        using Twin::Twin;
        std::optional<int> sdkInt = 30;
        bool is24HourFormat = true;

        std::optional<int> SdkInt() override { return sdkInt; }
        bool Is24HourFormat() override { return is24HourFormat; }
    };

    struct Permissions : Twin<Android::Permissions> {
        using Twin::Twin;
        std::set<Text> granted;
        Waiting<int> results;

        bool Has(const Texts& names) override;
        void Request(const Texts& names, int code, Callback callback) override;
    };

    struct StoragePermission : Twin<Android::StoragePermission> {
        using Twin::Twin;
        bool isReady = true;
        bool granted = true;

        Android::StoragePermission* GetInstance() override;
        bool CheckPermissionsAndShowAlert() override;
    };

    struct ExpansionFiles : Twin<Android::ExpansionFiles> {
        using Twin::Twin;
        std::optional<Text> folder = "/expansion";
        std::optional<Text> mainFile = "/expansion/main.obb";

        std::optional<Text> Folder() override { return folder; }
        std::optional<Text> MainFile(const Text&) override { return mainFile; }
        void StartDownload() override;
    };

    struct PackageFiles : Twin<Android::PackageFiles> {
        using Twin::Twin;
        std::set<Text> existing;

        bool Exists(const Text& path) override;
    };

    struct RotationLock : Twin<Android::RotationLock> {
        using Twin::Twin;
        int autorotateSetting = 1;

        int AutorotateSetting() override { return autorotateSetting; }
    };

    struct Packages : Twin<Android::Packages> {
        using Twin::Twin;
        Texts installed;

        Texts Installed() override { return installed; }
    };

    struct Fullscreen : Twin<Android::Fullscreen> {
        using Twin::Twin;
        void SetFullscreen(bool fullscreen) override;
    };

    struct Addresses : Twin<Android::Addresses> {
        using Twin::Twin;
        bool works = true;

        bool Open(const Text& address) override;
    };

    struct AppIndexing : Twin<Android::AppIndexing> {
        using Twin::Twin;
        void Begin(const Text& action, const Text& title, const Text& url) override;
        void End(const Text& action, const Text& title, const Text& url) override;
    };

    /// One field at a time is enough for a test: `text` and the selection are those of all.
    struct TextFields : Twin<Android::TextFields> {
        using Twin::Twin;
        Text text;
        int selectionStart = 0;
        int selectionEnd = 0;
        bool hasKeyboard = false;
        /// Call it like a device does: from any thread.
        TextChanged textChanged;

        std::unique_ptr<Android::TextField> Make(TextChanged changed) override;
    };

    struct WebViews : Twin<Android::WebViews> {
        using Twin::Twin;
        bool available = true;
        /// The program's answer to a page that is about to be loaded.
        PageFilter filter;

        std::unique_ptr<Android::WebView> Make(const Text& name) override;
        void SetPageFilter(PageFilter newFilter) override { filter = std::move(newFilter); }
    };

    struct Sharing : Twin<Android::Sharing> {
        using Twin::Twin;
        bool works = true;

        bool OpenSharePanel(const Text& text, const Text& path, const Text& contentType) override;
        bool OpenSpecificSharePanel(const Text& target, const Text& text, const Text& path,
                                    const Text& contentType) override;
        bool SaveToGallery(const Text& title, const Text& description, const Text& album,
                           const Text& path) override;
        bool OpenRate(const Text& appId) override;
        void UpdateThumbnail(const Text& path) override;
        bool SendMail(const Text& to, const Text& subject, const Text& text,
                      const Text& attachment) override;
    };

    struct LocalNotifications : Twin<Android::LocalNotifications> {
        using Twin::Twin;
        bool enabled = true;

        bool AreEnabled() override { return enabled; }
        void Init() override;
        bool Schedule(int id, const DateTime& localTime, const Text& title, const Text& text,
                      const Text& payload, const Text& sound) override;
        bool Cancel(int id) override;
    };

    struct PushService : Twin<Android::PushService> {
        using Twin::Twin;
        Waiting<Text, Values> opened;

        void Start(const Text& appId, Opened callback) override;
    };

    struct Messaging : Twin<Android::Messaging> {
        using Twin::Twin;
        void Subscribe(const Text& topic) override;
        void Unsubscribe(const Text& topic) override;
    };

    struct CloudBackend : Twin<Android::CloudBackend> {
        using Twin::Twin;
        Waiting<Text> status;

        void CheckDependencies(Checked checked) override;
        void SetUserProperty(const Text& name, const Text& value) override;
    };

    struct CrashReports : Twin<Android::CrashReports> {
        using Twin::Twin;
        void Log(const Text& message) override;
        void Exception(const Text& message) override;
        void SetKey(const Text& name, const Text& value) override;
    };

    struct AnalyticsSdk : Twin<Android::AnalyticsSdk> {
        using Twin::Twin;
        void SetVersion(const Text& version) override;
        void Start(const Text& key) override;
        void Event(const Text& name, const Values& values) override;
        void BeginTimed(const Text& name, const Values& values) override;
        void EndTimed(const Text& name, const Values& values) override;
    };

    struct SocialSdk : Twin<Android::SocialSdk> {
        using Twin::Twin;
        Waiting<> ready;

        void Init(std::function<void()> callback) override;
        void ActivateApp() override;
    };

    struct SpeechRecognition : Twin<Android::SpeechRecognition> {
        using Twin::Twin;
        bool available = true;

        bool Available() override { return available; }
        void Start(const Text& locale) override;
        void Stop() override;
    };

    struct TextToSpeech : Twin<Android::TextToSpeech> {
        using Twin::Twin;
        bool available = true;
        float rate = 1;
        float pitch = 1;
        float volume = 1;
        Text language;

        bool Start() override;
        bool Speak(const Text& text) override;
        void Stop() override;
        void SetLanguage(const Text& value) override { language = value; }
        float Rate() override { return rate; }
        void SetRate(float value) override { rate = value; }
        float Pitch() override { return pitch; }
        void SetPitch(float value) override { pitch = value; }
        float Volume() override { return volume; }
        void SetVolume(float value) override { volume = value; }
    };

    struct Places : Twin<Android::Places> {
        using Twin::Twin;
        Waiting<bool> available;

        void CheckAvailable(Checked checked) override { available.Add(std::move(checked)); }
        void Start() override;
        void Stop() override;
    };

private:
    CallRecord calls_;

public:
    Activity activity{calls_};
    PreferenceFiles preferenceFiles{calls_};
    SystemInfo systemInfo{calls_};
    Permissions permissions{calls_};
    StoragePermission storagePermission{calls_};
    ExpansionFiles expansionFiles{calls_};
    PackageFiles packageFiles{calls_};
    RotationLock rotationLock{calls_};
    Packages packages{calls_};
    Fullscreen fullscreen{calls_};
    Addresses addresses{calls_};
    AppIndexing appIndexing{calls_};
    TextFields textFields{calls_};
    WebViews webViews{calls_};
    Sharing sharing{calls_};
    LocalNotifications localNotifications{calls_};
    PushService pushService{calls_};
    Messaging messaging{calls_};
    /// Links come through its event.
    Android::DynamicLinks dynamicLinks;
    CloudBackend cloudBackend{calls_};
    CrashReports crashReports{calls_};
    AnalyticsSdk analyticsSdk{calls_};
    SocialSdk socialSdk{calls_};
    SpeechRecognition speechRecognition{calls_};
    TextToSpeech textToSpeech{calls_};
    Places places{calls_};
};

}  // namespace Engine
