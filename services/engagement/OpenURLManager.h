#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "foundation/threads/Singleton.h"

namespace Corvane {

/// Receives each link that opens the program and offers it to those who understand links. One that
/// nobody takes waits for the next receiver.
class OpenURLManager : public Singleton<OpenURLManager> {
    ENGINE_CLASS(OpenURLManager)
public:
    /// True: this link was for me.
    using OpenedByURLEventHandler = std::function<bool(const std::string& url)>;
    /// The handler hears at once of links that wait. Any thread.
    Engine::Subscription OpenedByURL(OpenedByURLEventHandler handler);

    /// A link came. `sourceApplication` goes into the log only. Any thread.
    static void OnOpenedByURL(const std::string& url, const std::string& sourceApplication = "");
    /// Takes the link with which the device has opened the program.
    static void CheckURL();

    /// Opens an address that a server gave: web and mail addresses, and links of the maker's
    /// programs, of which this one follows its own. Anything else is refused with a log line.
    static void Open(const std::string& url);
    /// Whether another of the maker's programs is there that opens this link.
    static bool CanOpenURL(const std::string& url);
    /// Links come from outside: one short line of the log holds any of them, or any part.
    static std::string ForLog(std::string text);
    static bool CanOpenSettings() { return true; }
    /// The device's page about this program.
    static void OpenSettings();

    void OnCreate() override;
    void OnEnable() override;
    void OnPause(bool paused) override;
    void OnFrame() override;

private:
    struct Receiver {
        OpenedByURLEventHandler handler;
        std::atomic<bool> removed = false;

        bool Takes(const std::string& url) const;
    };

    void CheckLastURL();
    void ProcessingNewURL();
    void ProcessingURLsForNewSubscriber(const Receiver& receiver);
    void InitDynamicLinks();

    std::string lastURL_;
    std::vector<std::shared_ptr<Receiver>> receivers_;
    std::vector<std::string> waitingURLs_;  // each once; who came last has the last word
    Engine::Subscription dynamicLinks_, opened_;
};

}  // namespace Corvane
