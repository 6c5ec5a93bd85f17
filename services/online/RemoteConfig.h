#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "engine/core/Event.h"
#include "engine/core/JsonForward.h"
#include "foundation/threads/Singleton.h"

namespace Corvane::Service {

class IConfigDataProvider;

/// Values that a server can change without a new version of the program. An option may have several
/// variants: which one an installation gets is drawn once for each version of the option. The last
/// configuration is kept, and one comes with the program. Main thread.
class RemoteConfig : public Singleton<RemoteConfig> {
    ENGINE_CLASS(RemoteConfig)
public:
    void Init(std::shared_ptr<IConfigDataProvider> provider);

    /// For int, std::string and Json (lists and objects). 0, empty or null when there is none, or
    /// none of this kind.
    template <class T>
    T GetValue(const std::string& key);

    /// The values may have changed.
    Engine::Event<> OnFetchComplete;

    /// Links such as "…abtest/KEY=1" and "…config/KEY=VALUE" choose a variant or set a value for
    /// this run. False when the link is another one.
    bool OpenURLManagerOpenedByURL(const std::string& path);

    void OnCreate() override;
    void OnDestroy() override;

private:
    void ParseConfig();
    void LoadConfig();

    /// Null when there is none.
    Json ValueOf(const std::string& key);
    Json GetOptionForUrl(const std::string& key) const;
    Json GetOption(const std::string& key) const;

    std::shared_ptr<IConfigDataProvider> provider_;
    std::shared_ptr<const Json> document_;
    std::map<std::string, std::string> abTestUrlParams_;
    std::map<std::string, std::string> valueUrlsParams_;
    Engine::Subscription fetched_, opened_;
};

}  // namespace Corvane::Service
