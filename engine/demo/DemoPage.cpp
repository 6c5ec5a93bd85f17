#include "engine/demo/DemoPage.h"

#include "engine/render/Camera.h"
#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"

namespace Engine {

ENGINE_REGISTER(DemoPage, "DemoPage")

void DemoPage::Describe(ClassBuilder<DemoPage>&) {}

namespace {

constexpr Vector2 SmallestPage = {420, 700};  // Points

}  // namespace

void DemoPage::OnCreate() {
    Screen::SetPixelsPerPoint([] {
        return std::min(static_cast<float>(Screen::Width()) / SmallestPage.x,
                        static_cast<float>(Screen::Height()) / SmallestPage.y);
    });
}

void DemoPage::OnPreCull(Camera& camera) {
    camera.SetOrthographicSize(static_cast<float>(Screen::Height()) / 2);
    const Vector2 middle = camera.PixelRect().Center() - Middle();
    camera.GetNode()->SetPosition({middle.x, middle.y, 0});
}

Vector2 DemoPage::Middle() {
    return {static_cast<float>(Screen::Width() / 2), static_cast<float>(Screen::Height() / 2)};
}

Vector3 DemoPage::PlaceOf(Vector2 share, Vector2 points) {
    const float scale = Screen::PixelsPerPoint();
    return {std::round((share.x - 0.5f) * static_cast<float>(Screen::Width()) + points.x * scale),
            std::round((0.5f - share.y) * static_cast<float>(Screen::Height()) - points.y * scale),
            0};
}

}  // namespace Engine
