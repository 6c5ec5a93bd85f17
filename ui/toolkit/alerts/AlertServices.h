#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/core/Event.h"

namespace Corvane::Interface {

/// What a person did about a rating.
enum class UserActionType : int32_t { Ignore = 2, Like, Feedback, NoFeedback, Native };
enum class SharingMode : int32_t { Email, Twitter, Facebook, Instagram, Gallery, Activity };
enum class SharingResult : int32_t { Success, UserCancelled, Error, Denied };

/// Decides when people are asked for a rating.
class IRateCenter {
public:
    virtual ~IRateCenter() = default;

    /// Runs the action, which asks, when this is the moment at this place; true: it did.
    virtual bool TryShow(const std::string& place, const std::function<void()>& action) = 0;
    virtual bool AvailableToShow(const std::string& place) = 0;
    /// Whether the system has a dialog of its own for it.
    virtual bool IsNativeRateSupported() = 0;
    virtual bool TryShowNativeRate(const std::string& place,
                                   const std::function<void()>& action) = 0;
    virtual void ChangeState(UserActionType action) = 0;
    /// Whether a low rating becomes a mail instead of one in the store; none: as the caller likes.
    virtual std::optional<bool> FilteringEnabled() { return {}; }
};

/// An alert with stars, beside the `Alert` on its node or the same object.
class IRateDialog {
public:
    virtual ~IRateDialog() = default;

    std::function<void(UserActionType)> OnSubmit;
    std::function<void(int stars)> OnSubmitWithValue;
};

/// What alerts need of areas that stand on the toolkit. Their owners install the real functions
/// each time the layer starts, and its end brings these defaults back: nothing is available. Main
/// thread.
struct AlertServices {
    std::function<std::unique_ptr<IRateCenter>()> MakeRateCenter;

    /// The store's page of a program.
    std::function<void(const std::string& path, bool showInsideApp, const std::string& source,
                       const std::string& campaign, bool openToRate)>
        OpenMarket;
    std::function<void(const std::string& path, bool showInsideApp, const std::string& source,
                       const std::string& campaign)>
        OpenMarketToRate;

    /// The result comes with `SharingFinished`.
    std::function<void(const std::string& message, const std::string& attachment,
                       const std::string& subject, const std::string& addressee)>
        ShareEmail;
    /// The panel that offers all ways to share. No address and no attachment are empty. Null: there
    /// is no such panel, and nobody offers to share.
    std::function<void(const std::string& message, const std::string& subject,
                       const std::string& url, const std::string& attachment,
                       const std::string& contentType)>
        ShareActivity;
    Engine::Event<SharingMode, SharingResult> SharingFinished;
    /// Whether there is a program for mail.
    std::function<bool()> CanShareEmail = [] { return false; };

    /// The system's settings for this program.
    std::function<bool()> CanOpenSettings = [] { return false; };
    std::function<void()> OpenSettings = [] {};

    AlertServices();
    static AlertServices& Current();
};

}  // namespace Corvane::Interface
