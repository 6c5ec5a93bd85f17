/*
 * Fetches messages from a server and shows one when somebody has come to a place often enough. The
 * constructor reads the identifiers already seen, then the kept messages, and then asks the server
 * for the active identifiers; unknown ones are downloaded, checked by ParseNotification and saved.
 * TryShowAlert counts visits and hands a due message to the caller's handler, whose answer comes
 * back to Answer. Seen identifiers must be loaded first, because ParseNotification refuses
 * messages by them. Late callbacks hold only a weak pointer to self_.
 */
#include "services/engagement/ServerNotificationCenter.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "foundation/Utils.h"
#include "foundation/device/Paths.h"
#include "foundation/texts/JsonMembers.h"
#include "foundation/texts/NumberOf.h"
#include "resources/net/Document.h"
#include "resources/net/UriHelper.h"
#include "services/engagement/Analytics.h"
#include "services/engagement/Identifiers.h"
#include "services/engagement/OpenURLManager.h"
#include "services/online/AppIds.h"
#include "services/online/Market.h"
#include "ui/texts/Localization.h"

namespace Corvane::Service {

/// How often somebody has to come to a place, and has come.
struct ClientAction {
    std::string name;
    // With 0 a message is due at the first visit, since the visit is counted before the
    // comparison.
    int attemptCount = 0;
    int currentAttemptCount = 0;
};

struct ServerNotificationCenter::Notification {
    std::string identifier, title, text;
    std::string okTitle, okAction, cancelTitle;
    // Not written to the file: ParseNotification finds it again from the link each time.
    std::string appTitle;  // of the program that it is about; may be empty
    std::vector<ClientAction> actions;

