/*
 * Gives a constellation its framing, its fade and its texts. The size of the figure sets
 * targetFov, and ScaleBrightness measures the current view against that angle. Title feeds
 * Comment, and both feed Search, whose list is built once and then kept.
 */
#include "sky/model/Constellation.h"

#include <cmath>

#include "engine/render/Texture2D.h"
#include "foundation/device/LaterServices.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/InfoState.h"
#include "sky/model/SearchIcon.h"
#include "sky/model/SkyUtils.h"

namespace Corvane::Sky {

namespace MathEx = MathLib::MathEx;

MathLib::Vector3D Constellation::imageDirection() const {
    return SkyUtils::RaDecToWorld(imageRa, imageDec);
}

// The full angle that the figure's radius takes up at MagicDistance, widened by the screen gap.
// With scale 1 on a square screen the radius is 10 and the gap 1.5, so 2 · atan(15 / 40) gives
// about 41°.
double Constellation::targetFov() {
    return 2 * MathEx::Rad2Deg *
           std::atan2(RadiusInScene() * InfoState::InfoScreenGap(), MagicDistance);
}

// A linear ramp between a third and two thirds of targetFov. For a target of 42° it is 0 up to
// 14°, 0.5 at 21° and 1 from 28° on.
double Constellation::ScaleBrightness(double currentUniversalFov) {
    const double from = targetFov() / 3, to = targetFov() / 1.5;
    return MathEx::clamp01((currentUniversalFov - from) / (to - from));
}

std::optional<std::string> Constellation::Comment() {
    if (!comment_) {
        // The Latin name, which is also the title in some languages.
        const std::string key = "syn_" + tag();
        // A text equal to its key counts as missing. Then comment_ stays empty, and the next call
        // looks again.
        if (std::string text = LaterServices::Current().Localize(key, "name");
            text != key && text != Title())
            comment_ = std::move(text);
    }
    return comment_;
}

std::vector<std::string> Constellation::Search() {
    if (search_.empty()) {
        search_ = {Title()};
        if (const auto comment = Comment())
            search_.push_back(*comment);
    }
    return search_;
}

Engine::Ref<Engine::Texture2D> Constellation::Icon() {
    return LoadSearchIcon(IconName());
}

std::optional<std::string> Constellation::GetValueForKey(const std::string& key, double JD,
                                                         SkyObject& sun, INavigator& navigator) {
    if (key == "CONSTELLATION_LATIN_NAME")
        return LaterServices::Current().Localize(latinName, "");
    if (key == "CONSTELLATION_STAR_COUNT")
        return std::to_string(numberOfStars);
    return StaticObject::GetValueForKey(key, JD, sun, navigator);
}

}  // namespace Corvane::Sky
