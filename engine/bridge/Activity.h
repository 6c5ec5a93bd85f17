#pragma once

#include <mutex>
#include <optional>
#include <string>

namespace Engine::Android {

/// The running program as the device sees it.
class Activity {
public:
    virtual ~Activity() = default;

    /// The folder for large data; none when it isn't available.
    virtual std::optional<std::string> ExternalFilesDir();
    /// Where an earlier layout kept such data.
    virtual std::string FilesDir();

    /// Sends the program to the background. A desktop ends it: nobody would find it there.
    virtual void MoveTaskToBack(bool nonRoot);

    /// The link that opened the program or brought it to the front; empty when there is none.
    virtual std::string IntentData();
    virtual void ClearIntentData();
    void SetIntentData(std::string link);

    /// The device's settings page of this program. False when there is none.
    virtual bool OpenAppSettings();

    virtual int WidthPixels();
    /// Pixels in a point of 1/160 inch.
    virtual float Density();

private:
    std::mutex mutex_;
    std::string intentData_;
};

}  // namespace Engine::Android
