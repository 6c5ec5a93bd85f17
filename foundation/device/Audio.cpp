/*
 * Plays short interface sounds through one source and background music through another, both owned
 * by a single player that the static calls reach through instance_. A name goes to
 * PlaySoundInstance, which checks the user's switches before a clip is loaded from built-in
 * resources or an external bundle. Categories can be played once a catalogue is loaded. In each
 * frame SuperviseMusic compares the wish for music with what the background source does, and
 * volumeFade_ moves the volume.
 */
#include "foundation/device/Audio.h"

#include "engine/assets/Resources.h"
#include "engine/audio/AudioListener.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/math/Random.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"

using Corvane::MathLib::Curve;
using Engine::AudioClip;
using Engine::AudioSource;
using Engine::Node;
using Engine::Ref;

ENGINE_REGISTER(Audio, "Audio")

void Audio::Describe(Engine::ClassBuilder<Audio>& c) {
    c.Field("_backgroundSource", &Audio::backgroundSource_)
        .Field("_interfaceSource", &Audio::interfaceSource_)
        .Field("playMusicAutomaticaly", &Audio::playMusicAutomaticaly);
}

Ref<Audio> Audio::instance_;

namespace {

constexpr float VolumeScale = 0.15f;
constexpr float FadeSeconds = 1;
constexpr float SilenceBeforeMusic = 0.2f;  // seconds
constexpr float ResumeDelay = 2;            // seconds
constexpr const char* Buttons = "Buttons";
constexpr const char* Background = "Background";

// Runs at static initialisation to register the reset; the value itself carries nothing. The hooks
// are static and would otherwise outlast a reset.
[[maybe_unused]] const bool cleared = [] {
    Engine::Application::OnReset([] {
        Audio::IsSoundsOn = nullptr;
        Audio::IsMusicOn = nullptr;
        Audio::CustomVolume = nullptr;
        Audio::GetExternalCatalog = nullptr;
        Audio::GetExternalAssetBundle = nullptr;
    });
    return true;
}();

// "Buttons/Click 1" gives "Click 1". Without a slash rfind returns npos, and npos + 1 wraps to 0,
// so the whole path comes back.
std::string LastPart(const std::string& path) {
    return path.substr(path.rfind('/') + 1);
}

/// Says that loading has ended however the routine ends, also when it is stopped half-way.
struct LoadingMark {
    explicit LoadingMark(bool& isLoading, Audio* audio) : isLoading(isLoading), audio(audio) {
        isLoading = true;
    }
    LoadingMark(const LoadingMark&) = delete;
    ~LoadingMark() {
        // The flag is a member of the player, so it may be written only while the player still
        // exists.
        if (audio)
            isLoading = false;
    }
    bool& isLoading;
    Ref<Audio> audio;
};

// Malformed text, empty text included, and a JSON null give an empty map; a wrong shape throws.
// Entries that are not strings are skipped: {"Buttons": ["a", 3]} keeps just "a".
std::map<std::string, std::vector<std::string>> ParseCatalog(const std::string& text) {
    std::map<std::string, std::vector<std::string>> categories;
    const Json json = Json::parse(text, nullptr, false);
    if (json.is_discarded() || json.is_null())
        return {};
    if (!json.is_object())
        throw Engine::FormatError("expected an object of categories");
    for (const auto& [category, clips] : json.items()) {
        if (!clips.is_array())
            throw Engine::FormatError("expected a list of clips in \"" + category + "\"");
        for (const Json& clip : clips)
            if (clip.is_string())
                categories[category].push_back(clip.get<std::string>());
    }
    return categories;
}

}  // namespace

Audio* Audio::Instance() {
    Launch();
    return instance_.Get();
}

void Audio::Launch() {
    if (instance_)
        return;
    instance_ = Node::FindFirst<Audio>();
    if (instance_)
        return;
    Node* node = Node::Create("Audio");
    node->KeepAcrossLoads();
    instance_ = node->Add<Audio>();
}

void Audio::PlayClick() {
    Launch();
    PlayOneOfCategory(Buttons);
}

void Audio::PlayOneOfCategory(const std::string& category) {
    if (instance_)
        instance_->PlayOneOfCategory(category, true);
}

void Audio::PlayOneMusicOfCategory(const std::string& category) {
    if (instance_)
        instance_->PlayOneOfCategory(category, false);
}

