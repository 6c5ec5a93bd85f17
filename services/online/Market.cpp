/*
 * Turns the name of a program, a maker or a web address into a market address and opens it in the
 * browser. OpenMarket fills the placeholders, builds the address, logs it and hands it to Open,
 * which translates the market's scheme into a web page. Alerts and menu reach these functions
 * through hooks that are set at the program's start.
 */
#include "services/online/Market.h"

#include "engine/bridge/Bridge.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Settings.h"
#include "foundation/device/LaterServices.h"
#include "resources/net/UriHelper.h"
#include "ui/menu/MenuLinks.h"
#include "ui/toolkit/alerts/AlertServices.h"

namespace Market {

namespace {

using Corvane::UriHelper::UrlEncoded;

constexpr std::string_view Details = "market://details?id=";

// Goes on behind the inserted value, so a value that contains the placeholder itself can't make
// the loop endless.
void Fill(std::string& text, std::string_view placeholder, const std::string& value) {
    for (size_t at = 0; (at = text.find(placeholder, at)) != std::string::npos; at += value.size())
        text.replace(at, placeholder.size(), value);
}

std::string AddressOf(const std::string& path, const std::string& source,
                      const std::string& campaign) {
    const auto app = AppByIndentifier(path);
    if (!app)
        return path.starts_with("https://") ? path : "market://search?q=pub:" + path;
    // The referrer is added only when both parts are there. A source "a&b" becomes "a%26b" and
    // then "a%2526b", so it is still one value after the market has decoded the referrer once.
    std::string address = std::string(Details) + app->MarketIdentifier;
    // A value inside a value: both are encoded.
    if (!source.empty() && !campaign.empty())
        address += "&referrer=utm_source%3D" + UrlEncoded(UrlEncoded(source)) +
                   "%26utm_campaign%3D" + UrlEncoded(UrlEncoded(campaign));
    return address;
}

/// The market's own scheme means nothing to a desktop: its web page does.
void Open(const std::string& address) {
    std::string page = address;
    if (address.starts_with("market://")) {
        const std::string market = Engine::Settings::Text("MarketDetailsURL");
        // Only addresses of a single program have a web page here; a search ends with the log
        // entry. The identifier and any referrer are appended to the setting as they are, so its
        // text must end where an identifier can follow.
        if (market.empty() || !address.starts_with(Details)) {
            Engine::Log::Info("Market: there is no web address for " + address);
            return;
        }
        page = market + address.substr(Details.size());
    }
    Engine::Bridge::Current().Addresses().Open(page);
}

std::optional<Corvane::Interface::Menu::MenuLinks::App> OurApp(int index) {
    const auto app = Corvane::Service::Apps::OurApps::GetAppInfo(index);
    if (!app)
        return std::nullopt;
    return Corvane::Interface::Menu::MenuLinks::App{app->Title, app->IconName, app->Name};
}

// The variable is there for its initialisation, which registers the function that sets the hooks.
[[maybe_unused]] const bool installed = Engine::Runtime::AtStart([](const Engine::Options&) {
    auto& alerts = Corvane::Interface::AlertServices::Current();
    alerts.OpenMarket = OpenMarket;
    alerts.OpenMarketToRate = OpenMarketToRate;
    Corvane::Interface::Menu::MenuLinks::Current().OurApp = OurApp;
});

}  // namespace

void OpenMarket(const std::string& path, bool, const std::string& source,
                const std::string& campaign, bool) {
    std::string wanted = path;
    Fill(wanted, "%BUNDLE_ID%", Engine::Application::BundleId());
    Fill(wanted, "%CORVANE_APPS%", CorvaneApps());
    const std::string address = AddressOf(wanted, source, campaign);
    Corvane::LaterServices::Current().LogEvent("Market", "OpenURL", address, false);
    Open(address);
}

void OpenMarketToRate(const std::string& path, bool, const std::string& source,
                      const std::string& campaign) {
    OpenMarket(path, false, source, campaign, false);
}

// A name wins over a bundle identifier; when neither fits, the result is empty and AddressOf
// treats the text as an address or a maker.
Corvane::Service::Apps::AppIds::Found AppByIndentifier(const std::string& identifier) {
    namespace AppIds = Corvane::Service::Apps::AppIds;
    const auto app = AppIds::AppByName(identifier);
    return app ? app : AppIds::AppByBundleIdentifier(identifier);
}

std::string CorvaneApps() {
    return "Corvane%20Labs";
}

}  // namespace Market
