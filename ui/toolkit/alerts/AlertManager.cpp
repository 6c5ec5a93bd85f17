/*
 * Creates the alerts from templates at the start, shows them one at a time and asks for ratings. A
 * request is refused while isAlertOpened_ is set; otherwise the texts and the answer's handler are
 * put in place and the alert opens. An answer first closes the alert and then reaches the caller,
 * who can therefore show the next one at once. The alerts of the three templates are reused, while
 * those loaded by path are destroyed after closing. Questions about ratings begin in
 * ShowServerAlert, and their outcome goes back to the rate centre as a state.
 */
#include "ui/toolkit/alerts/AlertManager.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Settings.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "foundation/device/Device.h"
#include "foundation/device/LaterServices.h"
#include "foundation/device/Versions.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Interface {

ENGINE_REGISTER(AlertManager, "Corvane.Interface.AlertManager")

void AlertManager::Describe(Engine::ClassBuilder<AlertManager>& c) {
    c.Field("_panelManager", &AlertManager::panelManager_)
        .Field("_okTemplate", &AlertManager::okTemplate_)
        .Field("_okCancelTemplate", &AlertManager::okCancelTemplate_)
        .Field("_rateTemplate", &AlertManager::rateTemplate_)
        .Field("_parentTransform", &AlertManager::parentTransform_);
}

namespace {

// These have to equal the names of the button nodes in the templates, because an alert answers
// with the node's name.
constexpr const char* OkButton = "ButtonOk";
constexpr const char* CancelButton = "ButtonCancel";

std::string Common(const std::string& key) {
    return LaterServices::Current().Localize(key, "common");
}

std::string Replace(std::string text, std::string_view mark, const std::string& value) {
    // The search goes on behind the inserted value, so a value that contains the mark isn't
    // replaced again. With "2/5" put in at 4, it continues at 7. The mark must not be empty, as it
    // would be found at every position and the loop would not end.
    for (size_t at = 0; (at = text.find(mark, at)) != text.npos; at += value.size())
        text.replace(at, mark.size(), value);
    return text;
}

std::string WithName(std::string text) {
    return Replace(std::move(text), "%%APPNAME%%", Engine::Application::ProductName());
}

void LogEvent(const char* category, const char* action, const std::string& label, bool withScreen) {
    LaterServices::Current().LogEvent(category, action, label, withScreen);
}

void OpenMarketToRate() {
    AlertServices::Current().OpenMarketToRate(Versions::BundleId(), false, "", "");
}

}  // namespace

// --- Life ---

void AlertManager::OnStart() {
    ok_ = LoadAlert(okTemplate_);
    okCancel_ = LoadAlert(okCancelTemplate_);
    rateView_ = LoadAlert(rateTemplate_);
    panelList_.clear();
    for (const Engine::Ref<Alert>& alert : {ok_, okCancel_, rateView_}) {
        if (alert)
            panelList_.push_back(alert);
    }
    // ShowServerAlert uses the rate centre without a check and may show the alert with two
    // buttons, so both must exist before the call for "launch". Afterwards each panel that closes
    // offers its tag as a place.
    rateCenter_ = AlertServices::Current().MakeRateCenter();
    ShowServerAlert("launch");
    if (panelManager_)
        subscriptions_.push_back(panelManager_->OnPanelDidClose.Add(
            [this](Panel* panel) { ShowServerAlert(panel->NotificationTag()); }));
    subscriptions_.push_back(AlertServices::Current().SharingFinished.Add(
        [this](SharingMode mode, SharingResult result) { HandleOnSharingFinished(mode, result); }));
}

// The handlers capture this manager, so both lists of subscriptions are let go before it is gone.
void AlertManager::OnDestroy() {
    subscriptions_.clear();
    followed_.clear();
    panelManager_ = nullptr;
}

// Null when there is no template or its node has no Alert; in the second case the new node is
// destroyed, so that it doesn't stay in the scene. The result isn't in panelList_ yet: the caller
// adds it.
Alert* AlertManager::LoadAlert(const Engine::Ref<Engine::Template>& original) {
    if (!original)
        return nullptr;
    Engine::Node* node = Engine::Instantiate(original, parentTransform_.Get());
    Alert* alert = node->Get<Alert>();
    if (alert) {
        InitAlert(*alert);
        return alert;
    }
    Engine::Log::Error(fmt::format("AlertManager: {} has no Alert", node->Name()));
    Engine::Destroy(node);
    return nullptr;
}

void AlertManager::InitAlert(Alert& alert) {
    alert.GetNode()->SetActive(false);
    UIUtils::ApplyStyles(alert.GetNode());
    // The subscriptions are stored beside their alert so that ForgetTemporary can drop them
    // together with it.
    followed_.push_back(
        {&alert, alert.OnDidClose.Add([this](Panel* panel) {
             // Listeners come first, because the next call may destroy the alert they are given.
             OnAlertDidClose.Raise(panel);
             ForgetTemporary(static_cast<Alert&>(*panel));
         }),
         alert.OnWillOpen.Add([this](Panel* panel) { OnAlertWillOpen.Raise(panel); })});
}

