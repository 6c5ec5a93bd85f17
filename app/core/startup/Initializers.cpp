// Steps of the start-up that need no more than a constructor. The start-up groups name them; nobody
// else does, so they have no headers.

#include <fmt/format.h>

#include "app/core/state/States.h"
#include "astronomy/time/TimeUtils.h"
#include "engine/bridge/Bridge.h"
#include "engine/core/Classes.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/culture/Culture.h"
#include "engine/runtime/Screen.h"
#include "foundation/Utils.h"
#include "foundation/device/Device.h"
#include "foundation/device/LaterServices.h"
#include "foundation/device/Paths.h"
#include "foundation/threads/Dispatcher.h"
#include "resources/packs/TuneStore.h"
#include "services/engagement/Analytics.h"
#include "services/engagement/CloudServicesInitializer.h"
#include "services/engagement/CrashReportHelper.h"
#include "services/engagement/NotificationScript.h"
#include "services/engagement/RateNotificationCenter.h"
#include "services/online/ConfigDataProvider.h"
#include "services/online/LocalizationExperimentMapper.h"
#include "services/online/RemoteConfig.h"
#include "services/online/StatesProvider.h"
#include "ui/toolkit/alerts/AlertServices.h"

namespace Corvane::Initializer {

/// Numbers and dates in files read the same on every device.
class CultureInitializer : public Engine::Object {
    // The constructor is the whole step: creating the object changes the culture, and the object
    // holds nothing afterwards.
    ENGINE_CLASS(CultureInitializer)
public:
    CultureInitializer() { Engine::Culture::SetCurrent(Engine::Culture::Invariant()); }
};

// Sets up the application's paths in its constructor, so steps that use those paths belong after
// it in the groups.
class PathsInitializer : public Engine::Object {
    ENGINE_CLASS(PathsInitializer)
public:
    PathsInitializer() { Paths::InitEngineApplicationPaths(); }
};

/// Lets the picture turn with the device, unless its owner has locked it.
class AutoRotationInitializer : public Engine::Object {
    ENGINE_CLASS(AutoRotationInitializer)
public:
    AutoRotationInitializer() {
        // An empty initializer puts the allowed rotations back to their defaults, so limits set
        // earlier don't carry over.
        Engine::Screen::AllowedRotations() = {};
        // When rotation is off, the present orientation is set as the fixed one, so the picture
        // stays as it is.
        Engine::Screen::SetOrientation(Utils::autorotateActive()
                                           ? Engine::ScreenOrientation::AutoRotation
                                           : Engine::Screen::Orientation());
    }
};

// Starts the social SDK and hands it a callback that activates the app. The callback captures
// nothing and asks the bridge again when it runs, so it doesn't depend on this object's life.
class SocialSdkInitializer : public Engine::Object {
    ENGINE_CLASS(SocialSdkInitializer)
public:
    SocialSdkInitializer() {
        Engine::Bridge::Current().SocialSdk().Init(
            [] { Engine::Bridge::Current().SocialSdk().ActivateApp(); });
    }
};

/// Asks once for the program's options, and for the rules by which people are asked for a rating.
class ConfigInitializer : public Engine::Object {
    ENGINE_CLASS(ConfigInitializer)
public:
    ConfigInitializer() {
        using Details = Service::ConfigQueryDetails;
        Dispatcher::Instance()->Ensure();
        // One provider asks for both tags, and is shared by the remote configuration and the
        // rating centres.
        ConfigDataProvider = std::make_shared<Service::ConfigDataProvider>(
            Service::BaseServiceStates(),
            std::vector<std::string>{Details::ConfigTag, Details::RateTag});
        Service::RemoteConfig::Instance()->Init(ConfigDataProvider);
        // The capture holds a share of the provider, so it lives as long as this maker is
        // installed, even if this object goes first. Each call makes a new centre around the same
        // provider.
        Interface::AlertServices::Current().MakeRateCenter = [provider = ConfigDataProvider] {
            return std::make_unique<Service::RateNotificationCenter>(provider);
        };
        // The address is looked up at each call and not once here, so a value fetched later still
        // counts. The instance is checked because the function can outlive or precede the
        // configuration.
        TuneStore::RemoteStorageURL() = [] {
            auto* config = Service::RemoteConfig::Instance();
            return config ? config->GetValue<std::string>("storage_url") : "";
        };
    }

