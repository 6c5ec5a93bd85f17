/*
 * Puts a text advert into an alert and translates the name of the pressed button back into the
 * advert's action.
 */
#include "services/engagement/adverts/CorvaneInterfaceProvider.h"

#include <optional>

#include "ui/toolkit/alerts/AlertManager.h"

namespace Corvane::Service::AdCore {

namespace {

// With a single action, both names lead to it. Any other name gives null, which means that nothing
// was chosen.
const AdAction* ButtonAdAction(const std::string& button, const std::vector<AdAction>& actions) {
    if (button == "ButtonOk")
        return &actions.front();
    return button == "ButtonCancel" ? &actions.back() : nullptr;
}

}  // namespace

CorvaneInterfaceProvider::CorvaneInterfaceProvider(Interface::AlertManager& alerts)
    : alerts_(&alerts) {}

bool CorvaneInterfaceProvider::ShowTextAd(std::shared_ptr<const TextAd> ad,
                                          AdActionCompletionHandler completion) {
    const std::vector<AdAction>& actions = ad->Actions;
    // An alert has room for two buttons at most. After false, the completion isn't called.
    if (!alerts_ || actions.empty() || actions.size() > 2)
        return false;
    const auto second = actions.size() == 2 ? std::optional(actions.back().Title) : std::nullopt;
    // The handler holds the advert, because the action it passes on points into that advert's
    // list.
    return alerts_->ShowAlert("adcore", ad->Title, ad->Text, actions.front().Title, second, true,
                              [ad, completion](const std::string& button) {
                                  completion(ButtonAdAction(button, ad->Actions));
                              });
}

}  // namespace Corvane::Service::AdCore
