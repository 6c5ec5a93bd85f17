/*
 * Supplies the defaults with which alerts run while no store, mail or rating function is
 * installed. Store requests only write to the log, mail answers with an error, and the rate centre
 * turns every question down. ShareActivity stays null, so callers must test it before they call.
 */
#include "ui/toolkit/alerts/AlertServices.h"

#include "engine/core/Log.h"
#include "engine/runtime/Application.h"

namespace Corvane::Interface {

namespace {

/// Never asks.
class NoRateCenter : public IRateCenter {
public:
    bool TryShow(const std::string&, const std::function<void()>&) override { return false; }
    bool AvailableToShow(const std::string&) override { return false; }
    bool IsNativeRateSupported() override { return false; }
    bool TryShowNativeRate(const std::string&, const std::function<void()>&) override {
        return false;
    }
    void ChangeState(UserActionType) override {}
};

}  // namespace

AlertServices::AlertServices()
    : MakeRateCenter([] { return std::make_unique<NoRateCenter>(); }),
      OpenMarket([](const std::string& path, bool, const std::string&, const std::string&, bool) {
          Engine::Log::Info("OpenMarket: no store for " + path);
      }),
      OpenMarketToRate([](const std::string& path, bool, const std::string&, const std::string&) {
          Engine::Log::Info("OpenMarketToRate: no store for " + path);
      }),
      ShareEmail(
          [this](const std::string&, const std::string&, const std::string&, const std::string&) {
              // Raised within the call, so a listener has to be in place before ShareEmail runs.
              // The captured `this` ties the function to this object: copied into another table,
              // it would still raise the event here.
              SharingFinished.Raise(SharingMode::Email, SharingResult::Error);
          }) {}

AlertServices& AlertServices::Current() {
    return Engine::Application::Shared<AlertServices>();
}

}  // namespace Corvane::Interface
