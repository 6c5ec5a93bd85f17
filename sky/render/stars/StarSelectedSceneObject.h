#pragma once

#include "engine/math/Vector3.h"
#include "engine/render/MeshFilter.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Texture2D.h"

namespace Corvane::Sky {

class Star;

/// One star's picture on a square of its own. Its clock starts anew with each other star.
class StarSelectedSceneObject : public Engine::Component {
    ENGINE_CLASS(StarSelectedSceneObject)
public:
    Engine::Ref<Engine::Material> material;
    Engine::Ref<Engine::MeshRenderer> meshRenderer;
    Engine::Ref<Engine::MeshFilter> meshFilter;
    float scale = 1;  // that of the star's chunk

    Star* CurrentStar() const { return currentStar; }
    /// Null hides the picture.
    void SetCurrentStar(Star* star);
    virtual Engine::Vector3 GetStarPositionForMesh(const Star& star) const;
    void UpdateMesh();

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

protected:
    double selectionTime = 0;  // in seconds since the program's start

private:
    void ShowFaint();
    void ShowBright(float size);

    Star* currentStar = nullptr;
    Engine::Ref<Engine::Texture2D> firstStarTexture, secondStarTexture;
};

}  // namespace Corvane::Sky
