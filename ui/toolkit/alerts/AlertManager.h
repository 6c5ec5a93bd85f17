#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/assets/Template.h"
#include "engine/core/Event.h"
#include "ui/toolkit/alerts/Alert.h"
#include "ui/toolkit/alerts/AlertServices.h"
#include "ui/toolkit/controls/PanelManager.h"

namespace Corvane::Interface {

/// Shows alerts, one at a time: while one is open, every other is refused and its caller never
/// hears back. Answers are "ButtonOk", "ButtonCancel" or, where it was asked for, "ButtonBack";
/// when the caller gets one, it may already show the next alert.
///
/// It also asks for ratings, at the start and whenever a panel closes.
class AlertManager : public Engine::Component {
    ENGINE_CLASS(AlertManager)

public:
    using Answer = std::function<void(const std::string& button)>;

    Engine::Event<Panel*> OnAlertDidClose;
    Engine::Event<Panel*> OnAlertWillOpen;
    /// A place, "launch" or a panel's tag, where nobody was asked for a rating.
    Engine::Event<const std::string&> TryToShow;
    /// True: nothing is shown at this place.
    std::function<bool(const std::string& place)> IgnoreAlert;
    /// Filter of a server's notifications.
    std::function<bool(const std::string& identifier)> ShouldShowServerAlert;

    // --- Alerts. False or null: refused. ---

    /// Without a cancel title there is one button; an empty one makes two.
    bool ShowAlert(const std::string& type, const std::string& title, const std::string& text,
                   const std::string& okTitle, const std::optional<std::string>& cancelTitle,
                   bool backReport, Answer onAlert);
    bool ShowAlert(const std::string& type, const std::string& title, const std::string& text,
                   const std::string& okTitle, const std::optional<std::string>& cancelTitle,
                   Answer onAlert);
    bool ShowAlertOk(const std::string& type, const std::string& title, const std::string& text,
                     Answer onAlert);
    bool ShowAlertOkCancel(const std::string& type, const std::string& title,
                           const std::string& text, Answer onAlert);
    /// Takes the place of an open alert. OK leads to the system's settings, where there are any.
    bool ShowSettingsAlert(const std::string& type, const std::string& title,
                           const std::string& text, Answer onAlert);
    bool ShowSettingsAlert(const std::string& type, const std::string& title,
                           const std::string& text, const std::string& okTitle,
                           const std::string& cancelTitle, Answer onAlert);
    /// Made from a template by its path, and destroyed when it closes.
    Alert* ShowCustomAlert(const std::string& type, const std::string& templatePath,
                           Answer onAlert);
    Alert* ShowAlert(Alert* alert, Answer onAlert);

    // --- Ratings ---

    void ShowRate();
    bool ShowRate(const std::string& title, const std::string& text, const std::string& submitTitle,
                  const std::string& cancelTitle, std::function<void(UserActionType)> onSubmit);
    bool ShowRate(const std::string& title, const std::string& text, const std::string& submitTitle,
                  const std::string& cancelTitle, std::function<void(int stars)> onSubmit);
    /// 0: refused. With filtering a low rating becomes a mail to us.
    void RateResultWithValue(int rating, bool filtering = true);
    void RateResult();
    /// Asks for a rating, or lets others use the place.
    void ShowServerAlert(const std::string& place);
    void TryShowServerAlertHandler(const std::string& identifier, const std::string& title,
                                   const std::string& text, const std::string& okTitle,
                                   const std::optional<std::string>& cancelTitle, Answer who);

    /// As by the back key, but at once: something else needs the screen.
    void CloseOpen();
    /// False when no alert is open: the key is somebody else's.
    bool OnBackButtonPressed();
    bool IsAnyOpened() const;
    bool IsAnyAnimating() const;
    /// From an alert's opening to its answer.
    bool IsAlertOpened() const { return isAlertOpened_; }

    // Null where there is no template.
    Alert* Ok() const { return ok_.Get(); }
    Alert* OkCancel() const { return okCancel_.Get(); }
    Alert* RateView() const { return rateView_.Get(); }
    IRateCenter* RateCenter() const { return rateCenter_.get(); }

    void OnStart() override;
    void OnDestroy() override;

private:
    struct Followed {
        Engine::Ref<Alert> alert;
        Engine::Subscription didClose;
        Engine::Subscription willOpen;
    };

    Alert* LoadAlert(const Engine::Ref<Engine::Template>& original);
    void InitAlert(Alert& alert);
    void ForgetTemporary(Alert& alert);
    std::vector<Alert*> Alerts() const;

    void OpenAlert(Alert& alert);
    void CloseAlert(Alert& alert);
    void AnswerTo(Alert& alert, Answer onAlert);
    /// Ready to open, or null.
    IRateDialog* PrepareRate(const std::string& title, const std::string& text,
                             const std::string& submitTitle, const std::string& cancelTitle);
    /// False: there is no dialog.
    template <class Value>
    bool OpenRate(IRateDialog* dialog, std::function<void(Value)> IRateDialog::*answer,
                  std::function<void(Value)> onSubmit);
    void SendFeedback(int rating);
    void HandleOnSharingFinished(SharingMode mode, SharingResult result);

    Engine::Ref<PanelManager> panelManager_;
    Engine::Ref<Engine::Template> okTemplate_;
    Engine::Ref<Engine::Template> okCancelTemplate_;
    Engine::Ref<Engine::Template> rateTemplate_;
    Engine::Ref<Engine::Node> parentTransform_;

    Engine::Ref<Alert> ok_;
    Engine::Ref<Alert> okCancel_;
    Engine::Ref<Alert> rateView_;
    std::vector<Engine::Ref<Alert>> panelList_;        // All, in the order in which they came
    std::vector<Engine::Ref<Alert>> temporaryAlerts_;  // Destroyed when they close
    std::vector<Followed> followed_;
    std::unique_ptr<IRateCenter> rateCenter_;
    bool isAlertOpened_ = false;
    bool waitRateFeedback_ = false;  // Until the mail is sent or given up
    std::vector<Engine::Subscription> subscriptions_;
};

}  // namespace Corvane::Interface
