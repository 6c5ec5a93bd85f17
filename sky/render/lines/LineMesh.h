#pragma once

#include "engine/render/MeshFilter.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Component.h"
#include "foundation/numbers/IndexedDeque.h"
#include "foundation/numbers/Vector3D.h"
#include "sky/render/lines/LineStrip.h"

namespace Corvane::Sky {

class ITrajectoryObject;
class IViewer;

/// Draws a line through points of the scene, with the same width at any distance. Points keep their
/// numbers while others come and go; a part of them is shown. Behind the moving object the line is
/// solid, ahead of it there are dots, see the shader "Sky/Line".
///
/// The vertices lie around the object's place at the time of the build, so they are exact there,
/// however far from the scene's origin that is. The second texture coordinates tell the way along
/// the line from there to the point before and to the point itself: dots stand on it like marks on
/// a ruler that the object takes along.
class LineMesh : public Engine::Component {
    ENGINE_CLASS(LineMesh)
public:
    using Points = MathLib::IndexedDeque<MathLib::Vector3D>;

    ITrajectoryObject* trajectoryObject = nullptr;
    IViewer* viewer = nullptr;
    Engine::Ref<Engine::Material> material;
    float lineWidth = 10;  // points, like the next
    float dotWidth = 10;
    Engine::Color lineColor = Engine::Color::White;
    Engine::Color dotColor = Engine::Color::White;
    float alpha = 1;
    Engine::Ref<Engine::MeshFilter> meshFilter;
    Engine::Ref<Engine::MeshRenderer> meshRenderer;

    /// Builds the mesh anew. `from` is the number of the point before the object, `current` the
    /// object's own place, `trajectoryShift` where the points' origin lies in the scene. Less than
    /// two points leave an empty mesh.
    virtual void GenerateMesh(const Points& points, int from, int firstVisible, int lastVisible,
                              const MathLib::Vector3D& current,
                              const MathLib::Vector3D& trajectoryShift);
    /// Moves the line and shows another part of it; the mesh stays.
    virtual void RefreshParameters(int from, int firstVisible, int lastVisible,
                                   const MathLib::Vector3D& current,
                                   const MathLib::Vector3D& shift);
    /// Whether the shown part goes once round, so that its ends may be joined.
    virtual void AllowToBeCycled(bool /*value*/) {}

    const LineStrip& Strip() const { return strip_; }
    const MathLib::Vector3D& BasePos() const { return basePos_; }
    int FirstVertexIndex() const { return firstVertexIndex_; }

    void OnCreate() override;
    void OnFrame() override;

protected:
    void GenerateBaseMesh(const Points& points, int from, int firstVisible, int lastVisible,
                          const MathLib::Vector3D& current,
                          const MathLib::Vector3D& trajectoryShift);
    /// Finds or adds what draws the line.
    void MakeParts();
    static Engine::Color ApplyAlpha(const Engine::Color& color, float coef) {
        return {color.r, color.g, color.b, color.a * coef};
    }

    LineStrip strip_;
    MathLib::Vector3D basePos_;
    int firstVertexIndex_ = 0;

private:
    void MeasureWay(int points, int from);
    /// Of the object now, between two points.
    float WayTo(const Engine::Vector3& place, int from) const;

    std::vector<Engine::Vector2> way_;  // four entries a point
};

}  // namespace Corvane::Sky
