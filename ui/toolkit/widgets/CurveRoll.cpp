#include "ui/toolkit/widgets/CurveRoll.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/runtime/Screen.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/screen/SceneObjectExtensions.h"
#include "ui/toolkit/controls/MouseManager.h"

namespace Corvane::Interface {

namespace {

constexpr float LongestStep = 0.025f;  // Seconds

Engine::Vector2 FromScreenCentre(Engine::Vector2 pos) {
    return pos - Engine::Vector2(Engine::Screen::Width(), Engine::Screen::Height()) / 2;
}

}  // namespace

ENGINE_REGISTER(Corvane::Interface::CurveRoll, "Corvane.Interface.CurveRoll")
void CurveRoll::Describe(Engine::ClassBuilder<CurveRoll>& c) {
    c.Field("VisibleCount", &CurveRoll::VisibleCount);
    c.Field("ColliderMargin", &CurveRoll::ColliderMargin);
}

// --- The curve ---

float CurveRoll::ProgressOf(int index) const {
    return (static_cast<float>(index) + 0.5f - scrollPosition_) / static_cast<float>(VisibleCount);
}

bool CurveRoll::IsShown(int index) const {
    const float halfItem = 0.5f / static_cast<float>(VisibleCount);
    const float progress = ProgressOf(index);
    return -halfItem < progress && progress < 1 + halfItem;
}

float CurveRoll::SqrDistance(Engine::Vector2 pos, float progress) const {
    const Engine::Vector2 point = CurveOffset(progress) * PixelScale() + position - size / 2;
    return (FromScreenCentre(pos) - point).SqrLength();
}

float CurveRoll::NearestProgress(Engine::Vector2 pos) const {
    constexpr int MostPasses = 5;
    float best = 0.5f;
    float bestDistance = std::numeric_limits<float>::infinity();
    float reach = 1;
    for (int pass = 0; pass < MostPasses; ++pass, reach /= 10) {
        const float step = reach / 10;
        const float from = std::max(-0.5f, best - reach);
        const float to = std::min(1.5f, best + reach);
        const int steps = static_cast<int>(std::lround((to - from) / step));
        for (int i = 0; i <= steps; ++i) {
            const float progress = from + static_cast<float>(i) * step;
            const float distance = SqrDistance(pos, progress);
            if (distance < bestDistance) {
                bestDistance = distance;
                best = progress;
            }
        }
        if (size.Length() * step < 1)
            break;
    }
    return best;
}

float CurveRoll::DistanceToCurve(Engine::Vector2 pos) const {
    const float nearest = NearestProgress(pos);
    return std::sqrt(SqrDistance(pos, nearest)) - (CurveSize(nearest) * PixelScale()).Length() / 2;
}

bool CurveRoll::HitTest(Engine::Vector2 pos) const {
    const float margin = ColliderMargin * PixelScale();
    return InRect(position, size + Engine::Vector2(margin, margin) * 2, pos) &&
           DistanceToCurve(pos) < margin;
}

// --- Fingers ---

void CurveRoll::OnClick(Engine::Vector2 pos) {
    const Engine::Vector2 tap = FromScreenCentre(pos);
    const Control* nearest = nullptr;
    int nearestIndex = 0;
    for (const auto& [index, item] : visibleItems_) {
        if (item && (!nearest ||
                     (item->position - tap).SqrLength() < (nearest->position - tap).SqrLength())) {
            nearest = item.Get();
            nearestIndex = index;
        }
    }
    if (nearest)
        OnItemClick(nearestIndex);
}

void CurveRoll::OnMove(Engine::Vector2 pos, Engine::Vector2 deltaPos) {
    const float moved =
        (NearestProgress(pos - deltaPos) - NearestProgress(pos)) * static_cast<float>(VisibleCount);
    scrollPosition_ += moved;
    if (moved != 0 && Engine::Time::Delta() != 0)
        scrollSpeed_ = moved / Engine::Time::Delta();
    Coast(scrollSpeed_);
}

void CurveRoll::OnSlide(Engine::Vector2 pos, Engine::Vector2 deltaPos, float deltaTime) {
    const float moved = NearestProgress(pos - deltaPos) - NearestProgress(pos);
    if (deltaTime != 0 && moved != 0)
        scrollSpeed_ = moved * static_cast<float>(VisibleCount) / deltaTime;
    Coast((TargetPos() - scrollPosition_) * scrollFriction);
}

void CurveRoll::OnWheel(float notches) {
    const float from = glide_.Running() ? static_cast<float>(glide_.Target()) : scrollPosition_;
    if (const int items = notches_.Take(notches))
        ScrollToItem(static_cast<int>(std::lround(from)) - items, true);
}

// --- Movement ---

/// The whole item nearest to where the present speed would lead.
float CurveRoll::TargetPos() const {
    return std::floor(scrollPosition_ + scrollSpeed_ / scrollFriction + 0.5f);
}

void CurveRoll::Coast(float speed) {
    scrollSpeed_ = speed;
    glide_.Start(scrollPosition_, scrollPosition_ + speed / scrollFriction, clock_);
}

void CurveRoll::ScrollToItem(int index, bool animated) {
    const auto target = static_cast<float>(index);
    if (!animated)
        scrollPosition_ = target;
    Coast((target - scrollPosition_) * scrollFriction);
}

void CurveRoll::StopScrolling() {
    scrollSpeed_ = 0;
    scrollPosition_ = TargetPos();
    Coast(0);
}

void CurveRoll::OnDisableImplCorvane() {
    StopScrolling();
}

void CurveRoll::OnFrame() {
    if (MouseManager::ScrolledControl() == this || !glide_.Running())
        return;
    clock_ += std::min(Engine::Time::Delta(), LongestStep);
    scrollPosition_ = static_cast<float>(glide_.Step(clock_));
    scrollSpeed_ = (static_cast<float>(glide_.Target()) - scrollPosition_) * scrollFriction;
}

// --- Items ---

Control* CurveRoll::GetItem(int index) const {
    const auto found = visibleItems_.find(index);
    return found != visibleItems_.end() ? found->second.Get() : nullptr;
}

void CurveRoll::OnLayout() {
    Control::OnLayout();
    const int first = static_cast<int>(std::floor(scrollPosition_));
    for (int index = first; index <= first + VisibleCount; ++index) {
        if (IsShown(index))
            PlaceItem(index);
    }
    for (auto item = visibleItems_.begin(); item != visibleItems_.end();) {
        if (IsShown(item->first)) {
            ++item;
        } else {
            LetGo(item->second.Get(), item->first);
            item = visibleItems_.erase(item);
        }
    }
}

void CurveRoll::PlaceItem(int index) {
    const auto [entry, isNew] = visibleItems_.try_emplace(index);
    if (isNew) {
        entry->second = CreateItem(index);
        if (entry->second) {
            entry->second->GetNode()->SetParent(GetNode(), false);
            SceneObjectExtensions::SetLayerRecursively(entry->second->GetNode(),
                                                       GetNode()->Layer());
        }
    }
    Control* item = entry->second.Get();
    if (!item)
        return;
    const float progress = ProgressOf(index);
    item->Anchor = {anchor::MIN_SIDE, anchor::MIN_SIDE};
    item->DesignSize = CurveSize(progress);
    item->BorderMin = CurveOffset(progress) - item->expected_size(*this, true) / 2;
    if (auto* watcher = dynamic_cast<ICurveRollItem*>(item))
        watcher->VisualProgressDidChanged(progress);
}

void CurveRoll::LetGo(Control* item, int index) {
    if (item && WillItemDestroy(item, index))
        Engine::Destroy(item->GetNode());
}

void CurveRoll::ResetContent() {
    for (const auto& [index, item] : visibleItems_)
        LetGo(item.Get(), index);
    visibleItems_.clear();
}

}  // namespace Corvane::Interface