void AlertManager::ForgetTemporary(Alert& alert) {
    // The number of erased entries tells whether the alert was temporary. It is 0 for a template's
    // alert that is shown again and again, and that one stays.
    if (std::erase(temporaryAlerts_, &alert) == 0)
        return;
    std::erase(panelList_, &alert);
    std::erase_if(followed_, [&](const Followed& f) { return f.alert == &alert; });
    Engine::Destroy(alert.GetNode());
}

// Returns a list of its own without empty references, so a caller can go through it while an
// answer adds to panelList_ or removes from it.
std::vector<Alert*> AlertManager::Alerts() const {
    std::vector<Alert*> alerts;
    for (const Engine::Ref<Alert>& alert : panelList_) {
        if (alert)
            alerts.push_back(alert.Get());
    }
    return alerts;
}

// --- Alerts ---

bool AlertManager::ShowAlert(const std::string& type, const std::string& title,
                             const std::string& text, const std::string& okTitle,
                             const std::optional<std::string>& cancelTitle, bool backReport,
                             Answer onAlert) {
    const Engine::Ref<Alert> alert = cancelTitle ? okCancel_ : ok_;
    // Checked before any text is set, since the open alert may be the very one that would be
    // filled.
    if (isAlertOpened_ || !alert)
        return false;
    alert->type = type;
    alert->SetTitle(title);
    alert->SetText(text);
    alert->SetOkTitle(okTitle);
    alert->SetCancelTitle(cancelTitle.value_or(""));
    alert->ReportBack = backReport;
    AnswerTo(*alert, std::move(onAlert));
    OpenAlert(*alert);
    return true;
}

bool AlertManager::ShowAlert(const std::string& type, const std::string& title,
                             const std::string& text, const std::string& okTitle,
                             const std::optional<std::string>& cancelTitle, Answer onAlert) {
    return ShowAlert(type, title, text, okTitle, cancelTitle, false, std::move(onAlert));
}

bool AlertManager::ShowAlertOk(const std::string& type, const std::string& title,
                               const std::string& text, Answer onAlert) {
    return ShowAlert(type, title, text, Common("COMMON_OK"), std::nullopt, std::move(onAlert));
}

bool AlertManager::ShowAlertOkCancel(const std::string& type, const std::string& title,
                                     const std::string& text, Answer onAlert) {
    return ShowAlert(type, title, text, Common("COMMON_OK"), Common("COMMON_NO_THANKS"),
                     std::move(onAlert));
}

bool AlertManager::ShowSettingsAlert(const std::string& type, const std::string& title,
                                     const std::string& text, Answer onAlert) {
    return ShowSettingsAlert(type, title, text, Common("COMMON_OK"), Common("COMMON_CANCEL"),
                             std::move(onAlert));
}

bool AlertManager::ShowSettingsAlert(const std::string& type, const std::string& title,
                                     const std::string& text, const std::string& okTitle,
                                     const std::string& cancelTitle, Answer onAlert) {
    // Closing the open alert answers it as the back key would, and that answer clears
    // isAlertOpened_; otherwise the new alert would be refused. If the earlier caller shows
    // another alert from its answer, that one has the screen and this one is refused.
    CloseOpen();
    // Without settings to open, a single button with the common caption remains, and okTitle and
    // cancelTitle go unused.
    if (!AlertServices::Current().CanOpenSettings())
        return ShowAlertOk(type, title, text, std::move(onAlert));
    return ShowAlert(type, title, text, okTitle, cancelTitle,
                     [onAlert = std::move(onAlert)](const std::string& button) {
                         // The caller hears the answer before the settings open.
                         if (onAlert)
                             onAlert(button);
                         if (button == OkButton)
                             AlertServices::Current().OpenSettings();
                     });
}

Alert* AlertManager::ShowCustomAlert(const std::string& type, const std::string& templatePath,
                                     Answer onAlert) {
    // Refused before loading, so that no node is created for an alert that can't be shown.
    if (isAlertOpened_ || templatePath.empty())
        return nullptr;
    Alert* alert = LoadAlert(Utils::LoadTemplate(templatePath));
    if (!alert)
        return nullptr;
    alert->type = type;
    return ShowAlert(alert, std::move(onAlert));
}

