/*
 * Turns the rules of the advert centre into one waterfall per advert id, keeps these loaded and
 * shows them on request. CreateAdCenter has to run first, since LoadInfos and CanShowAd use the
 * centre. New rules replace all waterfalls at once, while the closing of an advert reloads only
 * its own. Callers can ask CanShowAd, which also starts a missing load, before they call
 * TryToShowInterstitial. Adverts are shared between waterfalls by unit id.
 */
#include "services/engagement/adverts/InterstitialsController.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/culture/Culture.h"
#include "engine/runtime/Preferences.h"
#include "engine/runtime/Time.h"
#include "foundation/device/ApplicationExtensions.h"
#include "foundation/texts/JsonMembers.h"
#include "services/engagement/Analytics.h"
#include "services/engagement/adverts/AdCenter.h"
#include "services/engagement/adverts/InterstitialWaterfall.h"

namespace Corvane::Service {

namespace {

using AdUnit = InterstitialsController::AdUnit;
using AdInfo = InterstitialsController::AdInfo;

constexpr const char* MediumSessionKey = "MediumSession";
constexpr float UsualSession = 60;  // seconds

// The rows must follow the numeric order of AdUnit::Types, because MakeAd uses the type as an
// index. The names are in capitals, as ParseUnit compares them after ToUpper.
constexpr std::pair<const char*, AdUnit::Types> TypeNames[] = {{"NETWORK", AdUnit::Types::NETWORK},
                                                               {"ENGINE", AdUnit::Types::ENGINE}};

void LogEvent(const char* action, const std::string& label) {
    Metrics::Analytics::LogEvent({"Ad", action, label, {}, true});
}

/// None, with a line in the log, when the server sent something else.
std::optional<AdUnit> ParseUnit(const std::string& adID, const Json& json) {
    const Json* typeName = MemberOf(json, "type");
    if (!typeName) {
        Engine::Log::Error(adID + ": ad unit has no type");
        return std::nullopt;
    }
    // The invariant culture matters here: by Turkish rules the "i" of "engine" would become a
    // dotted capital, and the name would not be found.
    const std::string wanted = Engine::Culture::Invariant().ToUpper(typeName->get<std::string>());
    const auto type = std::ranges::find(TypeNames, wanted, [](const auto& t) { return t.first; });
    if (type == std::end(TypeNames)) {
        Engine::Log::Error("Unknown ad type: " + wanted);
        return std::nullopt;
    }
    const Json* id = MemberOf(json, "value");
    if (!id) {
        Engine::Log::Error(adID + ": ad unit has no id");
        return std::nullopt;
    }
    const Json* usePanel = MemberOf(json, "usePanel");
    return AdUnit{type->second, id->get<std::string>(), TextOrEmpty(json, "unitID"),
                  usePanel && *usePanel == true};
}

// Both may be filled: a problem is reported, but doesn't discard the entries that were read.
struct Infos {
    std::map<std::string, AdInfo> byId;
    std::string problem;
};

void ParseInfo(const Json& rule, Infos& infos) {
    if (!MemberOf(rule, "adID"))
        return Engine::Log::Error("No Ad ID set");
    const std::string id = TextOrEmpty(rule, "adID");
    if (!MemberOf(rule, "adUnits"))
        return Engine::Log::Error("Ad " + id + " has no adUnits tag");
    // A unit that can't be read is left out and the advert stays, even with no units at all. When
    // an id comes twice, the later rule wins.
    AdInfo info{id, {}};
    for (const Json& unit : ListOf(rule, "adUnits"))
        if (auto parsed = ParseUnit(id, unit))
            info.adUnits.push_back(std::move(*parsed));
    if (id.empty())
        infos.problem = "No Ad ID";
    else
        infos.byId[id] = std::move(info);
}

/// What was read before a failure counts.
Infos ParseInfos(const Json& rules) {
    Infos infos;
    // The try is around the whole loop, so the rules after one that throws are not read.
    try {
        for (const Json& rule : rules)
            ParseInfo(rule, infos);
    } catch (const std::exception& exception) {
        Engine::Log::Error(exception.what());
        infos.problem = std::string("Exception: ") + exception.what();
    }
    // Only when nothing more exact is known, so that an earlier problem isn't overwritten.
    if (infos.byId.empty() && infos.problem.empty())
        infos.problem = "No infos";
    return infos;
}

/// Without the controller, which may be gone before the advert is.
Engine::Routine ShowInterstitial(std::shared_ptr<InterstitialWaterfall> waterfall,
                                 std::string unitID, InterstitialsController::Settings settings) {
    // The parameters are values, because the routine goes on after the call has returned, and
    // references could be dead after the first wait.
    if (settings.OnBeforeAdShow)
        settings.OnBeforeAdShow();
    co_await Engine::Seconds(settings.TimeoutBeforeAd);
    bool isClosed = false;
    // Subscribed before Show, so that a closing during that very call counts too.
    const auto closed = waterfall->OnAdClosed.Add([&](IInterstitialAd&) { isClosed = true; });
    waterfall->Show(unitID);
    co_await Engine::Until([&isClosed] { return isClosed; });
    if (settings.OnAfterAdShow)
        settings.OnAfterAdShow();
    co_await Engine::Seconds(settings.TimeoutAfterAd);
}

}  // namespace

InterstitialsController::InterstitialsController() : InterstitialsController(Settings()) {}

InterstitialsController::InterstitialsController(Settings settings)
    : settings_(std::move(settings)) {}

InterstitialsController::~InterstitialsController() {
    constexpr float Weight = 5;  // of all sessions before
    const float before = Engine::Preferences::GetFloat(MediumSessionKey, UsualSession);
    const float session = float(Engine::Time::RealSinceStart());
    // A running average in which the past weighs five times as much as this session: 60 before and
    // 120 now give (60 * 5 + 120) / 6 = 70.
    Engine::Preferences::SetFloat(MediumSessionKey, (before * Weight + session) / (Weight + 1));
    Engine::Log::Info("Ads: Destroy controller");
    DestroyInterstitials();
    // The check holds this object, so it must not outlive it. There is none unless CreateAdCenter
    // ran.
    if (quitCheck_)
        ApplicationExtensions::RemoveCanQuitCheck(*quitCheck_);
}

void InterstitialsController::CreateAdCenter() {
    adCenter_ =
        std::make_unique<AdCenter>(Engine::Preferences::GetFloat(MediumSessionKey, UsualSession));
    // Uses the rules that the centre may already have, without waiting for an update.
    LoadInfos();
    rulesUpdated_ = adCenter_->OnRulesUpdated.Add([this] { LoadInfos(); });
    quitCheck_ = ApplicationExtensions::AddCanQuitCheck([this] { return CanBeDestroyed(); });
}

void InterstitialsController::LoadInfos() {
    const Json& rules = adCenter_->Rules();
    // Without a list of rules, the adverts held so far stay as they are.
    if (!rules.is_array())
        return;
    Infos infos = ParseInfos(rules);
    if (!infos.problem.empty())
        LogEvent("Error", infos.problem);
    // When no entry could be read this is true as well, so an unusable answer doesn't remove the
    // adverts held.
    const bool areSame = std::ranges::all_of(infos.byId, [this](const auto& entry) {
        const auto held = adInfos_.find(entry.first);
        return held != adInfos_.end() && held->second == entry.second;
    });
    if (areSame)
        return Engine::Log::Info("Ads: Interstital controller [Same AdInfos were found]");
    // Must come before the new requests: RequestInterstitial reuses a waterfall that it finds
    // under the id, and that one would still have the old units.
    DestroyInterstitials();
    adInfos_ = std::move(infos.byId);
    RequestInterstitials();
}

void InterstitialsController::RequestInterstitials() {
    for (const auto& [adID, info] : adInfos_)
        RequestInterstitial(adID);
}

void InterstitialsController::RequestInterstitial(const std::string& adID) {
    const auto info = adInfos_.find(adID);
    if (info == adInfos_.end())
        return;
    // A new id gets an empty slot here, which is filled at once.
    std::shared_ptr<InterstitialWaterfall>& waterfall = interstitials_[adID];
    if (!waterfall)
        waterfall = CreateWaterfall(info->second);
    // Refresh goes first, since LoadAd passes over members that are still marked as failed or
    // shown.
    waterfall->Refresh();
    waterfall->LoadAd();
}

std::shared_ptr<InterstitialWaterfall> InterstitialsController::CreateWaterfall(
    const AdInfo& info) {
    std::vector<std::shared_ptr<IInterstitialAd>> ads;
    // The order of the units in the rules becomes the order of preference. Units for which no
    // advert could be made are left out.
    for (const AdUnit& unit : info.adUnits)
        if (auto ad = GetOrCreateAd(unit.Type, unit.ID))
            ads.push_back(std::move(ad));
    const auto waterfall = std::make_shared<InterstitialWaterfall>(ads);
    // Holds its own copy of the info, as adInfos_ may be replaced while the waterfall still lives.
    waterfall->OnShowAd = [info](const std::string& unitID) {
        const auto unit = std::ranges::find(info.adUnits, unitID, &AdUnit::ID);
        if (unit == info.adUnits.end())
            return;
        // Counts from 0 in the rules, including units that were left out of the waterfall: for
        // units a, b and c, showing b reports 1.
        const int64_t place = unit - info.adUnits.begin();
        Engine::Log::Info(fmt::format("AdsWaterfall {} {}", unit->Name, place));
        Metrics::Analytics::LogEvent({"AdsWaterfall", "Show", unit->Name, place, true});
    };
    closed_.push_back(waterfall->OnAdClosed.Add([this, adID = info.adID](IInterstitialAd&) {
        OnAdClosed.Raise();
        RequestInterstitial(adID);
    }));
    return waterfall;
}

std::shared_ptr<IInterstitialAd> InterstitialsController::GetOrCreateAd(AdUnit::Types type,
                                                                        const std::string& unitID) {
    // Adverts that name the same unit share one object, made with the type that was asked for
    // first. A null isn't kept as an answer: the next request tries again.
    std::shared_ptr<IInterstitialAd>& ad = adUnitToAd_[unitID];
    if (!ad)
        ad = MakeAd(type, unitID);
    return ad;
}

std::shared_ptr<IInterstitialAd> InterstitialsController::MakeAd(AdUnit::Types type,
                                                                 const std::string&) {
    // Whatever the type, the result is null after a warning and an event, and CreateWaterfall then
    // goes on without the unit.
    const std::string name = TypeNames[int(type)].first;
    Engine::Log::Warning("Ads: " + name + " is in the configuration, but not enabled");
    Metrics::Analytics::LogEvent(
        {"AdsWaterfall", "Error", "Unsupported ad type: " + name, {}, false});
    return nullptr;
}

void InterstitialsController::DestroyInterstitials() {
    for (const auto& [adID, waterfall] : interstitials_)
        waterfall->Destroy();
    // These handlers hold the controller, while a running ShowInterstitial can keep a waterfall
    // alive for longer, so they have to go here.
    closed_.clear();
    interstitials_.clear();
    adUnitToAd_.clear();
}

std::string InterstitialsController::LoadedAdUnit(const std::string& adID) const {
    const auto waterfall = interstitials_.find(adID);
    // Empty for an unknown id as well as when nothing is loaded; CanShowAd treats both alike.
    return waterfall == interstitials_.end() ? "" : waterfall->second->AdUnit();
}

bool InterstitialsController::CanShowAd(const AdInfo& info) {
    LogEvent("Try", info.adID);
    // Delay is asked before ignore, so an advert to which both apply is logged as "Delay". Neither
    // starts a load.
    if (adCenter_->ShouldDelayAd(info.adID)) {
        LogEvent("Delay", info.adID);
        return false;
    }
    if (adCenter_->ShouldIgnoreAd(info.adID)) {
        LogEvent("Ignore", info.adID);
        return false;
    }
    if (!LoadedAdUnit(info.adID).empty())
        return true;
    LogEvent("NotLoaded", info.adID);
    // This attempt fails, but the load it starts may let a later one succeed.
    RequestInterstitial(info.adID);
    return false;
}

void InterstitialsController::TryToShowInterstitial(const AdInfo& info, const std::string& unitID,
                                                    bool immediately) {
    LogEvent("Show", info.adID);
    const auto found = interstitials_.find(info.adID);
    if (found == interstitials_.end() ||
        std::ranges::find(info.adUnits, unitID, &AdUnit::ID) == info.adUnits.end())
        return Engine::Log::Error("InterstitialsController: unknown ad info or ad unit passed!");
    // An own reference, so that the waterfall survives if interstitials_ is cleared while it is
    // being shown.
    const std::shared_ptr<InterstitialWaterfall> waterfall = found->second;
    // With a Caller, the routine does the showing with its pauses and callbacks, and the panel
    // isn't considered.
    if (settings_.Caller && !immediately) {
        settings_.Caller->StartRoutine(ShowInterstitial(waterfall, unitID, settings_));
        return;
    }
    // The panel depends on the unit that is loaded first in the waterfall, which may be another
    // than unitID.
    const auto loaded = std::ranges::find(info.adUnits, waterfall->AdUnit(), &AdUnit::ID);
    const bool needsPanel = loaded != info.adUnits.end() && loaded->UsePanel;
    if (!immediately && settings_.OpenAdPanel && needsPanel)
        settings_.OpenAdPanel(*this, info.adID, *loaded);
    else
        waterfall->Show(unitID);
}

void InterstitialsController::ShowInterstitialForced(const std::string& adID,
                                                     const std::string& unitID, bool immediately) {
    // An id that is unknown or has no waterfall is passed over silently, without the "Show" event.
    const auto info = adInfos_.find(adID);
    if (info != adInfos_.end() && interstitials_.contains(adID))
        TryToShowInterstitial(info->second, unitID, immediately);
}

bool InterstitialsController::CanBeDestroyed() const {
    // True as well when there are no waterfalls. Registered as the quit check, it answers no as
    // long as an advert is performing.
    return std::ranges::none_of(interstitials_,
                                [](const auto& entry) { return entry.second->IsPerforming(); });
}

}  // namespace Corvane::Service
