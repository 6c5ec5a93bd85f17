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
    scroll_ = std::clamp(scroll_, 0.0f, RowHeight * static_cast<float>(RowCount) - Size.y);

    for (size_t i = 0; i < rows_.size(); ++i) {
        const float middle = RowHeight * (static_cast<float>(i) + 0.5f) - scroll_;
        rows_[i]->SetPosition(DemoPage::PlaceOf(Share, Offset + Vector2{0, middle}));
        rows_[i]->Get<TextMesh>()->SetFontSize(static_cast<int>(FontSize * scale));
    }
    // The camera is a child, so it looks at the middle of the list.
    Window->SetPixelRect(Area());
    Window->SetOrthographicSize(Size.y * scale / 2);
}

}  // namespace Engine
