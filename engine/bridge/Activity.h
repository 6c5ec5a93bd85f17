#pragma once

#include <mutex>
#include <optional>
#include <string>

#include "engine/core/Event.h"
#include "engine/runtime/Launch.h"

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
    /// The shortcut or the notice that did, see `Launch`. Whoever takes it is the only one.
    std::string TakeShortcut();
    std::string TakeNotification();

    /// Somebody opened the program, or came back to it. Any thread.
    void Open(const Launch& launch);
    /// The running program was opened once more, with a link, a shortcut or a notice. Any thread.
    Event<> Opened;

    /// The device's settings page of this program. False when there is none.
    virtual bool OpenAppSettings();

    virtual int WidthPixels();
    /// Pixels in a point of 1/160 inch.
    virtual float Density();

private:
    std::mutex mutex_;
    Launch launch_;
};

}  // namespace Engine::Android
