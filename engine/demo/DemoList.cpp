/*
 * Makes a column of text rows once, then in each Arrange scrolls them, places them and fits the
 * camera that shows them. Scroll and row positions are in points, the camera's rectangle in
 * pixels.
 */
#include "engine/demo/DemoList.h"

#include "engine/assets/Template.h"
#include "engine/demo/DemoPage.h"
#include "engine/input/Input.h"
#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"
#include "engine/text/TextMesh.h"

namespace Engine {

ENGINE_REGISTER(DemoList, "DemoList")

void DemoList::Describe(ClassBuilder<DemoList>& c) {
    c.Field("window", &DemoList::Window)
        .Field("row", &DemoList::Row)
        .Field("rowCount", &DemoList::RowCount);
}

namespace {

constexpr float RowHeight = 24;  // Points
constexpr float FontSize = 14;

}  // namespace

void DemoList::OnStart() {
    for (int i = 1; i <= RowCount; ++i) {
        // The copy gets its name and text before it is made active.
        Node* row = Instantiate(Row.Get(), GetNode());
        row->SetName(fmt::format("Row {}", i));
        row->Get<TextMesh>()->SetText(fmt::format("Row {} · 第{}行", i, i));
        row->SetActive(true);
        rows_.push_back(row);
    }
}

void DemoList::Arrange() {
    DemoWidget::Arrange();
    const float scale = Screen::PixelsPerPoint();
    if (IsPressed())
        scroll_ += Input::GetTouch(0).DeltaPosition.y / scale;
    // The end is reached when the last row touches the lower edge: 30 rows of 24 points in a list
    // 240 high scroll by at most 480.
    scroll_ = std::clamp(scroll_, 0.0f, RowHeight * static_cast<float>(RowCount) - Size.y);

    for (size_t i = 0; i < rows_.size(); ++i) {
        // Half a row is added to reach its centre, so unscrolled rows lie at 12, 36 and 60 points.
        const float middle = RowHeight * (static_cast<float>(i) + 0.5f) - scroll_;
        rows_[i]->SetPosition(DemoPage::PlaceOf(Share, Offset + Vector2{0, middle}));
        rows_[i]->Get<TextMesh>()->SetFontSize(static_cast<int>(FontSize * scale));
    }
    // Whole pixels on the screen stay whole pixels in the list, so its letters are sharp.
    Window->SetPixelRect(Area());
    const Rect shown = Window->PixelRect();
    // The orthographic size is half the visible height, so one world unit covers one pixel.
    Window->SetOrthographicSize(shown.height / 2);
    const Vector2 middle = shown.Center() - DemoPage::Middle();
    Window->GetNode()->SetPosition({middle.x, middle.y, 0});
}

}  // namespace Engine
