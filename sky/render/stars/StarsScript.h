#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <vector>

#include "engine/math/Matrix4x4.h"
#include "engine/render/Mesh.h"
#include "engine/scene/Component.h"
#include "sky/render/stars/StarMesh.h"

namespace Corvane::Sky {

class Star;
class StarSelectedSceneObject;
class StarTrails;

/// All stars of the catalogue, in chunks of at most 16,384 whose meshes come ready made. Nothing is
/// done for a single star but when it is selected or picked. Radii are pixels.
class StarsScript : public Engine::Component {
    ENGINE_CLASS(StarsScript)
public:
    /// Where the stars of a mesh lie.
    struct BufferPlace {
        int buffer = 0;  // the chunk
        int index = 0;   // in it: owns the vertices 4 × index to 4 × index + 3
    };
    static constexpr int ChunkSize = 16384, MostStars = 9 * ChunkSize;
    static constexpr int BrightChunks = 2;  // whose stars have a size each

    std::vector<Engine::Ref<StarMesh>> stars;
    std::vector<Engine::Ref<Engine::Mesh>> starMeshes;
    std::vector<int> starCounts;
    Engine::Ref<StarTrails> trails;                           // may be missing
    Engine::Ref<StarSelectedSceneObject> starSelectedScript;  // may be missing

    // Of a chunk's radius
    float scaleFactor = 64;
    float minMagnitude = 0, maxMagnitude = 6;  // at the brightness parameters 0 and 1
    int layerFactor = 6;                       // less for each layer of faint stars

    /// From a direction to the screen.
    static Engine::Matrix4x4& mvp1();

    /// Of the smallest and largest stars that are drawn.
    static float MinRadius();
    static float MaxRadius();
    static float FirstShaderRadius(float radius);

    /// `magnitude` is a brightness parameter, not that of a star.
    float RadiusScale(int bufferIndex, float magnitude, float scale) const;
    virtual void SetStarParameters(float magnitude, float scale);

    /// None for a star that isn't drawn.
    std::optional<BufferPlace> PlaceOf(const Star& star) const;
    /// Null when there is none. It stays alive until the layer ends.
    Star* GetStar(int buffer, int offset) const;
    float StarVisualRadius(const Star& star) const;

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    /// Keeps the marker over the selected star.
    void BaseUpdate();
    virtual void SetAdditionalParams(StarMesh& who);

protected:
    /// Whether the stars' numbers are known: else none can be found.
    bool HasIndex() const { return !bufferMap.empty(); }

private:
    void LoadIndex();
    void LoadTextures();

    std::vector<int32_t> bufferMap;  // from a star's id to chunk × 16384 + place
    std::vector<int32_t> indexMap;   // and back
};

}  // namespace Corvane::Sky
