/*
 * Turns a shower's stored day numbers, speed and rating into texts for captions, search and fact
 * tables. `Comment` and `Search` build their text on first use and return the kept one afterwards.
 * `GetValueForKey` answers the keys particular to showers and leaves the others to `StaticObject`.
 */
#include "sky/model/Meteor.h"

#include "engine/render/Texture2D.h"
#include "foundation/device/LaterServices.h"
#include "sky/model/FormatUtils.h"
#include "sky/model/SearchIcon.h"

namespace Corvane::Sky {

std::optional<std::string> Meteor::Comment() {
    if (!comment_)
        comment_ = FormatUtils::FormatDay(startDay) + " - " + FormatUtils::FormatDay(finishDay);
    return comment_;
}

std::vector<std::string> Meteor::Search() {
    // "η-Aquariids" is also looked for without its letter.
    if (search_.empty()) {
        const std::string title = Title();
        const size_t dash = title.find('-');
        size_t characters = 0;
        // Counts characters, not bytes: the continuation bytes of UTF-8 start with the bits 10 and
        // are skipped. "η" has two bytes but counts as 1, so "η-Aquariids" becomes "Aquariids".
        // Without a dash the count stays 0 and the full title is taken.
        for (size_t i = 0; i < dash && dash != std::string::npos; ++i)
            characters += (title[i] & 0xC0) != 0x80;
        search_ = {characters == 1 ? title.substr(dash + 1) : title};
    }
    return search_;
}

Engine::Ref<Engine::Texture2D> Meteor::Icon() {
    return LoadSearchIcon(IconName());
}

std::optional<std::string> Meteor::GetValueForKey(const std::string& key, double JD, SkyObject& sun,
                                                  INavigator& navigator) {
    if (key == "CONSTELLATION")
        return ConstellationName();
    if (key == "METEOR_BEGIN")
        return FormatUtils::FormatDay(startDay);
    if (key == "METEOR_END")
        return FormatUtils::FormatDay(finishDay);
    if (key == "METEOR_PEAK")
        return FormatUtils::FormatDay(peakDay);
    if (key == "METEOR_SPEED")
        return FormatUtils::FormatSpeed(speed);
    if (key == "METEOR_RATING")
        return LaterServices::Current().Localize("MeteorRating" + std::to_string(rating), "");
    return StaticObject::GetValueForKey(key, JD, sun, navigator);
}

}  // namespace Corvane::Sky
