#include "app/screens/gallery/GalleryVList.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "app/screens/gallery/InfoGalleryProvider.h"
#include "engine/scene/Node.h"
#include "foundation/device/Device.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Kelvara2 {

using Engine::Vector2;
using Interface::anchor;
using Interface::Control;
using Interface::GalleryPicture;

ENGINE_REGISTER(Corvane::Kelvara2::GalleryVList, "Corvane.Kelvara2.GalleryVList")
void GalleryVList::Describe(Engine::ClassBuilder<GalleryVList>&) {}

void GalleryVList::SetPictureProvider(std::shared_ptr<Interface::IPictureProvider> provider) {
    pictureProvider_ = std::move(provider);
}

void GalleryVList::SetMediaIds(std::vector<std::string> mediaIds) {
    galleryMediaIds_ = std::move(mediaIds);
    pictureItems_.clear();
}

Vector2 GalleryVList::PictureSize() const {
    return InfoGalleryProvider::ThumbSize();
}

// --- Rows ---

int GalleryVList::PicsInRow() const {
    const float width = Size(true).x;
    return width > 0 ? int((width + X_SPACE) / (PictureSize().x + X_SPACE)) : 1;
}

int GalleryVList::ItemCount(int /*section*/) {
    const int inRow = PicsInRow(), count = int(galleryMediaIds_.size());
    return inRow > 0 ? (count + inRow - 1) / inRow : 0;
}

float GalleryVList::GetItemSpace(int /*section*/, int /*row*/) {
    return PictureSize().y + X_SPACE;
}

/// What is left beside the pictures, shared between both sides.
float GalleryVList::RowInset() const {
    const float left = Size(true).x - (PictureSize().x + X_SPACE) * float(PicsInRow());
    return Device::IsPortrait() ? float(int(left) / 2)
                                : float(std::max(int(left - X_BORDER_SPACE) / 2, 0));
}

Control* GalleryVList::CreateItem(int /*section*/, int row) {
    auto* control = Engine::Node::Create(fmt::format("row_{}", row), GetNode())->Add<Control>();
    control->Anchor = {anchor::BOTH_SIDE, anchor::MAX_SIDE};
    const int inRow = PicsInRow(), first = row * inRow;
    const int end = std::min(first + inRow, int(galleryMediaIds_.size()));
    for (int index = first; index < end; ++index)
        AddPicture(*control, index - first, index);
    return control;
}

void GalleryVList::AddPicture(Control& row, int place, int index) {
    auto* picture =
        Interface::UIUtils::MakeStyled<GalleryPicture>("Templates/Interface/Info/GalleryPicture");
    picture->GetNode()->SetName(fmt::format("thumb_{}", index));
    picture->GetNode()->SetParent(row.GetNode(), false);
    picture->Initialize(pictureProvider_, galleryMediaIds_[index], false);
    picture->SetImageMode(Interface::ScaleMode::ASPECT_FILL);
    picture->SetIsThumb(true);
    picture->OnPictureClick = [this](const std::string& mediaId) { PictureClicked(mediaId); };
    picture->Anchor = {anchor::MIN_SIDE, anchor::CENTER};
    picture->BorderMin.x = (PictureSize().x + X_SPACE) * float(place) + RowInset() + X_SPACE / 2;
    picture->DesignSize = PictureSize();
    pictureItems_[index] = picture;
}

void GalleryVList::OnLayout() {
    if (!(size == prevSize_)) {
        prevSize_ = size;
        ResetContent();
        ScrollToItem(0, 0, false);
    }
    SectionList::OnLayout();
}

// --- The viewer ---

void GalleryVList::PictureClicked(const std::string& mediaId) const {
    const auto picture = std::ranges::find(galleryMediaIds_, mediaId);
    if (const auto& open = InfoPanelParts::Current().ShowBigGallery;
        open && picture != galleryMediaIds_.end())
        open(int(picture - galleryMediaIds_.begin()));
}

Vector2 GalleryVList::GetPicturePos(int index, const Control& viewer) const {
    const auto found = pictureItems_.find(index);
    // Without it, the pictures' own middle is the best place to come from.
    const Control* picture = found == pictureItems_.end() ? nullptr : found->second.Get();
    const Vector2 middle = picture ? picture->position : position;
    const Vector2 pixels = PictureSize() * PixelScale();
    return (middle - pixels / 2 - (viewer.position - viewer.size / 2)) / viewer.PixelScale();
}

}  // namespace Corvane::Kelvara2