    std::shared_ptr<Service::IConfigDataProvider> ConfigDataProvider;
};

/// Screens whose true density the system doesn't tell can be named by the options.
class DeviceDPIUpdater : public Engine::Object {
    ENGINE_CLASS(DeviceDPIUpdater)
public:
    DeviceDPIUpdater() {
        // ConfigInitializer must come earlier in the start-up, since it sets up the remote
        // configuration. In the wrong order nothing is subscribed, and densities from the options
        // are not applied in this run by this object.
        if (!Service::RemoteConfig::HasInstance()) {
            Engine::Log::Error("DeviceDPIUpdater should be initialized after RemoteConfig");
            return;
        }
        updated_ = Service::RemoteConfig::Instance()->OnFetchComplete.Add(OnFetchComplete);
        // The direct call picks up options that are there already; the subscription covers those
        // that arrive with a later fetch.
        OnFetchComplete();
    }

private:
    // Takes "custom_dpi" as an object of names and whole numbers: {"Some model": 460} becomes a
    // table with one entry. Being static, it needs no object when the event calls it.
    static void OnFetchComplete() {
        const Json densities = Service::RemoteConfig::Instance()->GetValue<Json>("custom_dpi");
        if (densities.is_null())
            return;
        // The conversion throws when the shape is wrong, for example when a density is the text
        // "460" and not a number. It runs before the assignment, so the old table then stays in
        // place and both resets are skipped.
        try {
            Device::CustomIOSDPIs() = densities.get<std::map<std::string, int>>();
            // The resets come after the new table is in place, so what is worked out again can use
            // it.
            Device::ResetDPI();
            Utils::ResetPixelScale();
        } catch (const std::exception& exception) {
            Engine::Log::Error(fmt::format("DeviceDPIUpdater receive custom dpi with exception: {}",
                                           exception.what()));
        }
    }

    // Kept as a member so that the subscription lasts beyond the constructor.
    Engine::Subscription updated_;
};

// Installs the mapper in its constructor and keeps no state of its own.
class LocalizationMapperInitializer : public Engine::Object {
    ENGINE_CLASS(LocalizationMapperInitializer)
public:
    LocalizationMapperInitializer() { Service::LocalizationExperimentMapper::Install(); }
};

/// The place of a service that counts what adverts bring.
class AdConversionInitializer : public Engine::Object {
    // It has no constructor of its own, so listing it in a group adds no work.
    ENGINE_CLASS(AdConversionInitializer)
};

// These texts are the full names by which a group lists its classes. When a class is renamed or
// moved to another namespace, the lists in the group assets must change with it.
ENGINE_REGISTER(Corvane::Initializer::CultureInitializer, "Corvane.Initializer.CultureInitializer")
ENGINE_REGISTER(Corvane::Initializer::PathsInitializer, "Corvane.Initializer.PathsInitializer")
ENGINE_REGISTER(Corvane::Initializer::AutoRotationInitializer,
                "Corvane.Initializer.AutoRotationInitializer")
ENGINE_REGISTER(Corvane::Initializer::SocialSdkInitializer,
                "Corvane.Initializer.SocialSdkInitializer")
ENGINE_REGISTER(Corvane::Initializer::ConfigInitializer, "Corvane.Initializer.ConfigInitializer")
ENGINE_REGISTER(Corvane::Initializer::DeviceDPIUpdater, "Corvane.Initializer.DeviceDPIUpdater")
ENGINE_REGISTER(Corvane::Initializer::LocalizationMapperInitializer,
                "Corvane.Initializer.LocalizationMapperInitializer")
ENGINE_REGISTER(Corvane::Initializer::AdConversionInitializer,
                "Corvane.Initializer.AdConversionInitializer")

void CultureInitializer::Describe(Engine::ClassBuilder<CultureInitializer>&) {}
// The Describe bodies are empty because no field here is filled from an asset: the members that
// exist are set in the constructors.
void PathsInitializer::Describe(Engine::ClassBuilder<PathsInitializer>&) {}
void AutoRotationInitializer::Describe(Engine::ClassBuilder<AutoRotationInitializer>&) {}
void SocialSdkInitializer::Describe(Engine::ClassBuilder<SocialSdkInitializer>&) {}
void ConfigInitializer::Describe(Engine::ClassBuilder<ConfigInitializer>&) {}
void DeviceDPIUpdater::Describe(Engine::ClassBuilder<DeviceDPIUpdater>&) {}
void LocalizationMapperInitializer::Describe(Engine::ClassBuilder<LocalizationMapperInitializer>&) {
}
void AdConversionInitializer::Describe(Engine::ClassBuilder<AdConversionInitializer>&) {}

}  // namespace Corvane::Initializer

