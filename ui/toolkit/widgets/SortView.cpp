#include "ui/toolkit/widgets/SortView.h"

#include <fmt/format.h>

#include "engine/core/Log.h"
#include "engine/scene/Node.h"
#include "foundation/device/LaterServices.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Interface {

using Engine::Ref;

ENGINE_REGISTER(SortView, "Corvane.Interface.SortView")

void SortView::Describe(Engine::ClassBuilder<SortView>& c) {
    c.Field("sortButtonLeftTemplate", &SortView::sortButtonLeftTemplate)
        .Field("sortButtonCenterTemplate", &SortView::sortButtonCenterTemplate)
        .Field("sortButtonRightTemplate", &SortView::sortButtonRightTemplate)
        .Field("safeZone", &SortView::safeZone);
}

namespace {

constexpr float LargestCaption = 100;  // Points

}  // namespace

void SortView::OnCreate() {
    Control::OnCreate();
    ForceInit();
}

void SortView::OnDestroy() {
    buttons_.clear();
}

void SortView::ForceInit() {
    if (std::exchange(initDone_, true))
        return;
    buttonHolder_ = safeZone ? safeZone : Ref<Control>(this);
}

void SortView::Apply(const std::vector<std::string>& items, int activeItem) {
    ForceInit();
    for (const Segment& segment : buttons_)
        segment.button->SetActive(false);
    shown_ = 0;
    if (!sortButtonLeftTemplate || !sortButtonCenterTemplate || !sortButtonRightTemplate)
        return;

    const Engine::Vector2 room = buttonHolder_->DesignSize;
    const float width = room.x / static_cast<float>(items.size());
    for (size_t i = 0; i < items.size(); ++i) {
        if (i == buttons_.size() &&
            !MakeSegment(i == 0                  ? sortButtonLeftTemplate
                         : i + 1 == items.size() ? sortButtonRightTemplate
                                                 : sortButtonCenterTemplate))
            return;
        Segment& segment = buttons_[i];
        segment.button->BorderMin.x = width * static_cast<float>(i);
        segment.button->DesignSize = {width, room.y};
        segment.button->SetActive(true);
        segment.button->SetOn(static_cast<int>(i) == activeItem);
        const std::string words = LaterServices::Current().Localize(items[i], "main");
        for (const Caption& caption : segment.captions) {
            caption.text->SetBaseCharacterSize(caption.size);
            caption.text->SetText(words);
            caption.text->LayoutText();
        }
        ++shown_;
    }
    ShareSmallestSize();
    if (activeItem >= 0 && activeItem < static_cast<int>(shown_))
        selected_ = buttons_[activeItem].button;
}

bool SortView::MakeSegment(const Ref<Engine::Template>& original) {
    Engine::Node* node = Instantiate(original, buttonHolder_->GetNode());
    auto* button = node->Get<CheckBox>();
    if (!button) {
        Engine::Log::Error(
            fmt::format("SortView: the template {} has no CheckBox", original->Name()));
        Destroy(node);
        return false;
    }
    UIUtils::ApplyStyles(node);
    Segment segment;
    segment.button = button;
    for (SpriteText* text : node->GetAllInChildren<SpriteText>(true))
        segment.captions.push_back({text, text->BaseCharacterSize()});
    segment.click = button->OnButtonClick.Add([this](Button& who) { ButtonClick(who); });
    buttons_.push_back(std::move(segment));
    return true;
}

// Captions know how small they must be once they have their places.
void SortView::OnLayout() {
    ShareSmallestSize();
}

void SortView::ShareSmallestSize() {
    float smallest = LargestCaption;
    for (size_t i = 0; i < shown_; ++i) {
        for (const Caption& caption : buttons_[i].captions)
            smallest = std::min(smallest, caption.text->RealCharacterSize());
    }
    for (size_t i = 0; i < shown_; ++i) {
        for (const Caption& caption : buttons_[i].captions) {
            if (caption.text->BaseCharacterSize() != smallest)
                caption.text->SetBaseCharacterSize(smallest);
        }
    }
}

void SortView::ButtonClick(Button& who) {
    const auto clicked =
        std::find_if(buttons_.begin(), buttons_.end(),
                     [&](const Segment& segment) { return segment.button.Get() == &who; });
    if (clicked == buttons_.end())
        return;
    if (selected_ && selected_ != clicked->button)
        selected_->SetOn(false);
    selected_ = clicked->button;
    selected_->SetOn(true);
    OnItemSelected.Raise(static_cast<int>(clicked - buttons_.begin()));
}

void SortView::Switch(Button& button) {
    const Ref<Engine::Node> normal = button.normal;
    button.SetButtonStates(button.pressed.Get(), normal.Get());
}

}  // namespace Corvane::Interface
