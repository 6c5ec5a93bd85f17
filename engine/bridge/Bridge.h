/*
 * Keeps one shared pointer for each service in a tuple and finds it by its type. The constructor
 * fills the tuple with the default services, `Install` exchanges single ones, and the named
 * accessors all go through `Get`. Callers hold a reference to the base type, so an installed
 * subclass answers through its virtual functions.
 */
#pragma once

#include <memory>
#include <tuple>

#include "engine/bridge/Activity.h"
#include "engine/bridge/Addresses.h"
#include "engine/bridge/AppIndexing.h"
#include "engine/bridge/ExpansionFiles.h"
#include "engine/bridge/Fullscreen.h"
#include "engine/bridge/Notifications.h"
#include "engine/bridge/OnlineServices.h"
#include "engine/bridge/PackageFiles.h"
#include "engine/bridge/Packages.h"
#include "engine/bridge/Permissions.h"
#include "engine/bridge/Places.h"
#include "engine/bridge/PreferenceFiles.h"
#include "engine/bridge/RotationLock.h"
#include "engine/bridge/Sharing.h"
#include "engine/bridge/Speech.h"
#include "engine/bridge/SystemInfo.h"
#include "engine/bridge/TextFields.h"
#include "engine/bridge/WebViews.h"

namespace Engine {

/// The one way to the device's services: `Bridge::Current().Permissions().Has(…)`.
/// At first they answer as a desktop does. Main thread.
class Bridge {
public:
    static Bridge& Current();

    // Makes every service without arguments, so each type in the list needs a default constructor.
    Bridge();

    /// Puts another answer in the place of a service, until the layer ends:
    /// `Install<Android::Sharing>(std::make_shared<DesktopSharing>())`.
    template <class Service>
    void Install(std::shared_ptr<Service> service) {
        // `Service` has to be the listed base type: deduced from a pointer to a subclass, it would
        // name a type that the tuple lacks, and not compile. The pointer must not be null, since
        // `Get` dereferences it unchecked. Listeners on an event of the old service, such as
        // `Activity().Opened`, aren't carried over.
        std::get<std::shared_ptr<Service>>(services_) = std::move(service);
    }

    // The reference is good while the service stays installed. After an `Install` it leads to the
    // old object, which is gone if nobody else holds it, so ask again instead of keeping it.
    Android::Activity& Activity() { return Get<Android::Activity>(); }
    Android::PreferenceFiles& PreferenceFiles() { return Get<Android::PreferenceFiles>(); }
    Android::SystemInfo& SystemInfo() { return Get<Android::SystemInfo>(); }
    Android::Permissions& Permissions() { return Get<Android::Permissions>(); }
    // A service of its own beside `Permissions`: replacing one leaves the other as it was.
    Android::StoragePermission& StoragePermission() { return Get<Android::StoragePermission>(); }
    Android::ExpansionFiles& ExpansionFiles() { return Get<Android::ExpansionFiles>(); }
    Android::PackageFiles& PackageFiles() { return Get<Android::PackageFiles>(); }
    Android::RotationLock& RotationLock() { return Get<Android::RotationLock>(); }
    Android::Packages& Packages() { return Get<Android::Packages>(); }
    Android::Fullscreen& Fullscreen() { return Get<Android::Fullscreen>(); }
    Android::Addresses& Addresses() { return Get<Android::Addresses>(); }
    Android::AppIndexing& AppIndexing() { return Get<Android::AppIndexing>(); }
    Android::TextFields& TextFields() { return Get<Android::TextFields>(); }
    Android::WebViews& WebViews() { return Get<Android::WebViews>(); }
    Android::Sharing& Sharing() { return Get<Android::Sharing>(); }
    // Payloads that wait for `Init` lie in the object itself, so a replacement should be installed
    // before any are opened.
    Android::LocalNotifications& LocalNotifications() { return Get<Android::LocalNotifications>(); }
    Android::PushService& PushService() { return Get<Android::PushService>(); }
    Android::Messaging& Messaging() { return Get<Android::Messaging>(); }
    Android::DynamicLinks& DynamicLinks() { return Get<Android::DynamicLinks>(); }
    Android::CloudBackend& CloudBackend() { return Get<Android::CloudBackend>(); }
    Android::CrashReports& CrashReports() { return Get<Android::CrashReports>(); }
    Android::AnalyticsSdk& AnalyticsSdk() { return Get<Android::AnalyticsSdk>(); }
    Android::SocialSdk& SocialSdk() { return Get<Android::SocialSdk>(); }
    Android::SpeechRecognition& SpeechRecognition() { return Get<Android::SpeechRecognition>(); }
    Android::TextToSpeech& TextToSpeech() { return Get<Android::TextToSpeech>(); }
    Android::Places& Places() { return Get<Android::Places>(); }

private:
    // `Each<A, B>` is `std::tuple<std::shared_ptr<A>, std::shared_ptr<B>>`.
    template <class... Services>
    using Each = std::tuple<std::shared_ptr<Services>...>;

    template <class Service>
    Service& Get() {
        // Looking up by type compiles only if the type is in the list exactly once.
        return *std::get<std::shared_ptr<Service>>(services_);
    }

    // A new service needs its header above, an entry here and an accessor; the constructor picks
    // it up from this list.
    Each<Android::Activity, Android::PreferenceFiles, Android::SystemInfo, Android::Permissions,
         Android::StoragePermission, Android::ExpansionFiles, Android::PackageFiles,
         Android::RotationLock, Android::Packages, Android::Fullscreen, Android::Addresses,
         Android::AppIndexing, Android::TextFields, Android::WebViews, Android::Sharing,
         Android::LocalNotifications, Android::PushService, Android::Messaging,
         Android::DynamicLinks, Android::CloudBackend, Android::CrashReports, Android::AnalyticsSdk,
         Android::SocialSdk, Android::SpeechRecognition, Android::TextToSpeech, Android::Places>
        services_;
};

}  // namespace Engine