namespace Corvane::Kelvara2::Initializer {

// Loads the program's states when created, so steps that read them must come later in the groups.
class StatesInitializer : public Engine::Object {
    ENGINE_CLASS(StatesInitializer)
public:
    StatesInitializer() { States::Load(); }
};

/// Crash reports say in which language the device speaks.
class AnalyticsInitializer : public Engine::Object {
    ENGINE_CLASS(AnalyticsInitializer)
public:
    AnalyticsInitializer() {
        const std::string language = LaterServices::Current().SystemLanguage();
        auto& reports = Engine::Bridge::Current().CrashReports();
        // The key is set once the cloud services' dependencies are resolved, which may be after
        // this constructor has returned. The language is therefore captured by value, while the
        // reports object is captured by reference and must still exist then. Without an instance
        // no key is set, so that step has to come first. The name needs its full namespace,
        // because plain Initializer means the inner one here.
        if (auto* services = Corvane::Initializer::CloudServicesInitializer::Instance())
            services->WhenDependenciesResolved(
                [&reports, language] { reports.SetKey("systemLanguage", language); });
        LaterServices& later = LaterServices::Current();
        later.CrashLog = CrashReportHelper::Log;
        later.LogScreen = Metrics::Analytics::LogScreen;
        // Packs the four arguments into the event's five fields and leaves the fourth at its
        // default: ("a", "b", "c", true) becomes {"a", "b", "c", {}, true}.
        later.LogEvent = [](const std::string& category, const std::string& action,
                            const std::string& label, bool useScreen) {
            Metrics::Analytics::LogEvent({category, action, label, {}, useScreen});
        };
    }
};

/// The notification service knows no astronomy.
class NotificationSettingsInitializer : public Engine::Object {
    ENGINE_CLASS(NotificationSettingsInitializer)
public:
    // Only hands over the function; no date is converted here. It has to be in place before the
    // script first needs a conversion.
    NotificationSettingsInitializer() { NotificationScript::ConvertJDToUTC() = TimeUtils::JDToUTC; }
};

/// The notification service starts by itself.
class LocalNotificationsInitializer : public Engine::Object {
    // It does no work when created; the registration below lets a group list it all the same.
    ENGINE_CLASS(LocalNotificationsInitializer)
};

// These names contain Kelvara2, unlike the ones above, and a group has to spell them in full.
ENGINE_REGISTER(Corvane::Kelvara2::Initializer::StatesInitializer,
                "Corvane.Kelvara2.Initializer.StatesInitializer")
ENGINE_REGISTER(Corvane::Kelvara2::Initializer::AnalyticsInitializer,
                "Corvane.Kelvara2.Initializer.AnalyticsInitializer")
ENGINE_REGISTER(Corvane::Kelvara2::Initializer::NotificationSettingsInitializer,
                "Corvane.Kelvara2.Initializer.NotificationSettingsInitializer")
ENGINE_REGISTER(Corvane::Kelvara2::Initializer::LocalNotificationsInitializer,
                "Corvane.Kelvara2.Initializer.LocalNotificationsInitializer")

void StatesInitializer::Describe(Engine::ClassBuilder<StatesInitializer>&) {}
void AnalyticsInitializer::Describe(Engine::ClassBuilder<AnalyticsInitializer>&) {}
void NotificationSettingsInitializer::Describe(
    Engine::ClassBuilder<NotificationSettingsInitializer>&) {}
void LocalNotificationsInitializer::Describe(Engine::ClassBuilder<LocalNotificationsInitializer>&) {
}

}  // namespace Corvane::Kelvara2::Initializer
