/*
 * Puts a rate center into the alert services that offers itself at one place and writes each
 * answer into a vector of the test. That vector is its whole memory: while it is empty the center
 * is available, and clearing it makes the center ask again.
 */
#pragma once

#include <string>
#include <vector>

#include "ui/toolkit/alerts/AlertServices.h"

namespace Fake {

/// Wants to ask for a rating at one place, until it has an answer.
class RateCenter : public Corvane::Interface::IRateCenter {
public:
    using Action = Corvane::Interface::UserActionType;

    /// From the next main scene on.
    static void Install(const std::string& place, std::vector<Action>& answers) {
        // The place is copied but the answers are held by reference, so the vector must outlive
        // every scene made afterwards.
        Corvane::Interface::AlertServices::Current().MakeRateCenter = [place, &answers] {
            return std::make_unique<RateCenter>(place, answers);
        };
    }
    RateCenter(std::string place, std::vector<Action>& answers)
        : place_(std::move(place)), answers_(answers) {}

    bool TryShow(const std::string& place, const std::function<void()>& action) override {
        if (AvailableToShow(place))
            action();
        return AvailableToShow(place);
    }
    bool AvailableToShow(const std::string& place) override {
        return place == place_ && answers_.empty();
    }
    bool IsNativeRateSupported() override { return false; }
    bool TryShowNativeRate(const std::string&, const std::function<void()>&) override {
        return false;
    }
    void ChangeState(Action action) override { answers_.push_back(action); }

private:
    std::string place_;
    std::vector<Action>& answers_;
};

}  // namespace Fake