Alert* AlertManager::ShowAlert(Alert* alert, Answer onAlert) {
    if (isAlertOpened_ || !alert)
        return nullptr;
    // An alert from LoadAlert isn't listed yet; one that was shown before may be, and must not
    // appear twice.
    if (std::ranges::find(panelList_, alert) == panelList_.end())
        panelList_.push_back(alert);
    // This entry is what makes ForgetTemporary destroy the alert. For one made by LoadAlert,
    // InitAlert has already subscribed to the closing that leads there.
    temporaryAlerts_.push_back(alert);
    AnswerTo(*alert, std::move(onAlert));
    OpenAlert(*alert);
    return alert;
}

void AlertManager::AnswerTo(Alert& alert, Answer onAlert) {
    // Closing comes first because it clears isAlertOpened_: a caller that shows another alert from
    // its answer would otherwise be refused. That may replace this handler while it runs, which
    // Alert::CloseAction allows for by calling a copy.
    alert.OnAlert = [this, &alert, onAlert = std::move(onAlert)](const std::string& button) {
        CloseAlert(alert);
        if (onAlert)
            onAlert(button);
    };
}

void AlertManager::OpenAlert(Alert& alert) {
    // Set before Open, so that a request made by a listener during the opening is refused.
    isAlertOpened_ = true;
    LogEvent("Alert", "Open", alert.type, true);
    alert.Open();
}

void AlertManager::CloseAlert(Alert& alert) {
    // Nothing else clears this flag, so until this runs each further request is refused. It is
    // cleared before Close, and a new alert is accepted even while this one is still closing.
    isAlertOpened_ = false;
    LogEvent("Alert", "Close", alert.type, true);
    alert.Close();
}

void AlertManager::CloseOpen() {
    const std::vector<Alert*> alerts = Alerts();
    // An alert that is still opening counts here, too, while OnBackButtonPressed passes over it.
    const auto open = std::ranges::find_if(
        alerts, [](const Alert* alert) { return alert->IsOpened() || alert->IsOpening(); });
    if (open != alerts.end())
        (*open)->CloseImmediately();
}

bool AlertManager::OnBackButtonPressed() {
    bool any = false;
    // An answer may change panelList_, so the loop goes through a copy.
    for (Alert* alert : Alerts()) {
        if (!alert->IsOpened())
            continue;
        alert->OnBackButtonPressed();
        any = true;
    }
    return any;
}

// Asks the panels themselves, whereas IsAlertOpened() follows the flag, which changes as soon as
// an answer arrives.
bool AlertManager::IsAnyOpened() const {
    return std::ranges::any_of(panelList_, [](const auto& a) { return a && a->IsOpened(); });
}

bool AlertManager::IsAnyAnimating() const {
    return std::ranges::any_of(panelList_, [](const auto& a) { return a && a->IsAnimating(); });
}

// --- Ratings ---

void AlertManager::ShowServerAlert(const std::string& place) {
    // The rate centre would count a question that nobody saw.
    if (isAlertOpened_ || (IgnoreAlert && IgnoreAlert(place)))
        return;
    // The native question has precedence. Where it is supported but not shown this time, our own
    // is not tried either, and the place goes straight to the listeners of TryToShow.
    if (rateCenter_->TryShowNativeRate(place, [] {}))
        return;
    if (!rateCenter_->IsNativeRateSupported() &&
        rateCenter_->TryShow(place, [this] { ShowRate(); }))
        return;
    TryToShow.Raise(place);
}

void AlertManager::TryShowServerAlertHandler(const std::string& identifier,
                                             const std::string& title, const std::string& text,
                                             const std::string& okTitle,
                                             const std::optional<std::string>& cancelTitle,
                                             Answer who) {
    // Without a filter every notification passes. One that the filter or ShowAlert refuses is
    // dropped and not kept for later.
    if (!ShouldShowServerAlert || ShouldShowServerAlert(identifier))
        ShowAlert("ServerNotification", title, text, okTitle, cancelTitle, false, std::move(who));
}

void AlertManager::ShowRate() {
    // The back key isn't reported separately here, so it presses cancel. That passes on a rating
    // of 0, which ends in the state Ignore whatever the filtering.
    ShowAlert("Rate", WithName(Common("COMMON_RATE_TITLE")),
              WithName(Common("COMMON_RATE_MESSAGE")), Common("COMMON_OK"),
              Common("COMMON_NO_THANKS"), [this](const std::string& button) {
                  if (button == OkButton)
                      RateResult();
                  else if (button == CancelButton)
                      RateResultWithValue(0, true);
              });
}

