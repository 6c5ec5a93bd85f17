/*
 * Brings links from the device's intent, from dynamic links and from Open to the receivers that
 * understand them. They go through OnOpenedByURL, which posts them to the Dispatcher, and wait in
 * lastURL_ until CheckLastURL finds a receiver. What nobody takes moves to waitingURLs_ and is
 * offered to later subscribers. The lists are touched by posted work and frame callbacks, not by
 * the thread that calls OpenedByURL or OnOpenedByURL.
 */
#include "services/engagement/OpenURLManager.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/bridge/Bridge.h"
#include "engine/core/Log.h"
#include "foundation/threads/Dispatcher.h"
#include "services/engagement/CloudServicesInitializer.h"
#include "services/online/AppIds.h"

namespace Corvane {

namespace {

/// Whose link this is.
Service::Apps::AppIds::Found AppOf(const std::string& url) {
    const size_t end = url.find("://");
    if (end == std::string::npos)
        return std::nullopt;
    return Service::Apps::AppIds::AppByURLScheme(url.substr(0, end));
}

}  // namespace

void OpenURLManager::Describe(Engine::ClassBuilder<OpenURLManager>& c) {
    c.Instance(&OpenURLManager::Instance);
}

bool OpenURLManager::Receiver::Takes(const std::string& url) const {
    if (removed)
        return false;
    // A handler that throws counts as one that did not take the link, so the receivers after it
    // still get their turn.
    try {
        return handler(url);
    } catch (...) {
        Engine::Log::CurrentException("OpenURLManager");
        return false;
    }
}

std::string OpenURLManager::ForLog(std::string text) {
    constexpr size_t Longest = 150;
    // Line breaks become spaces, so a link can't spread over several lines of the log.
    std::ranges::replace_if(
        text, [](unsigned char c) { return c < ' ' || c == 0x7F; }, ' ');
    if (text.size() > Longest)
        text.replace(Longest, std::string::npos, " …");
    return text;
}

void OpenURLManager::OnCreate() {
    Dispatcher::Instance()->Ensure();
    // Not every return to the front is the end of a pause: a window behind others goes on.
    opened_ = Engine::Bridge::Current().Activity().Opened.Add([] { Dispatcher::Add(CheckURL); });
    // The subscription tells of later openings; a link that is already there is fetched here.
    CheckURL();
}

void OpenURLManager::OnEnable() {
    Initializer::CloudServicesInitializer::Instance()->WhenDependenciesResolved([] {
        Dispatcher::Add([] {
            // Time passes before the posted work runs, so the manager may be gone by then.
            if (HasInstance())
                Instance()->InitDynamicLinks();
        });
    });
}

void OpenURLManager::InitDynamicLinks() {
    try {
        dynamicLinks_ =
            Engine::Bridge::Current().DynamicLinks().Link.Add([](const std::string& link) {
                Engine::Log::Info("Received dynamic link " + ForLog(link));
                OnOpenedByURL(link);
            });
    } catch (const std::exception& exception) {
        Engine::Log::Exception("OpenURLManager.InitDynamicLinks.init", exception);
        Engine::Bridge::Current().CloudBackend().SetUserProperty("dynamic_link_crash", "true");
    }
}

void OpenURLManager::OnPause(bool paused) {
    if (!paused)
        CheckURL();
}

void OpenURLManager::OnFrame() {
    CheckLastURL();
}

Engine::Subscription OpenURLManager::OpenedByURL(OpenedByURLEventHandler handler) {
    const auto receiver = std::make_shared<Receiver>();
    receiver->handler = std::move(handler);
    Dispatcher::Add([receiver] {
        // A subscription that ended before this work ran is never entered in the list.
        if (!HasInstance() || receiver->removed)
            return;
        Instance()->receivers_.push_back(receiver);
        Instance()->ProcessingURLsForNewSubscriber(*receiver);
    });
    // Ending a subscription only sets the flag, which is atomic as this may happen on another
    // thread. CheckLastURL drops the entry later.
    return Engine::Subscription([receiver] { receiver->removed = true; });
}

void OpenURLManager::OnOpenedByURL(const std::string& url, const std::string& sourceApplication) {
    Engine::Log::Info(
        fmt::format("OnOpenedByURL: {} app: {}", ForLog(url), ForLog(sourceApplication)));
    if (url.empty())
        return;
    Dispatcher::Add([url] {
        if (!Instance())
            return;
        // There is room for one link: a newer one replaces a link that still waits here for the
        // first receiver.
        Instance()->lastURL_ = url;
        Instance()->CheckLastURL();
    });
}

void OpenURLManager::CheckURL() {
    try {
        Engine::Android::Activity& activity = Engine::Bridge::Current().Activity();
        const std::string link = activity.IntentData();
        if (link.empty())
            return;
        // Cleared before the link goes on, or the next return to the front would deliver it again.
        activity.ClearIntentData();
        OnOpenedByURL(link);
    } catch (const std::exception& exception) {
        Engine::Log::Exception("OpenURLScript.__CheckURL", exception);
    }
}

void OpenURLManager::CheckLastURL() {
    std::erase_if(receivers_, [](const auto& receiver) { return receiver->removed.load(); });
    if (lastURL_.empty() || receivers_.empty())
        return;
    Engine::Log::Info("CheckLastURL: " + ForLog(lastURL_));
    ProcessingNewURL();
}

void OpenURLManager::ProcessingNewURL() {
    // Emptied before the handlers run, so the next frame doesn't offer the same link again. The
    // loop below runs over a copy of the list.
    const std::string url = std::exchange(lastURL_, "");
    bool isTaken = false;
    // All hear of it, also after one has taken it.
    for (const auto& receiver : std::vector(receivers_))
        isTaken = receiver->Takes(url) || isTaken;
    if (isTaken)
        return;
    // A link that comes again moves to the end: with a, b waiting, another a gives b, a.
    std::erase(waitingURLs_, url);
    waitingURLs_.push_back(url);
}

void OpenURLManager::ProcessingURLsForNewSubscriber(const Receiver& receiver) {
    // Goes through a copy, since links that are taken leave the list during the loop.
    for (const std::string& url : std::vector(waitingURLs_))
        if (receiver.Takes(url))
            std::erase(waitingURLs_, url);
}

void OpenURLManager::Open(const std::string& url) {
    const auto app = AppOf(url);
    // A link with the program's own scheme stays inside and takes the same way as one from the
    // device.
    if (!app)
        Engine::Bridge::Current().Addresses().Open(url);
    else if (app->Scheme == Service::Apps::AppIds::SelfScheme())
        OnOpenedByURL(url);
    else
        Engine::Bridge::Current().Addresses().OpenProgram(url);
}

bool OpenURLManager::CanOpenURL(const std::string& url) {
    const auto app = AppOf(url);
    return app && app->IsInstalled();
}

void OpenURLManager::OpenSettings() {
    Engine::Bridge::Current().Activity().OpenAppSettings();
}

}  // namespace Corvane
