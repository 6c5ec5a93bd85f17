#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/render/Camera.h"
#include "sky/render/bodies/SkySceneObject.h"

namespace Corvane::Kelvara2 {

class SelectionScript;
class SkyViewerScript;

/// The sound of a body, at its centre or at a point of its surface. Its node hangs below that of
/// the body's surface.
class SpaceSound : public Engine::Component {
    ENGINE_CLASS(SpaceSound)
public:
    Engine::Ref<Sky::SkySceneObject> SkySceneObject;
    Engine::Ref<Kelvara2::SelectionScript> SelectionScript;
    Engine::Ref<Kelvara2::SkyViewerScript> SkyViewerScript;
    Engine::Ref<Engine::Camera> MainCamera;
    float Lat = 0, Lon = 0;  // degrees

    /// How far away it is heard, in Earth radii, while the body has its true size.
    void SetRadiusScale(float scale) { _radiusScale = scale; }
    const Engine::Ref<Engine::AudioSource>& Source() const { return _audioSource; }

    /// Whether it should be heard: in the orrery only the selected body's is.
    bool IsPlaying() const;
    /// From the body's centre.
    float CameraDistance() const;

    void OnFrame() override;

private:
    float AudibleRange() const;
    void PlayOrStop();

    float _radiusScale = 1;
    Engine::Ref<Engine::AudioSource> _audioSource;
    float _distanceRatio = 0.5f;  // share of the way to the camera at which a surface sound stands
    bool _isCentered = false;
};

}  // namespace Corvane::Kelvara2
