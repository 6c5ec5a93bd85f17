#pragma once

#include <memory>
#include <string>
#include <vector>

namespace Corvane::Service {
class StatesProvider;
}

namespace Corvane::Kelvara2 {

/// What people have set, kept in the preferences. Before `Load` the values are the defaults; who
/// changes one calls `Save`. Main thread.
struct States {
    static inline float magnitude = 0.5f;
    static inline bool isOrreryMode = false;  // enlarged bodies on narrow orbits
    static inline bool isSounds = true;
    static inline bool isMusic = true;
    static inline bool isPlanetSounds = true;
    static inline bool isImperial = false;
    static inline bool isFahrenheit = false;
    static inline bool isOrbits = true;             // lines of orbits and flights
    static inline bool isArtificialObjects = true;  // spacecraft and satellites
    static inline bool isCaptions = true;
    static inline bool shouldShowTutorial = true;
    static inline bool isStarsSelectable = true;
    static inline bool isCalendarNotificationOn = true;
    static inline bool isVisualEffects = true;

    static void Load();
    static void Save();

    /// Who asks the online services; null while these are missing.
    static inline std::shared_ptr<Service::StatesProvider> StatesProvider;
    /// Whether the back button may leave the program.
    static inline bool AllowExitToHome = false;

    /// For settings of other owners.
    static bool LoadBool(const std::string& key, bool defaultValue);
    static void SaveBool(const std::string& key, bool value);
};

}  // namespace Corvane::Kelvara2
