/*
 * Gives a galaxy, cluster or nebula its sizes on the screen and in the scene, and its texts. The
 * pixel sizes build on MinPixelSize, which follows the screen's scale. Title and Comment are
 * looked up once and kept, and Search puts its list together from them and the tag.
 */
#include "sky/model/DeepSpaceObject.h"

#include <algorithm>
#include <cmath>

#include "engine/render/Texture2D.h"
#include "foundation/Utils.h"
#include "foundation/device/LaterServices.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/FormatUtils.h"
#include "sky/model/SearchIcon.h"

namespace Corvane::Sky {

float DeepSpaceObject::MinPixelSize() const {
    return 20 * Utils::PixelScale();
}

// The factor runs from 5 at magnitude 3 or brighter, through 3 at magnitude 7, down to 1.6 from
// 9.8 on. With a pixel scale of 1 that makes 100, 60 and 32 pixels.
float DeepSpaceObject::LeastShownPixelSize() const {
    // What shines less than magnitude 9.8 isn't made still fainter.
    return MinPixelSize() * (1 + 4 * std::clamp((11 - magnitude()) / 8, 0.15f, 1.f));
}

// `dimension` is the whole angle across, so half of it gives the radius at the distance where the
// object is drawn.
double DeepSpaceObject::RadiusInScene() const {
    return fakeDistance() * std::tan(dimension / 2 * MathLib::MathEx::Deg2Rad);
}

std::string DeepSpaceObject::Title() {
    if (!title_) {
        const std::string key = "name_" + tag();
        const std::string text = LaterServices::Current().Localize(key, "name");
        // Localize gives the key back when it has no text; the tag then serves as the title.
        title_ = text == key ? tag() : text;
    }
    return *title_;
}

std::optional<std::string> DeepSpaceObject::Comment() {
    if (!comment_)
        comment_ = LaterServices::Current().Localize("Mtype" + std::to_string(objectType), "name");
    return comment_;
}

std::vector<std::string> DeepSpaceObject::Search() {
    if (search_.empty()) {
        // Comment can be dereferenced here because it has filled comment_ with whatever Localize
        // returned.
        search_ = {Title(), *Comment(), tag()};
        for (const std::string catalogue : {"M", "NGC"}) {
            if (!tag().starts_with(catalogue))
                continue;
            // People type catalogue numbers in several ways: "M31" is also found as "31" and "M
            // 31", "NGC224" as "224" and "NGC 224".
            const std::string number = tag().substr(catalogue.size());
            search_.push_back(number);
            search_.push_back(catalogue + " " + number);
        }
    }
    return search_;
}

Engine::Ref<Engine::Texture2D> DeepSpaceObject::Icon() {
    return LoadSearchIcon(IconName());
}

std::vector<std::string> DeepSpaceObject::GetFactsIdentifiers() {
    return {tag(), "Mtype" + std::to_string(objectType)};
}

std::optional<std::string> DeepSpaceObject::GetValueForKey(const std::string& key, double JD,
                                                           SkyObject& sun, INavigator& navigator) {
    if (key == "CONSTELLATION")
        return ConstellationName();
    if (key == "DISTANCE_FROM_SUN")
        return FormatUtils::FormatDistancePC(distance());
    if (key == "DSO_TYPE")
        return Comment();
    return StaticObject::GetValueForKey(key, JD, sun, navigator);
}

}  // namespace Corvane::Sky