void Audio::PlaySound(const std::string& name, bool oneShot) {
    if (instance_)
        instance_->PlaySoundInstance(name, oneShot);
}

void Audio::StopMusic() {
    if (instance_)
        instance_->backgroundSource_->Stop();
}

void Audio::StopSound() {
    if (instance_)
        instance_->interfaceSource_->Stop();
}

float Audio::Volume() {
    return instance_ ? instance_->backgroundSource_->Volume() : 1;
}

void Audio::SetVolume(float volume) {
    if (instance_)
        instance_->backgroundSource_->SetVolume(volume);
}

float Audio::InterfaceVolume() {
    return instance_ ? instance_->interfaceSource_->Volume() : 1;
}

void Audio::SetInterfaceVolume(float volume) {
    if (instance_)
        instance_->interfaceSource_->SetVolume(volume);
}

void Audio::SetExternalAudio() {
    if (instance_)
        instance_->Reload();
}

void Audio::OnCreate() {
    // A scene may have set both.
    if (!backgroundSource_) {
        backgroundSource_ = GetNode()->Add<AudioSource>();
        backgroundSource_->SetLoop(true);
    }
    if (!interfaceSource_)
        interfaceSource_ = GetNode()->Add<AudioSource>();
    if (!GetNode()->Get<Engine::AudioListener>())
        GetNode()->Add<Engine::AudioListener>();
    // Prepare reaches the background source through instance_ in SetVolume, so the sources and
    // instance_ must be set first.
    instance_ = this;
    Prepare();
}

void Audio::Prepare() {
    Reload();
    if (WantsMusic())
        SetVolume(1);
}

// The remembered indices belong to the old lists. With a stale 5 and a new list of 3 clips, the
// draw would cover just 0 and 1 and leave out clip 2.
void Audio::Reload() {
    LoadAudioCatalog(GetCatalogJSON());
    lastIndices_.clear();
}

std::optional<std::string> Audio::GetCatalogJSON() {
    if (GetExternalCatalog)
        if (const auto catalog = GetExternalCatalog()) {
            useExternalAudio_ = true;
            return catalog;
        }
    const Ref<Engine::TextAsset> builtIn =
        Engine::Resources::Load<Engine::TextAsset>("Sounds/sounds");
    return builtIn ? std::optional(builtIn->Text()) : std::nullopt;
}

void Audio::LoadAudioCatalog(const std::optional<std::string>& jsonCatalog) {
    // The old catalogue goes first, so that a FormatError leaves an empty map and not the previous
    // categories.
    soundsByCategory_.emplace();
    try {
        soundsByCategory_ = ParseCatalog(jsonCatalog.value_or(""));
    } catch (const Engine::FormatError& error) {
        Engine::Log::Exception("Audio: sound catalogue", error);
    }
}

void Audio::PlayOneOfCategory(const std::string& category, bool oneShot) {
    if (!soundsByCategory_) {
        Engine::Log::Info("Cant play " + category + " audio, sounds json doesnt exist");
        return;
    }
    const auto clips = soundsByCategory_->find(category);
    if (clips == soundsByCategory_->end() || clips->second.empty())
        return;
    const auto last = lastIndices_.try_emplace(category, -1).first;
    last->second = RandomIndexWithoutRepeat(static_cast<int>(clips->second.size()), last->second);
    PlaySoundInstance(category + "/" + clips->second[static_cast<size_t>(last->second)], oneShot);
}

// Draws from one value fewer and steps over the last index: with count 4 and lastIndex 1, a draw
// of 0, 1 or 2 becomes 0, 2 or 3. The caller keeps empty lists out, as PlayOneOfCategory does.
int Audio::RandomIndexWithoutRepeat(int count, int lastIndex) {
    if (count == 1 || lastIndex < 0)
        return Engine::Random::Range(0, count);
    const int index = Engine::Random::Range(0, count - 1);
    return index >= lastIndex ? index + 1 : index;
}

void Audio::PlaySoundInstance(const std::string& name, bool oneShot) {
    if (!oneShot) {
        if (WantsMusic())
            StartRoutine(LoadMusic(name));
        return;
    }
    const bool isOn = !IsSoundsOn || IsSoundsOn();
    // A muted interface source ends here, since LoadSound divides by its volume.
    if (isOn && InterfaceVolume() != 0)
        LoadSound(name);
}

