#include "services/engagement/ExternalActivity.h"

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "foundation/texts/JsonMembers.h"

ENGINE_REGISTER(Corvane::ExternalActivity, "Corvane.ExternalActivity")

namespace Corvane {

void ExternalActivity::Describe(Engine::ClassBuilder<ExternalActivity>&) {}

Engine::Subscription ExternalActivity::Subscribe(Type type,
                                                 std::function<void(std::string)> action) {
    auto& event = type == Type::Shortcut    ? onShortcut_
                  : type == Type::Spotlight ? onSpotlight_
                                            : onUserActivity_;
    return event.Add(std::move(action));
}

void ExternalActivity::OnShortcutHandler(const std::string& userInfo) {
    if (HasInstance())
        Instance()->ShortcutCallAccepted(userInfo);
}

void ExternalActivity::OnSpotlightHandler(const std::string& userInfo) {
    if (HasInstance())
        Instance()->onSpotlight_.Raise(userInfo);
}

void ExternalActivity::OnUserActivityHandler(const std::string& userInfo) {
    if (HasInstance())
        Instance()->onUserActivity_.Raise(userInfo);
}

void ExternalActivity::ShortcutCallAccepted(const std::string& userInfo) {
    Engine::Log::Info("ExternalActivity.ShortcutCallAccepted: " + userInfo);
    const Json values = Json::parse(userInfo, nullptr, false);
    if (!values.is_object())
        return Engine::Log::Error("ExternalActivity.ShortcutCallAccepted: can't parse userInfo");
    const std::string type = TextOrEmpty(values, "type");
    if (type.empty())
        return Engine::Log::Error("ExternalActivity.ShortcutCallAccepted: can't parse type");
    onShortcut_.Raise(type);
}

}  // namespace Corvane
