#include "engine/demo/DemoWidget.h"

#include "engine/demo/DemoPage.h"
#include "engine/input/Input.h"
#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"

namespace Engine {

ENGINE_REGISTER(DemoWidget, "DemoWidget")

void DemoWidget::Describe(ClassBuilder<DemoWidget>& c) {
    c.Field("share", &DemoWidget::Share)
        .Field("offset", &DemoWidget::Offset)
        .Field("size", &DemoWidget::Size);
}

void DemoWidget::OnFrame() {
    if (Input::TouchCount() != 1)
        pressed_ = false;
    else if (Input::GetTouch(0).Phase == TouchPhase::Began)
        pressed_ = Area().Contains(Input::PointerPosition());
    Arrange();
}

void DemoWidget::Arrange() {
    GetNode()->SetLocalPosition(DemoPage::PlaceOf(Share, Offset + Size / 2));
}

Rect DemoWidget::Area() const {
    const Vector3 corner = DemoPage::PlaceOf(Share, Offset);
    const Vector2 size = Size * Screen::PixelsPerPoint();
    const Vector2 middle = DemoPage::Middle();
    return {corner.x + middle.x, corner.y + middle.y - size.y, size.x, size.y};
}

bool DemoWidget::IsTapped() const {
    return pressed_ && Input::GetTouch(0).Phase == TouchPhase::Ended &&
           Area().Contains(Input::PointerPosition());
}

}  // namespace Engine