    std::string ToString() const;
    Json ToJson() const;
};

namespace {

using Network::DownloadFile::DownloadStatus;

constexpr const char* SeenFile = "notifications_already_seen.json";
constexpr const char* MessagesFile = "notifications.json";

std::string InCache(const std::string& name) {
    // Identifiers from the server become part of the path, so each name goes through SafeFileName
    // first.
    return Paths::TemporaryCachePath() + "/" + Network::SafeFileName(name);
}

void LogError(const std::string& what) {
    Engine::Log::Error("ServerNotificationCenter: " + what);
}

Json ParseObject(const std::string& text) {
    Json object = Engine::ParseJson(text);
    // Valid JSON of another kind is refused with an exception, just like text that can't be
    // parsed.
    return object.is_object() ? object : throw std::invalid_argument("expected an object");
}

/// "search_3": the third visit of the search. Without a number, the first one.
ClientAction ParseAppearance(const std::string& text) {
    // The last underscore counts, so a name may contain others: "info_fact_3" is the place
    // "info_fact" with 3 visits. In "info_fact" the part after it is no number, so the whole text
    // is the name.
    const size_t end = text.rfind('_');
    const auto count =
        end == std::string::npos ? std::nullopt : NumberOf<int>(text.substr(end + 1));
    return count ? ClientAction{text.substr(0, end), *count} : ClientAction{text};
}

ClientAction ParseAction(const Json& json) {
    const auto number = [&](const char* name) {
        const Json* count = MemberOf(json, name);
        return count && count->is_number_integer() ? std::optional(count->get<int>())
                                                   : std::nullopt;
    };
    const auto wanted = number("launchCount");
    // Visits so far are read only together with a wanted number; without one both are 0.
    return {TextOrEmpty(json, "name"), wanted.value_or(0),
            wanted ? number("currentLaunchCount").value_or(0) : 0};
}

std::vector<ClientAction> ParseActions(const Json& message) {
    std::vector<ClientAction> actions;
    for (const Json& appearance : ListOf(message, "appear_after"))
        if (appearance.is_string())
            actions.push_back(ParseAppearance(appearance));
    // The second form, which ToJson also writes, counts only if the first gives nothing. It
    // carries the visits so far, which is how they last from one start to the next.
    if (actions.empty())
        for (const Json& action : ListOf(message, "actions"))
            actions.push_back(ParseAction(action));
    return actions;
}

}  // namespace

std::string ServerNotificationCenter::Notification::ToString() const {
    std::string places;
    for (const ClientAction& action : actions)
        places += fmt::format("name: {}\nlaunchCount: {}\ncurrentLaunchCount: {} ", action.name,
                              action.attemptCount, action.currentAttemptCount);
    return fmt::format("identifier:{}\ntitle:{}\ntext:{}\nactions:[{}]", identifier, title, text,
                       places);
}

Json ServerNotificationCenter::Notification::ToJson() const {
    Json places = Json::array();
    for (const ClientAction& action : actions)
        places.push_back({{"name", action.name},
                          {"launchCount", action.attemptCount},
                          {"currentLaunchCount", action.currentAttemptCount}});
    // Uses the member names that ParseNotification reads, so kept messages and those from the
    // server pass through the same checks. A member added to one must be added to the other, or it
    // is lost at the next start.
    return {{"_id", identifier},
            {"title", title},
            {"text", text},
            {"actions", places},
            {"ok_button", {{"title", okTitle}, {"action", okAction}}},
            {"cancel_button", {{"title", cancelTitle}}}};
}

ServerNotificationCenter::ServerNotificationCenter(std::string applicationIdentifier,
                                                   std::string serverURL)
    : applicationIdentifier_(std::move(applicationIdentifier)),
      serverURL_(std::move(serverURL)),
      self_(std::make_shared<ServerNotificationCenter*>(this)) {
    LoadAlreadySeenNotifications();
    LoadNotifications();
    // Without an address only the kept messages are used.
    if (!serverURL_.empty())
        RequestNotifications();
}

// Defined here because destroying notifications_ needs the full definition of Notification, which
// this file holds.
ServerNotificationCenter::~ServerNotificationCenter() = default;

// --- Files ---

void ServerNotificationCenter::LoadAlreadySeenNotifications() {
    const auto read = [](const std::string& text) {
        return Engine::ParseJson(text).get<std::vector<std::string>>();
    };
    if (auto seen = Network::ReadDocument(InCache(SeenFile), read))
        alreadySeenNotifications_ = std::move(*seen);
}

void ServerNotificationCenter::UpdateAlreadySeenNotifications(const std::string& identifier) {
    // The list in memory comes first: even if the file can't be written, the message counts as
    // seen for this run.
    alreadySeenNotifications_.push_back(identifier);
    if (!Utils::WriteAllTextSafe(InCache(SeenFile), Json(alreadySeenNotifications_).dump()))
        LogError("can't save already seen notifications");
}

void ServerNotificationCenter::LoadNotifications() {
    const auto kept = Network::ReadDocument(InCache(MessagesFile), ParseObject);
    if (!kept)
        return;
    for (const Json& message : ListOf(*kept, "notifications"))
        if (auto notification = ParseNotification(message)) {
            Engine::Log::Info("ServerNotificationCenter:LoadNotifications\n" +
                              notification->ToString());
            // Only messages that pass ParseNotification again get here. One that was shown but not
            // answered, or whose program has been installed since, drops out, and the next
            // SaveNotifications removes it from the file too.
            notifications_.push_back(std::move(*notification));
        }
}

void ServerNotificationCenter::SaveNotifications() const {
    Json messages = Json::array();
    for (const Notification& notification : notifications_)
        messages.push_back(notification.ToJson());
    if (!Utils::WriteAllTextSafe(InCache(MessagesFile), Json{{"notifications", messages}}.dump()))
        LogError("can't save notifications");
}

// --- Server ---

bool ServerNotificationCenter::IsKnown(const std::string& identifier) const {
    // Messages already shown and those still waiting are both known, so neither is downloaded or
    // added twice.
    return std::ranges::count(alreadySeenNotifications_, identifier) != 0 ||
           std::ranges::count(notifications_, identifier, &Notification::identifier) != 0;
}

void ServerNotificationCenter::RequestNotifications() {
    const std::string name = "active-message-" + applicationIdentifier_;
    const std::string url = serverURL_ + "/" + UriHelper::UrlEncoded(name), path = InCache(name);
    const auto take = [=, self = std::weak_ptr(self_)](DownloadStatus status,
                                                       std::optional<Json> active) {
        // The lock shows whether the center still exists but doesn't keep it alive, as self_ holds
        // only a pointer to it. So the callback must not run alongside the destructor on another
        // thread.
        const auto center = self.lock();
        if (!center)
            return;
        // The server's list is unchanged, so the copy in the cache is read instead. Going through
        // it again gives identifiers whose download failed earlier another try.
        if (status == DownloadStatus::NotModified)
            active = Network::ReadDocument(path, ParseObject);
        if (!active)
            return LogError("can't load active notification identifier from server");
        const Json* ids = MemberOf(*active, "current_ids");
        if (!ids || !ids->is_array())
            return LogError("wrong active notification identifier\n" + active->dump());
        // Entries that aren't strings or are empty are skipped; the rest of the list still counts.
        for (const Json& id : *ids)
            if (id.is_string() && id != "" && !(*center)->IsKnown(id))
                (*center)->DownloadNotification(id);
    };
    Network::LoadDocument(url, path, ParseObject, take);
}

void ServerNotificationCenter::DownloadNotification(const std::string& identifier) {
    const std::string url = serverURL_ + "/" + UriHelper::UrlEncoded(identifier);
    const auto take = [=, self = std::weak_ptr(self_)](DownloadStatus status,
                                                       std::optional<Json> message) {
        const auto center = self.lock();
        // An unchanged message isn't taken again, unlike the list of identifiers, which is then
        // read from the cache.
        if (!center || status == DownloadStatus::NotModified)
            return;
        if (!message)
            return LogError("can't load notification from server: " + identifier);
        // The check for known messages runs again here, on the identifier inside the message,
        // since the list may have changed during the download.
        auto notification = (*center)->ParseNotification(*message);
        if (!notification)
            return;
        (*center)->notifications_.push_back(std::move(*notification));
        (*center)->SaveNotifications();
    };
    // The prefix keeps the copies of single messages apart from the other files in the cache.
    Network::LoadDocument(url, InCache("action-" + identifier), ParseObject, take);
}

std::optional<ServerNotificationCenter::Notification> ServerNotificationCenter::ParseNotification(
    const Json& message) const {
    const auto button = [&](const char* name, const char* member) {
        const Json* found = MemberOf(message, name);
        // A missing button gives an empty text, which leads to the refusal below.
        return found ? TextOrEmpty(*found, member) : "";
    };
    Notification result;
    result.identifier = TextOrEmpty(message, "_id");
    result.title = TextOrEmpty(message, "title");
    result.text = TextOrEmpty(message, "text");
    result.okTitle = button("ok_button", "title");
    result.cancelTitle = button("cancel_button", "title");
    result.actions = ParseActions(message);
    // A message needs an identifier, a place and titles for both buttons; its own title and text
    // may be empty.
    if (result.identifier.empty() || IsKnown(result.identifier) || result.actions.empty() ||
        result.okTitle.empty() || result.cancelTitle.empty())
        return std::nullopt;
    const auto link = Apps::AppIds::AnalyzeURL(button("ok_button", "action"));
    if (link.isMarketLink && link.app) {
        // A message that advertises a program is pointless where that program is already
        // installed.
        if (link.app->IsInstalled())
            return std::nullopt;
        result.appTitle = link.app->Title;
    }
    result.okAction = link.updatedURL;
    return result;
}

// --- Showing ---

bool ServerNotificationCenter::TryShowAlert(const std::string& identifier,
                                            const NotificationAction& handler) {
    // Set by Answer: once a message has been answered, no other is shown in this run.
    if (alreadyShow_)
        return false;
    // A copy, because the handler may lead to Answer, which erases the message from the list while
    // it is still needed below.
    std::optional<Notification> due;
    bool isCounted = false;
    for (Notification& notification : notifications_) {
        const auto action =
            std::ranges::find(notification.actions, identifier, &ClientAction::name);
        if (action == notification.actions.end())
            continue;
        // Every message that names this place is counted, also after one has been found due; the
        // first due one in the list is shown.
        ++action->currentAttemptCount;
        isCounted = true;
        // With "search_3" the first two visits give 1 and 2, and the third is due. As the test is
        // "at least", a message that another one preceded is still due at a later visit.
        if (!due && action->currentAttemptCount >= action->attemptCount)
            due = notification;
    }
    // Saved before anything is shown, so the visits count even if the program ends while the
    // message is open.
    if (isCounted)
        SaveNotifications();
    if (!due)
        return false;
    // The callback keeps the identifier, not a reference, because the list may change before
    // somebody answers.
    handler(identifier, Localization::Localize(due->title), Localization::Localize(due->text),
            due->okTitle, due->cancelTitle,
            [self = std::weak_ptr(self_), id = due->identifier](const std::string& button) {
                if (const auto center = self.lock())
                    (*center)->Answer(id, button);
            });
    // Seen from the moment it is shown, not answered: a message left open when the program ends
    // doesn't come back at the next start.
    UpdateAlreadySeenNotifications(due->identifier);
    return true;
}

void ServerNotificationCenter::Answer(const std::string& identifier, const std::string& button) {
    const auto found = std::ranges::find(notifications_, identifier, &Notification::identifier);
    // A second answer to the same message finds nothing and has no effect.
    if (found == notifications_.end())
        return;
    // Copied before the erase, which would leave a reference into the list dangling.
    const Notification answered = *found;
    alreadyShow_ = true;
    notifications_.erase(found);
    SaveNotifications();
    // Any other button just removes the message.
    if (button != "ButtonOk")
        return;
    Metrics::Analytics::LogEvent({"ServerNotification", "OpenURL", answered.okAction, {}, false});
    // ParseNotification filled in appTitle for market links to a known program; these go to the
    // market under the program's name. Other links take the usual way through OpenURLManager.
    if (const auto app = Apps::AppIds::AppByTitle(answered.appTitle))
        Market::OpenMarket(app->Name, false, AppIdentifier::ApplicationIdentifier(),
                           "sn-" + identifier, false);
    else
        OpenURLManager::Open(answered.okAction);
}

}  // namespace Corvane::Service