void Audio::LoadSound(const std::string& soundPath) {
    if (useExternalAudio_) {
        const Ref<Engine::AssetBundle> bundle =
            GetExternalAssetBundle ? GetExternalAssetBundle() : nullptr;
        expSound_ = bundle ? bundle->LoadAsset<AudioClip>(LastPart(soundPath)) : nullptr;
    } else {
        expSound_ = Engine::Resources::Load<AudioClip>("Sounds/" + soundPath);
    }
    // CustomVolume is passed on as it is. Without it the scale rises as the source's own volume
    // falls: 0.15 at volume 1, 0.3 at volume 0.5.
    if (expSound_)
        interfaceSource_->PlayOneShot(
            expSound_, CustomVolume ? CustomVolume() : VolumeScale / interfaceSource_->Volume());
}

// The path is taken by value because the routine may outlive its caller's string. The mark lives
// as long as the routine, so PlayNextMusic starts no second load during the wait.
Engine::Routine Audio::LoadMusic(std::string musicPath) {
    constexpr int Priority = 1;
    const LoadingMark mark(musicIsLoading_, this);
    Engine::AsyncOperation<Ref<AudioClip>> load;
    if (!useExternalAudio_)
        load = Engine::Resources::LoadAsync<AudioClip>("Sounds/" + musicPath, Priority);
    else if (const Ref<Engine::AssetBundle> bundle =
                 GetExternalAssetBundle ? GetExternalAssetBundle() : nullptr)
        load = bundle->LoadAssetAsync<AudioClip>(LastPart(musicPath), Priority);
    backgroundSource_->SetClip(co_await load);
    backgroundSource_->Play();
    // The frames spent loading were counted as silence by SuperviseMusic.
    playerStoppedTime_ = 0;
}

void Audio::OnFrame() {
    const float deltaTime = Engine::Time::Delta();
    SuperviseMusic(deltaTime);
    if (volumeFade_.Processing())
        SetVolume(volumeFade_.Update(deltaTime));
    // Silence counts only while music is wanted, so switching it on starts a full wait.
    if (!WantsMusic())
        playerStoppedTime_ = 0;
}

void Audio::SuperviseMusic(float deltaTime) {
    const bool isPlaying = backgroundSource_->IsPlaying();
    if (!WantsMusic()) {
        // A running fade is left alone; restarting it in each frame would keep it from ending.
        if (isPlaying && !volumeFade_.Processing())
            StopPlaying();
        return;
    }
    if (isPlaying)
        return;
    playerStoppedTime_ += deltaTime;
    if (playerStoppedTime_ >= SilenceBeforeMusic && soundsByCategory_ &&
        soundsByCategory_->contains(Background)) {
        playerStoppedTime_ = 0;
        StartPlaying();
    }
}

void Audio::StartPlaying() {
    // Drops a pending TurnSoundOff, which would stop the music about to start.
    volumeFade_.OnFinish = nullptr;
    volumeFade_.StopAnimation();
    SetVolume(1);
    PlayNextMusic();
}

void Audio::PlayNextMusic() {
    if (!musicIsLoading_ && playMusicAutomaticaly)
        PlayOneOfCategory(Background, false);
}

void Audio::StopPlaying() {
    // The target of 0.01 is not the exact 0 that OnPause takes as the mark of a pause.
    Fade(Volume(), 0.01f);
    // Set after Fade, which clears OnFinish.
    volumeFade_.OnFinish = [this] { TurnSoundOff(); };
}

void Audio::TurnSoundOff() {
    volumeFade_.OnFinish = nullptr;
    SetVolume(1);
    backgroundSource_->Stop();
}

void Audio::FadeIn() {
    Fade(0, 1);
}

// Clears OnFinish so that a new fade does not run the ending of an earlier one. StartAnimation
// takes the target before the start.
void Audio::Fade(float from, float to) {
    volumeFade_.OnFinish = nullptr;
    volumeFade_.StartAnimation(to, from, Curve::NonLinear, FadeSeconds);
}

// A volume of 0 doubles as the mark that a pause silenced the music; if it was raised since, no
// fade is planned. Otherwise the fade begins 2 seconds after resuming and aims at full volume,
// whatever the volume was before.
void Audio::OnPause(bool paused) {
    if (paused)
        SetVolume(0);
    else if (Volume() == 0)
        CallLater(ResumeDelay, [this] { FadeIn(); });
}