IRateDialog* AlertManager::PrepareRate(const std::string& title, const std::string& text,
                                       const std::string& submitTitle,
                                       const std::string& cancelTitle) {
    if (isAlertOpened_)
        return nullptr;
    // The dialog is a second component on the alert's node: the alert carries the texts, the
    // dialog the submitted rating.
    IRateDialog* dialog = rateView_ ? rateView_->GetNode()->Get<IRateDialog>() : nullptr;
    if (!dialog) {
        Engine::Log::Info("Can't show rate");
        return nullptr;
    }
    rateView_->type = "Rate";
    rateView_->SetTitle(title);
    rateView_->SetText(text);
    rateView_->SetCancelTitle(cancelTitle);
    rateView_->SetOkTitle(submitTitle);
    // It answers to both, and one may be that of an earlier caller.
    dialog->OnSubmit = nullptr;
    dialog->OnSubmitWithValue = nullptr;
    return dialog;
}

// The member pointer chooses which of the dialog's two handlers is set, so one body serves both
// kinds of answer. A null dialog is accepted, so that the result of PrepareRate can be passed
// straight in.
template <class Value>
bool AlertManager::OpenRate(IRateDialog* dialog, std::function<void(Value)> IRateDialog::*answer,
                            std::function<void(Value)> onSubmit) {
    if (!dialog)
        return false;
    // Showing the dialog again assigns this very member and destroys the lambda with its captures.
    // Once submit is called, only the local copy and the value may be used.
    dialog->*answer = [this, onSubmit = std::move(onSubmit)](Value value) {
        const auto submit = onSubmit;  // It may show the dialog again.
        CloseAlert(*rateView_);
        if (submit)
            submit(value);
    };
    OpenAlert(*rateView_);
    return true;
}

bool AlertManager::ShowRate(const std::string& title, const std::string& text,
                            const std::string& submitTitle, const std::string& cancelTitle,
                            std::function<void(UserActionType)> onSubmit) {
    return OpenRate(PrepareRate(title, text, submitTitle, cancelTitle), &IRateDialog::OnSubmit,
                    std::move(onSubmit));
}

bool AlertManager::ShowRate(const std::string& title, const std::string& text,
                            const std::string& submitTitle, const std::string& cancelTitle,
                            std::function<void(int stars)> onSubmit) {
    return OpenRate(PrepareRate(title, text, submitTitle, cancelTitle),
                    &IRateDialog::OnSubmitWithValue, std::move(onSubmit));
}

void AlertManager::RateResult() {
    Engine::Log::Info("RateResult");
    LogEvent("Rate", "Click", "Ok", false);
    OpenMarketToRate();
    rateCenter_->ChangeState(UserActionType::Like);
}

void AlertManager::RateResultWithValue(int rating, bool filtering) {
    Engine::Log::Info(fmt::format("RateResultWithValue: {}", rating));
    // A setting from the rate centre wins; the argument counts only where there is none.
    filtering = rateCenter_->FilteringEnabled().value_or(filtering);
    LogEvent("Rate", "Click", rating != 0 ? "Ok" : "Cancel", false);
    // A 2 with filtering becomes a mail, and its state is set when the sharing ends. A 2 without
    // filtering opens the market and is NoFeedback at once. A 5 opens the market for a rating and
    // is Like. A 0, or a number outside 1 to 5, is Ignore.
    if (rating >= 1 && rating <= 3 && filtering) {
        SendFeedback(rating);  // Its result says how it went on.
    } else if (rating >= 1 && rating <= 3) {
        AlertServices::Current().OpenMarket(Versions::BundleId(), false, "", "", false);
        rateCenter_->ChangeState(UserActionType::NoFeedback);
    } else if (rating == 4 || rating == 5) {
        OpenMarketToRate();
        rateCenter_->ChangeState(UserActionType::Like);
    } else {
        rateCenter_->ChangeState(UserActionType::Ignore);
    }
}

void AlertManager::SendFeedback(int rating) {
    // Set before the mail is handed over, so that a result arriving during the call is not missed.
    waitRateFeedback_ = true;
    const auto withRating = [&](const std::string& text) {
        // A rating of 2 is written as "2/5".
        return Replace(text, "%%VALUE%%", fmt::format("{}/5", rating));
    };
    const std::string subject = withRating(WithName(Common("COMMON_RATE_MAIL_SUBJECT")));
    const std::string body =
        withRating(Common("COMMON_RATE_MAIL_BODY")) + "\n\n\n" + Device::GetDeviceDescription();
    AlertServices::Current().ShareEmail(body, "", subject,
                                        Engine::Settings::Text("SupportAddress"));
}

void AlertManager::HandleOnSharingFinished(SharingMode mode, SharingResult result) {
    // Other kinds of sharing, and mails sent while no feedback is awaited, must not change the
    // rating's state.
    if (mode != SharingMode::Email || !waitRateFeedback_)
        return;
    // Cleared at once, so that one feedback mail sets the state only once. Any result but Success
    // counts as NoFeedback.
    waitRateFeedback_ = false;
    rateCenter_->ChangeState(result == SharingResult::Success ? UserActionType::Feedback
                                                              : UserActionType::NoFeedback);
}

}  // namespace Corvane::Interface
