#include "app/screens/widgets/SlideView.h"

#include <algorithm>
#include <cmath>

#include "engine/runtime/Time.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "foundation/motion/Curve.h"
#include "foundation/numbers/MathEx.h"

namespace Corvane::Interface {

using Engine::Vector2;

ENGINE_REGISTER(SlideView, "Corvane.Interface.SlideView")

void SlideView::Describe(Engine::ClassBuilder<SlideView>& c) {
    c.Field("Dimension", &SlideView::Dimension).Field("clippingPanel", &SlideView::clippingPanel);
}

namespace {

constexpr float HalfSlideTime = 0.3f;  // Seconds
constexpr float EndResistance = 0.5f;  // Beyond the first and the last slide

}  // namespace

// --- Slides ---

void SlideView::SetCurrentSlide(int slide) {
    if (currentSlide_ == slide)
        return;
    currentSlide_ = targetSlide_ = slide;
    UpdateItem(slide);
    StopAnimation();
    if (OnSlideOpen)
        OnSlideOpen(slide);
}

void SlideView::Init() {
    currentSlide_ = 0;
    if (ItemCount() > 0)
        UpdateItem(0);
    if (OnSlideOpen)
        OnSlideOpen(0);
}

void SlideView::Clean() {
    if (item)
        Engine::Destroy(item->GetNode());
    item = nullptr;
}

float SlideView::ItemSize() const {
    return item ? Along(item->Size(true)) : 0;
}

// --- Fingers ---

void SlideView::OnMove(Vector2 /*pos*/, Vector2 deltaPos) {
    state_ = State::DRAG;
    Drag(Along(deltaPos) / PixelScale());
}

void SlideView::OnSlide(Vector2 /*pos*/, Vector2 deltaPos, float /*deltaTime*/) {
    if (Along(deltaPos) == 0)
        return;
    state_ = State::SWIPE;
    Drag(Along(deltaPos) / PixelScale());
}

void SlideView::Drag(float way) {
    StopAnimation();
    const bool beyondFirst = scrollPosition_ < 0 && currentSlide_ == 0;
    const bool beyondLast = scrollPosition_ > 0 && currentSlide_ == ItemCount() - 1;
    if (beyondFirst || beyondLast)
        way *= EndResistance;
    const float limit = ItemSize();
    scrollPosition_ = std::clamp(scrollPosition_ + (Dimension == 0 ? -way : way), -limit, limit);
    slideStartPosition_ = scrollPosition_;
}

void SlideView::OnEnd() {
    const float length = ItemSize();
    const float far = state_ == State::DRAG ? length * TurningDrag() : 0;
    const bool moved = state_ == State::DRAG || state_ == State::SWIPE;
    float end = 0;
    targetSlide_ = currentSlide_;
    if (moved && scrollPosition_ < -far && currentSlide_ > 0) {
        targetSlide_ = currentSlide_ - 1;
        end = -length;
    } else if (moved && scrollPosition_ > far && currentSlide_ < ItemCount() - 1) {
        targetSlide_ = currentSlide_ + 1;
        end = length;
    }
    state_ = State::SLIDE;
    slideAnimation_ = 0;
    slideStartPosition_ = scrollPosition_;
    distanceToSlide_ = end - scrollPosition_;
}

void SlideView::Push(int way) {
    SetCurrentSlide(targetSlide_);  // It may be on its way there.
    state_ = State::SWIPE;
    scrollPosition_ = float(way);
}

void SlideView::Turn(int way) {
    Push(way);
    OnEnd();
}

void SlideView::OnWheel(float notches) {
    if (const int turned = notches_.Take(notches))
        Turn(turned < 0 ? 1 : -1);
}

void SlideView::StopAnimation() {
    slideAnimation_ = HalfSlideTime;
    distanceToSlide_ = 0;
}

// --- Layout ---

void SlideView::OnLayout() {
    Control::OnLayout();
    MakeClippingPanel();
    if (state_ == State::SLIDE)
        Animate();
    if (!item && ItemCount() > 0)
        UpdateItem(0);
    if (item)
        PlaceItem();
}

void SlideView::MakeClippingPanel() {
    if (!clippingPanel) {
        clippingPanel = Engine::Node::Create("ClippingPanel", GetNode())->Add<ClippingPanel>();
        clippingPanel->Anchor = {anchor::BOTH_SIDE, anchor::BOTH_SIDE};
    }
    const int layer = Engine::Layers::Number(clippingPanel->layerName);
    if (layer >= 0 && GetNode()->Layer() != layer)
        GetNode()->SetLayer(layer);
}

void SlideView::Animate() {
    const float length = ItemSize();
    const float slides = length > 0 ? std::abs(distanceToSlide_ / length) : 0;
    const float step = slides > 0 ? Engine::Time::Delta() * 0.5f / slides : HalfSlideTime;
    MathLib::MathEx::go_to(slideAnimation_, HalfSlideTime, step);
    const float progress =
        MathLib::ProgressCurveValue(slideAnimation_ / HalfSlideTime, MathLib::Curve::NonLinear);
    scrollPosition_ = slideStartPosition_ + progress * distanceToSlide_;
    if (slideAnimation_ != HalfSlideTime)
        return;
    state_ = State::NORMAL;
    scrollPosition_ = distanceToSlide_ = 0;
    if (targetSlide_ == currentSlide_)
        return;
    currentSlide_ = targetSlide_;
    UpdateItem(currentSlide_);
    if (OnSlideOpen)
        OnSlideOpen(currentSlide_);
}

void SlideView::PlaceItem() {
    Engine::Node* node = item->GetNode();
    if (node->Parent() != GetNode())
        node->SetParent(GetNode(), false);
    Utils::SetLayerRecursively(node, GetNode()->Layer());
    node->SetActive(true);
    const float shift = WholePixel(-scrollPosition_);
    if (Dimension == 0) {
        item->BorderMin.x = shift;
        item->BorderMax.x = -shift;
    } else {
        item->BorderMax.y = shift;
        item->BorderMin.y = -shift;
    }
}

}  // namespace Corvane::Interface
