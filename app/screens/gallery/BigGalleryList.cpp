#include "app/screens/gallery/BigGalleryList.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "engine/scene/Node.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Kelvara2 {

using Interface::anchor;
using Interface::Control;
using Interface::GalleryPicture;

ENGINE_REGISTER(Corvane::Kelvara2::BigGalleryList, "Corvane.Kelvara2.BigGalleryList")
void BigGalleryList::Describe(Engine::ClassBuilder<BigGalleryList>&) {}

// --- Pages ---

Control* BigGalleryList::CreateItem(int /*section*/, int index) {
    auto* page =
        Interface::UIUtils::MakeStyled<GalleryPicture>("Templates/Interface/Info/GalleryPicture");
    Engine::Node* node = page->GetNode();
    node->SetName(fmt::format("pic_{}", index));
    node->SetParent(GetNode(), false);
    page->Initialize(pictureProvider, pictures.at(index), false);
    page->SetMouseControl(false);
    page->modeProgress = appearProgress_;
    page->SetImageMode(imageScaleMode);
    page->SetIsThumb(true);
    page->Anchor = {anchor::BOTH_SIDE, anchor::BOTH_SIDE};
    relays_[index] = page->imageUpdated.Add([this] { imageUpdated.Raise(); });
    return page;
}

bool BigGalleryList::WillItemDestroy(Control* ctrl, int /*section*/, int index) {
    relays_.erase(index);
    if (auto* page = dynamic_cast<GalleryPicture*>(ctrl))
        page->DestroyTexture();
    return true;
}

float BigGalleryList::GetItemSpace(int /*section*/, int /*index*/) {
    return std::ceil(Size(true).x);
}

void BigGalleryList::OnItemClick(int /*section*/, int index) {
    if (OnPictureClick)
        OnPictureClick(index);
}

GalleryPicture* BigGalleryList::Page(int index) const {
    return dynamic_cast<GalleryPicture*>(GetItem(0, index));
}

void BigGalleryList::SetAppearProgress(float progress) {
    if (appearProgress_ == progress)
        return;
    appearProgress_ = progress;
    UpdateVisibleItems([this](Control& control, Key key) {
        auto& page = dynamic_cast<GalleryPicture&>(control);
        page.modeProgress = appearProgress_;
        page.SetImageId(pictures.at(key.second));
    });
}

int BigGalleryList::CenterIndex() const {
    const float middle = Size(true).x / 2;
    for (const auto& [key, page] : VisibleItems())
        if (page && page->BorderMin.x < middle && middle < page->BorderMin.x + page->DesignSize.x)
            return key.second;
    return -1;
}

// --- Turning pages ---

void BigGalleryList::ScrollToItem(int section, int index, bool animated) {
    targetIndex_ = index;
    ListControl::ScrollToItem(section, index, animated);
}

/// However strong a fling is, it ends beside the page where it began.
float BigGalleryList::TargetPos(bool discrete) {
    const float target = ListControl::TargetPos(discrete);
    const std::vector<float> offsets = listOffsets();
    if (offsets.empty())
        return 0;
    auto next = std::ranges::upper_bound(offsets, scrollPosition);
    const float before = next == offsets.begin() ? offsets.front() : *std::prev(next);
    const float after = next == offsets.end() ? offsets.back() : *next;
    return std::clamp(target, before, after);
}

void BigGalleryList::OnLayout() {
    const Engine::Vector2 points = Size(true);
    if (prevSize_ && !(*prevSize_ == points))
        KeepPage();
    else
        SharpenRestingPage();
    prevSize_ = points;
    ListControl::OnLayout();
}

/// The list grows, shrinks or was turned with the device.
void BigGalleryList::KeepPage() {
    const int page = targetIndex_.value_or(CenterIndex());
    SimpleResetContent();
    if (page >= 0)
        ListControl::ScrollToItem(0, page, false);
}

void BigGalleryList::SharpenRestingPage() {
    constexpr float Resting = 0.01f;  // points off the edge
    const int index = FirstVisibleItem().second;
    GalleryPicture* page = Page(index);
    if (!page || std::abs(page->BorderMin.x) >= Resting)
        return;
    page->SetIsThumb(false);
    targetIndex_ = index;
}

}  // namespace Corvane::Kelvara2
