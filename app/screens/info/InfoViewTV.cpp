/*
 * Opens a list of facts beside the object and shares the remote's gestures between that list and
 * the camera. A gesture runs from `OnBegin` to `OnEnd`; in between, moves and slides pass through
 * `TakerOf`, which straightens them and names the receiver. On opening, the provider's data is
 * refreshed first and then fills the list. Closing takes the object and the rows away again.
 */
#include "app/screens/info/InfoViewTV.h"

#include <fmt/format.h>

#include <cmath>

#include "engine/core/Log.h"
#include "engine/scene/Node.h"

namespace Corvane::Kelvara2 {

using Engine::Vector2;
using Interface::Control;
using Interface::DPad;

ENGINE_REGISTER(Corvane::Kelvara2::InfoViewTV, "Corvane.Kelvara2.InfoViewTV")
void InfoViewTV::Describe(Engine::ClassBuilder<InfoViewTV>& c) {
    c.Field("infographicsList", &InfoViewTV::infographicsList)
        .Field("interiorView", &InfoViewTV::interiorView)
        .Field("content", &InfoViewTV::content);
}

namespace {

/// Only its direction across or along is left; nothing of one in between.
Vector2 Straight(Vector2 way) {
    constexpr float MostAcross = 0.5f, LeastAlong = 1;
    if (way.x == 0)
        return way;
    // The movement (10, 4) has a slope of 0.4 and becomes (10, 0); (10, 20) has 2 and becomes (0,
    // 20); (10, 7) lies between and becomes zero. An x of 0 has returned above, as it cannot be
    // divided by.
    const float slope = std::abs(way.y) / std::abs(way.x);
    if (slope < MostAcross)
        return {way.x, 0};
    return slope > LeastAlong ? Vector2{0, way.y} : Vector2{};
}

std::string Text(Vector2 v) {
    return fmt::format("({:.1f}, {:.1f})", v.x, v.y);
}

}  // namespace

void InfoViewTV::OnCreate() {
    Panel::OnCreate();
    infoProvider_.Init(onInfoItemOpen_);
    if (interiorView) {
        interiorView->SetProvider(infoProvider_);
        // The interior view announces when its interface is there, and the list loads its images
        // then.
        interfaceCreated_ =
            interiorView->InterfaceCreated.Add([this] { infographicsList->LoadImages(); });
    }
    cameraControl_ = Engine::Node::FindFirst<CameraControl>();
}

// --- Gestures ---

void InfoViewTV::OnBegin(Vector2 pos) {
    move2List_.reset();
    if (cameraControl_)
        cameraControl_->OnBegin(pos);
    infographicsList->OnBegin(pos);
}

void InfoViewTV::OnEnd() {
    if (cameraControl_)
        cameraControl_->OnEnd();
    infographicsList->OnSlide({}, {}, 0);  // it glides no further
    infographicsList->OnEnd();
    move2List_.reset();
}

// Changes the caller's movement as well: what is passed on afterwards is the straightened one.
Control* InfoViewTV::TakerOf(Vector2& deltaPos) {
    deltaPos = Straight(deltaPos);
    // An unclear movement returns before anything is decided, so a diagonal start leaves the
    // choice open for the next one.
    if (deltaPos.x == 0 && deltaPos.y == 0)
        return nullptr;
    const bool toList = deltaPos.x == 0;
    if (!move2List_)
        move2List_ = toList;
    // Once decided, movement in the other direction is dropped, not handed to the other receiver,
    // until the gesture ends.
    if (*move2List_ != toList)
        return nullptr;
    return toList ? static_cast<Control*>(infographicsList.Get()) : cameraControl_.Get();
}

void InfoViewTV::OnMove(Vector2 pos, Vector2 deltaPos) {
    if (Control* taker = TakerOf(deltaPos))
        taker->OnMove(pos, deltaPos);
}

void InfoViewTV::OnMoveRight(Vector2 pos, Vector2 deltaPos) {
    if (cameraControl_)
        cameraControl_->OnMoveRight(pos, deltaPos);
}

void InfoViewTV::OnSlide(Vector2 pos, Vector2 deltaPos, float deltaTime) {
    Control* taker = TakerOf(deltaPos);
    if (!taker)
        return;
    // The decision can be read without a test, since a receiver is returned only after it has been
    // made.
    Engine::Log::Info(fmt::format("Slide {}, pos = {}, deltaPos = {}, deltaTime = {}",
                                  *move2List_ ? "list" : "camera", Text(pos), Text(deltaPos),
                                  deltaTime));
    taker->OnSlide(pos, deltaPos, deltaTime);
}

void InfoViewTV::DPadPressed(DPad direction) {
    const float page = infographicsList->InsetedSize();
    if (direction == DPad::Up)
        infographicsList->ScrollBySpace(-page, true);
    else if (direction == DPad::Down)
        infographicsList->ScrollBySpace(page, true);
}

// --- Opening and closing ---

void InfoViewTV::WillOpen() {
    Panel::WillOpen();
    // The data has to be fresh before the questions below, which decide the first item and when
    // images load.
    infoProvider_.UpdateData(true);
    const bool hasInterior = infoProvider_.IsInteriorAvailable();
    onInfoItemOpen_(hasInterior ? "MenuInterior" : "MenuFigures");
    infographicsList->UpdateTable(infoProvider_.infographicsItemsInfo, infoProvider_.Tag());
    infographicsList->ScrollToItem(0, 0, false);
    // With an interior they wait until its names are there.
    if (!hasInterior && infoProvider_.HasImagesInInfographics())
        infographicsList->LoadImages();
}

void InfoViewTV::DidClose() {
    onInfoItemOpen_("");
    infoProvider_.RemoveInfoObject();
    infographicsList->DestroyRows();
    Panel::DidClose();
}

void InfoViewTV::UpdateAppearanceProgress(float animationState) {
    // Slides in from the left edge: with a width of 400, a state of 0.25 gives a border of -300
    // and a state of 1 gives 0.
    content->BorderMin.x = (animationState - 1) * content->DesignSize.x;
}

}  // namespace Corvane::Kelvara2
