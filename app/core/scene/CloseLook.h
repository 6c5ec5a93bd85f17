#pragma once

#include <string>

#include "engine/core/Classes.h"
#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "engine/scene/Component.h"

namespace Corvane::Sky {
class BaseBody;
class SolarObject;
}  // namespace Corvane::Sky

namespace Corvane::Kelvara2 {

/// Whoever comes close to a world sees more of it: its ground in fine tiles, and the names of what
/// lies there. It gives the followed body the mode "AtlasMode" and takes it back. While the
/// information panel opens the body or lists its spacecraft, it waits.
class CloseLook : public Engine::Component {
    ENGINE_CLASS(CloseLook)
public:
    void OnStart() override;
    void OnFrame() override;

private:
    Sky::SolarObject* Followed() const;
    void TurnTo(Sky::SolarObject* world);
    /// A world's tiles have come or gone. It is shown with what there is now.
    void ContentChanged(const std::string& world);
    bool WantsDetail() const;
    void SetDetail(bool on);
    void OpenDetail();
    bool WantsNames() const;
    void UpdateNames();

    Sky::SolarObject* world_ = nullptr;  // the one that was followed in the last frame
    Engine::Ref<Sky::BaseBody> body_;
    bool hasDetail_ = false;   // tiles or names exist for it
    bool showsNames_ = false;  // while the detail is open
    Engine::Subscription contentChanged_;
};

}  // namespace Corvane::Kelvara2
