/*
 * Plays or silences the sound of one body and places it in the scene. In each frame OnFrame sets
 * the range, lets PlayOrStop match the source to IsPlaying, and moves a sound that isn't centred.
 */
#include "app/core/sound/SpaceSound.h"

#include "app/core/selection/SelectionScript.h"
#include "app/core/state/States.h"
#include "engine/scene/Node.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/SolarObject.h"

ENGINE_REGISTER(Corvane::Kelvara2::SpaceSound, "Corvane.Kelvara2.SpaceSound")

namespace Corvane::Kelvara2 {

void SpaceSound::Describe(Engine::ClassBuilder<SpaceSound>& c) {
    c.Field("_audioSource", &SpaceSound::_audioSource)
        .Field("_distanceRatio", &SpaceSound::_distanceRatio)
        .Field("_isCentered", &SpaceSound::_isCentered);
}

bool SpaceSound::IsPlaying() const {
    if (!States::isPlanetSounds)
        return false;
    return !States::isOrreryMode ||
           SelectionScript->SelectedObject() == SkySceneObject->SkyObject();
}

float SpaceSound::CameraDistance() const {
    return Engine::Vector3::Distance(GetNode()->Parent()->Position(),
                                     MainCamera->GetNode()->Position());
}

float SpaceSound::AudibleRange() const {
    const auto* body = dynamic_cast<Sky::SolarObject*>(SkySceneObject->SkyObject());
    // A radius of 3 becomes 30 while the body is drawn 10 times too large.
    return _radiusScale * (body ? body->currentRadiusScale : 1);
}

void SpaceSound::OnFrame() {
    _audioSource->SetMaxDistance(AudibleRange());
    PlayOrStop();
    if (_isCentered)
        return;
    // With a ratio of 0.5, a camera 10 away and a parent scale of 2 this is 2.5, which the scale
    // turns into 5. The camera is then 5 from the sound above the place, but 15 on the far side.
    const float distance = _distanceRatio * CameraDistance() / GetNode()->Parent()->LocalScale().x;
    const Engine::Vector3 up(MathLib::MathEx::LonLatDegToDecart(Lon, Lat));
    GetNode()->SetLocalPosition(up * distance);
}

void SpaceSound::PlayOrStop() {
    const bool should = IsPlaying();
    if (should == _audioSource->IsPlaying())
        return;
    if (should)
        _audioSource->Play();  // Without effect until its clip is there
    else
        _audioSource->Stop();
}

}  // namespace Corvane::Kelvara2
