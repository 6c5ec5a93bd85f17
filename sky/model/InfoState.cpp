/*
 * Tells how strongly objects show while the information view flies from one to the next.
 * CommonAnimationAlpha holds the rule for a single object. AnimationAlpha picks the fade for the
 * object's kind, stores it in infoFade, and lets spacecraft follow their parent body.
 */
#include "sky/model/InfoState.h"

#include "engine/runtime/Application.h"
#include "engine/runtime/Screen.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/TimeManager.h"
#include "sky/model/missions/MissionSolarObject.h"

namespace Corvane::Sky {

InfoState& InfoState::Current() {
    static auto& state = Engine::Application::PerRun<InfoState>();
    return state;
}

double InfoState::InfoScreenGap() {
    const double width = Engine::Screen::Width(), height = Engine::Screen::Height();
    // Longer side over shorter, so turning the screen changes nothing: 1920 × 1080 gives about
    // 2.67, a square 1.5.
    return std::max(width, height) * 1.5 / std::min(width, height);
}

float InfoState::CommonAnimationAlpha(const SkyObject* object, float objInfoFade) const {
    // Tested first, so an object that is both current and previous counts as current.
    if (object == skyObject)
        return isInfoMode ? FlyProgress : 1;
    if (object == prevSkyObject && isInfoMode)
        return 1 - FlyProgress;
    return objInfoFade;
}

float InfoState::AnimationAlpha(SkyObject& object) {
    const float fade = infoFade;
    if (dynamic_cast<SolarObject*>(&object))
        infoFade = SkyCoreBase::Instance().surfaceInfoFade;
    else if (object.type() == SkyObjectType::Star)
        infoFade = SkyCoreBase::Instance().starInfoFade;

    auto* mission = dynamic_cast<MissionSolarObject*>(&object);
    if (!mission)
        return CommonAnimationAlpha(&object, fade);
    // A spacecraft fades with the body that it belongs to.
    const BaseSolarObject* parent = mission->baseObject->Parent(ShownJD());
    // Null and objects outside the solar system give false, so the calls below get a real object.
    const auto isParent = [&](SkyObject* shown) {
        auto* body = dynamic_cast<SolarObject*>(shown);
        return body && body->baseObject.get() == parent;
    };
    float alpha = CommonAnimationAlpha(&object, fade);
    if (isParent(skyObject))
        alpha = std::max(alpha, CommonAnimationAlpha(skyObject, infoFade));
    // The larger value wins: with FlyProgress at 0.3, a craft whose parent is being left shows at
    // 0.7 or more.
    if (isParent(prevSkyObject))
        alpha = std::max(alpha, CommonAnimationAlpha(prevSkyObject, fade));
    return alpha;
}

}  // namespace Corvane::Sky
