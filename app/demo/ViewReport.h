#pragma once

#include <string>

#include "engine/core/Classes.h"
#include "engine/scene/Component.h"

namespace Corvane::Kelvara2 {

/// Tells scripts where the camera is, as fields that they can ask for, and logs the end of each
/// flight: "arrived: Earth base, 5.33". Distances are Earth radii, speeds days a second. When the
/// finest tiles of all that is in view have come, it logs "ground complete: Moon".
class ViewReport : public Engine::Component {
    ENGINE_CLASS(ViewReport)
public:
    void OnFrame() override;

private:
    std::string Selected() const;
    std::string Follows() const;
    /// From the selection outwards.
    std::string Stack() const;
    std::string Tracked() const;
    std::string Distance() const;
    std::string Flying() const;
    std::string MaxSpeed() const;
    /// Copies of the component have nothing to take over.
    void Ignore(std::string) {}

    void ReportGround();

    bool wasFlying_ = false;
    bool wasComplete_ = false;
};

}  // namespace Corvane::Kelvara2
