/*
 * Works out what lists, search and the information view tell about a star, and how large and how
 * far away it is drawn. `UpdateDerivedFields` sets title, sort key and the proper-name flag
 * together; `Title`, `HasProperName` and `Compare` call it when their field is still missing.
 * `Comment` and `Search` build their texts from the catalogue numbers and keep them for later
 * calls.
 */
#include "sky/model/Star.h"

#include <fmt/format.h>

#include <cmath>

#include "engine/culture/Culture.h"
#include "engine/render/Texture2D.h"
#include "foundation/Utils.h"
#include "foundation/device/LaterServices.h"
#include "sky/model/FormatUtils.h"
#include "sky/model/SearchIcon.h"
#include "sky/model/SkyUtils.h"

namespace Corvane::Sky {

namespace {

constexpr int LastBrightStar = 9999;

}  // namespace

Engine::Color Star::color() const {
    return SkyUtils::ColorFromBV(bv);
}

float Star::MagnitudeIndex() const {
    // Five magnitudes change the size by a factor of 10 until a limit is met: magnitude 5 gives 5,
    // while 0 would give 50 and is held at 32, and 10 would give 0.5 and is raised to 2.
    return std::clamp(std::pow(10.f, magnitude() / -5) * 50, 2.f, 32.f);
}

double Star::fakeDistance() const {
    return std::min(distance() * SkyUtils::StarDistanceCoef, SkyUtils::StarMaxDistance);
}

void Star::UpdateDerivedFields() {
    const auto& localize = LaterServices::Current().Localize;
    // A result equal to the key counts as having no proper name.
    const std::string key = "name_" + tag();
    // Blanks in front bring named stars to the head of the list, then those with a letter or
    // number.
    if (const std::string text = localize(key, "name"); text != key) {
        priorityString_ = "  " + text;
        title_ = text;
        hasProperName_ = true;
    } else if (!name.empty()) {
        const std::string home = localize("name_" + constellation, "name");
        // The cast matters for names in UTF-8: a Greek letter starts with a byte above 127, which
        // a signed char would make negative and so pass for a number.
        const bool isNumber = static_cast<unsigned char>(name[0]) <= '9';
        // With the home "Cygnus", "α" becomes " Cygnus α" and "61" becomes " Cygnus61", so the
        // blank sets letters apart from numbers.
        priorityString_ = " " + home + (isNumber ? "" : " ") + name;
        title_ = name + " " + home;
    } else {
        // An HR of 10001 doesn't count as a catalogue number, so such a star is called by its HIP.
        name = HR > 0 && HR <= LastBrightStar ? "HR " + std::to_string(HR)
                                              : "HIP " + std::to_string(HIP);
        priorityString_ = name;
        title_ = name;
    }
}

// May write to both stars, since a missing sort key is filled in first.
int Star::Compare(Star& a, Star& b) {
    for (Star* star : {&a, &b})
        if (star->priorityString_.empty())
            star->UpdateDerivedFields();
    return Engine::Culture::Current().Compare(a.priorityString_, b.priorityString_);
}

std::string Star::ToString() const {
    return fmt::format("[Star: id={}, constellation={}, HR={}, HIP={}]", id, constellation, HR,
                       HIP);
}

std::string Star::Title() {
    if (!title_)
        UpdateDerivedFields();
    return *title_;
}

bool Star::HasProperName() {
    if (!title_)
        UpdateDerivedFields();
    return hasProperName_;
}

std::optional<std::string> Star::Comment() {
    // Only a text that was found is kept; a star without numbers goes through the steps below each
    // time and answers with nothing.
    if (comment_)
        return comment_;
    std::string names;
    const auto add = [&](const char* catalogue, int number, bool isThere) {
        if (isThere)
            names += (names.empty() ? "" : ", ") + (catalogue + std::to_string(number));
    };
    add("HIP ", HIP, HIP > 0);
    add("HR ", HR, HR > 0 && HR <= LastBrightStar);
    add("HD ", HD, HD > 0);
    if (!names.empty())
        comment_ = names;
    return comment_;
}

std::vector<std::string> Star::Search() {
    // The list holds at least the title once built, so empty means not built yet.
    if (!search_.empty())
        return search_;
    search_ = {Title()};
    if (const std::string spelled = Utils::LocalizeGreekAndSuperscore(Title());
        spelled != search_[0])
        search_.push_back(spelled);
    const auto add = [&](const char* catalogue, int number, bool isThere) {
        if (!isThere)
            return;
        // Each number goes in twice, so that both "7001" and "HR 7001" can match.
        search_.push_back(std::to_string(number));
        search_.push_back(catalogue + std::to_string(number));
    };
    add("HIP ", HIP, HIP > 0);
    add("HR ", HR, HR > 0 && HR <= LastBrightStar);
    add("HD ", HD, HD > 0);
    return search_;
}

Engine::Ref<Engine::Texture2D> Star::Icon() {
    return LoadSearchIcon(DefaultIconName());
}

std::optional<std::string> Star::GetValueForKey(const std::string& key, double JD, SkyObject& sun,
                                                INavigator& navigator) {
    if (key == "CONSTELLATION")
        return ConstellationName();
    if (key == "DISTANCE_FROM_SUN")
        return FormatUtils::FormatDistanceLY(FormatUtils::PC2LY * distance());
    if (key == "OTHER_CATALOG")
        return Comment();
    if (key == "SPECTRAL_CLASS")
        return spectralType;
    // Keys that aren't special to stars, such as RA or ALT, are left to the base class.
    return StaticObject::GetValueForKey(key, JD, sun, navigator);
}

}  // namespace Corvane::Sky
