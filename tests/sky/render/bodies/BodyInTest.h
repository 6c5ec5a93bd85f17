#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "sky/render/bodies/BaseBody.h"
#include "sky/render/bodies/BaseSurface.h"
#include "tests/support/TemporaryContent.h"

namespace Corvane::Sky {

/// A layer that is ready when a test says so, and whose changes may end later.
class LayerInTest : public BaseSurface {
    ENGINE_CLASS(LayerInTest)
public:
    static inline bool allReady = true;
    static inline bool isSlow = false;  // `Finish` ends a change then

    void Show() override;
    void Hide() override;
    void Finish();
    bool IsReady() const override { return allReady; }

private:
    bool opening_ = false;
};

/// Stands still in the origin.
class ProviderInTest : public IBodyProvider {
public:
    double radius = 1;

    int LODNumber() override { return 0; }
    void CalculateMatrix(Engine::Matrix4x4&, Engine::Node&) override {}
    MathLib::Vector3D Position() override { return {}; }
    MathLib::QuaternionD Rotation() override { return {}; }
    MathLib::Vector3D LightPosition() override { return {0, 0, -100}; }
    MathLib::Vector3D LightDirection() override { return {0, 0, -1}; }
    float PixelSize() override { return 100; }
    double SurfaceRadius() override { return radius; }
    double Radius() override { return radius; }
    float CurrentRadiusScale() override { return 1; }
    bool UseFakeDistance() override { return false; }
};

/// A body whose layers have templates in a content folder of the test's own.
struct BodyInTest {
    explicit BodyInTest(const std::vector<std::string>& mainSurfaces);

    /// The open surfaces, in the order of their names: "Atlas Main".
    std::string Open() const;
    LayerInTest& Layer(const std::string& name) const;
    void RunFrames(int count = 1);

    TemporaryContent content;
    Engine::Runtime runtime;
    std::shared_ptr<ProviderInTest> provider = std::make_shared<ProviderInTest>();
    BaseBody* body;
};

}  // namespace Corvane::Sky
