#pragma once

#include <cstdint>
#include <string>

#include "engine/math/Color.h"
#include "sky/model/StaticObject.h"

namespace Corvane::Sky {

class Star : public StaticObject {
public:
    float bv = 0;              // colour index B-V
    std::string spectralType;  // begins with O, B, A, F, G, K or M
    // Numbers in the Bright Star, Hipparcos and Henry Draper catalogues. 0: none; an HR above 9999
    // only makes the tag unique.
    int32_t HR = 0, HIP = 0, HD = 0;

    Engine::Color color() const;
    /// How large it is drawn, 2 to 32.
    float MagnitudeIndex() const;

    /// Below 0 when `a` comes first in lists: named stars, then those with a letter or number by
    /// constellation.
    static int Compare(Star& a, Star& b);
    /// Finds title and sort key. Other threads may only compare stars for which this is done.
    void UpdateDerivedFields();
    const std::string& PriorityString() const { return priorityString_; }
    /// For logs.
    std::string ToString() const;
    /// Such as "Sirius", beside letters and numbers.
    bool HasProperName();

    SkyObjectType type() const override { return SkyObjectType::Star; }
    double targetFov() override { return 4; }
    double fakeDistance() const override;
    std::string tag() override { return "hr" + std::to_string(HR); }
    std::string Title() override;
    std::optional<std::string> Comment() override;
    std::vector<std::string> Search() override;
    Engine::Ref<Engine::Texture2D> Icon() override;
    std::string IconName() override { return "Stars/Star_" + spectralType.substr(0, 1); }
    std::string DefaultIconName() override { return "Stars/Star"; }
    std::vector<std::string> GetFactsIdentifiers() override { return {"Star"}; }
    std::optional<std::string> GetFiguresKind() override { return "star"; }
    std::optional<std::string> GetValueForKey(const std::string& key, double JD, SkyObject& sun,
                                              INavigator& navigator) override;

private:
    std::string priorityString_;
    bool hasProperName_ = false;
};

}  // namespace Corvane::Sky
