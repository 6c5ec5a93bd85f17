/*
 * Makes a list of adverts act as one, where the order of the list decides which loaded one is
 * shown. A member that failed or was shown is marked, and LoadAd passes over it until Refresh
 * clears the mark, so a reload needs Refresh first and LoadAd after it. Events are passed on with
 * the member as their sender, not the group.
 */
#include "services/engagement/adverts/InterstitialWaterfall.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/core/TypeName.h"

namespace Corvane::Service {

InterstitialWaterfall::InterstitialWaterfall(
    const std::vector<std::shared_ptr<IInterstitialAd>>& ads) {
    ads_.reserve(ads.size());  // Their handlers know them by address.
    for (const auto& ad : ads)
        Follow(ads_.emplace_back(Member{ad, false, {}}));
}

void InterstitialWaterfall::Follow(Member& member) {
    using Happening = Engine::Event<IInterstitialAd&> IInterstitialAd::*;
    // Each pointer to a member names the same event on both sides: it is heard on the advert and
    // raised on this object.
    for (const Happening event :
         {&IInterstitialAd::OnAdLoaded, &IInterstitialAd::OnAdOpening, &IInterstitialAd::OnAdClosed,
          &IInterstitialAd::OnAdLeavingApplication})
        member.subscriptions.push_back(((*member.ad).*event).Add([this, event](auto& sender) {
            (this->*event).Raise(sender);
        }));
    // Refers to the element in ads_, so the list must not grow or be reordered after the
    // constructor.
    member.subscriptions.push_back(member.ad->OnAdFailedToLoad.Add(
        [&member](IInterstitialAd&, const std::string&) { member.failed = true; }));
}

bool InterstitialWaterfall::IsLoaded() const {
    return std::ranges::any_of(ads_, [](const Member& member) { return member.ad->IsLoaded(); });
}

bool InterstitialWaterfall::IsPerforming() const {
    return std::ranges::any_of(ads_,
                               [](const Member& member) { return member.ad->IsPerforming(); });
}

std::string InterstitialWaterfall::AdUnit() const {
    // The name of the one that Show would take without a unit; empty when none is loaded.
    const auto loaded =
        std::ranges::find_if(ads_, [](const Member& member) { return member.ad->IsLoaded(); });
    return loaded == ads_.end() ? "" : loaded->ad->AdUnit();
}

void InterstitialWaterfall::LoadAd() {
    // Chosen before the first load starts, so that nothing a load sets off can change the choice
    // or the logged count.
    std::vector<std::shared_ptr<IInterstitialAd>> wanted;
    for (const auto& [ad, failed, subscriptions] : ads_)
        if (!failed && !ad->IsLoaded() && !ad->IsRequested())
            wanted.push_back(ad);
    Engine::Log::Info(fmt::format("ADS: loading {} ads", wanted.size()));
    for (const auto& ad : wanted)
        ad->LoadAd();
}

void InterstitialWaterfall::Show(const std::string& unit) {
    // With A still loading and B and C loaded, an empty unit shows B, "C" shows C, and "A" shows
    // nothing.
    const auto found = std::ranges::find_if(ads_, [&](const Member& member) {
        return member.ad->IsLoaded() && (unit.empty() || member.ad->AdUnit() == unit);
    });
    if (found == ads_.end())
        return;
    const std::string shown = found->ad->AdUnit();
    Engine::Log::Info(
        fmt::format("ADS: Ad {} {} showing.", Engine::ReadableName(typeid(*found->ad)), shown));
    found->ad->Show();
    found->failed = true;  // The next refresh renews it.
    if (OnShowAd)
        OnShowAd(shown);
}

void InterstitialWaterfall::Refresh() {
    for (Member& member : ads_)
        if (std::exchange(member.failed, false))
            member.ad->Refresh();
}

void InterstitialWaterfall::Destroy() {
    for (const Member& member : ads_)
        member.ad->Destroy();
}

}  // namespace Corvane::Service
