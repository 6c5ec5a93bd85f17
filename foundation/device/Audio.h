#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/assets/AssetBundle.h"
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Classes.h"
#include "engine/runtime/Routine.h"
#include "engine/scene/Component.h"
#include "foundation/motion/AnimatedEntity.h"

/// The one sound player: short sounds of the interface and background music, picked at random from
/// the categories of a catalogue. It keeps music going by itself while music is on, and fades it.
///
/// `Audio::PlayClick()` is all that most callers need. Main thread.
class Audio : public Engine::Component {
    ENGINE_CLASS(Audio)

public:
    // Set by whoever knows the user's choice. Without them everything is on.

    static inline std::function<bool()> IsSoundsOn;
    static inline std::function<bool()> IsMusicOn;
    /// Loudness of interface sounds beside the volume of their source.
    static inline std::function<float()> CustomVolume;

    // Catalogue and clips from elsewhere; without a catalogue the built-in ones hold.

    static inline std::function<std::optional<std::string>()> GetExternalCatalog;
    static inline std::function<Engine::Ref<Engine::AssetBundle>()> GetExternalAssetBundle;

    /// Found in a scene, or made on a node that survives scene changes.
    static Audio* Instance();
    static void Launch();

    /// Makes the player when there is none yet.
    static void PlayClick();
    // Nothing happens before there is a player.
    static void PlayOneOfCategory(const std::string& category);
    static void PlayOneMusicOfCategory(const std::string& category);
    /// A clip by its name within the catalogue: "Buttons/Click 1".
    static void PlaySound(const std::string& name, bool oneShot);
    static void StopMusic();
    static void StopSound();

    /// Of the music, 0…1.
    static float Volume();
    static void SetVolume(float volume);
    static float InterfaceVolume();
    static void SetInterfaceVolume(float volume);

    /// Call it once the external catalogue is set.
    static void SetExternalAudio();

    /// Never the last one again, unless it is the only one; -1 for none.
    static int RandomIndexWithoutRepeat(int count, int lastIndex);

    /// Whether the player starts music by itself.
    bool playMusicAutomaticaly = true;

    void Prepare();
    void Reload();
    /// An object of categories with lists of clip names. Anything else leaves the catalogue empty.
    void LoadAudioCatalog(const std::optional<std::string>& jsonCatalog);
    std::optional<std::string> GetCatalogJSON();

    void PlayOneOfCategory(const std::string& category, bool oneShot);
    void PlaySoundInstance(const std::string& name, bool oneShot);
    void LoadSound(const std::string& soundPath);
    Engine::Routine LoadMusic(std::string musicPath);

    void StartPlaying();
    void PlayNextMusic();
    /// Within a second.
    void StopPlaying();
    void TurnSoundOff();
    void FadeIn();

    void OnCreate() override;
    void OnFrame() override;
    void OnPause(bool paused) override;

private:
    static bool WantsMusic() { return !IsMusicOn || IsMusicOn(); }
    void Fade(float from, float to);
    void SuperviseMusic(float deltaTime);

    static Engine::Ref<Audio> instance_;

    Engine::Ref<Engine::AudioSource> backgroundSource_;
    Engine::Ref<Engine::AudioSource> interfaceSource_;
    /// Null until a catalogue was loaded.
    std::optional<std::map<std::string, std::vector<std::string>>> soundsByCategory_;
    std::map<std::string, int> lastIndices_;
    Corvane::MathLib::AnimatedFloat volumeFade_;
    float playerStoppedTime_ = 0;  // seconds of silence although music is wanted
    bool useExternalAudio_ = false;
    bool musicIsLoading_ = false;
    Engine::Ref<Engine::AudioClip> expSound_;
};
