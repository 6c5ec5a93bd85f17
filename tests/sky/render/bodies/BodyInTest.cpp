/*
 * Builds a body with test layers whose templates lie in a temporary folder. Each template names
 * the class "Test.Layer", so the body gets LayerInTest objects, which a test steers through static
 * flags. With isSlow set, Show and Hide only note what was asked, and Finish carries out the
 * latest of them.
 */
#include "tests/sky/render/bodies/BodyInTest.h"

#include <fmt/format.h>

#include "sky/render/bodies/SurfaceActionQueue.h"

ENGINE_REGISTER(Corvane::Sky::LayerInTest, "Test.Layer")

namespace Corvane::Sky {

namespace {

// Doubled braces come out of fmt as single ones.
std::pair<std::string, std::string> LayerFile(const std::string& name) {
    return {fmt::format("resources/Templates/Solar/Surface/{}Surface.template.json", name),
            fmt::format(R"({{"name": "{}", "components": [{{"class": "Test.Layer"}}]}})", name)};
}

Engine::Options Quick() {
    Engine::Options options;
    options.frameTime = 0.1;
    return options;
}

}  // namespace

void LayerInTest::Describe(Engine::ClassBuilder<LayerInTest>&) {}

void LayerInTest::Show() {
    opening_ = true;
    if (!isSlow)
        BaseSurface::Show();
}

void LayerInTest::Hide() {
    opening_ = false;
    if (!isSlow)
        BaseSurface::Hide();
}

void LayerInTest::Finish() {
    opening_ ? BaseSurface::Show() : BaseSurface::Hide();
}

BodyInTest::BodyInTest(const std::vector<std::string>& mainSurfaces)
    : content{LayerFile("Earth"), LayerFile("EarthAtmosphere"), LayerFile("Aurora"),
              LayerFile("Ring"),  LayerFile("Atlas"),           LayerFile("Interior")},
      runtime(Quick()) {
    // The flags are static and outlive a test, so each new body resets them.
    LayerInTest::allReady = true;
    LayerInTest::isSlow = false;
    body = Engine::Node::Create("Body")->Add<BaseBody>();
    body->mainSurfaceNames = mainSurfaces;
    body->Init(nullptr, provider, nullptr);
}

std::string BodyInTest::Open() const {
    std::string names;
    for (const auto& [name, surface] : body->surfaces) {
        if (surface->GetNode()->ActiveSelf())
            names += (names.empty() ? "" : " ") + name;
    }
    return names;
}

LayerInTest& BodyInTest::Layer(const std::string& name) const {
    // at throws for an unknown name, and the cast for a surface of another class.
    return dynamic_cast<LayerInTest&>(*body->surfaces.at(name));
}

void BodyInTest::RunFrames(int count) {
    for (int i = 0; i < count; ++i)
        runtime.Step();
}

}  // namespace Corvane::Sky
