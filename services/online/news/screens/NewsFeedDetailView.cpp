/*
 * Joins an item's picture and its text into one page. SetNewsBlock hands the item to both, and in
 * each layout the text's scroll offset is passed on to the picture, which blurs by it. The picture
 * starts small and turns full only once the page stands at its place; its frame is fitted anew
 * when another texture comes or the page changes size.
 */
#include "services/online/news/screens/NewsFeedDetailView.h"

#include <cmath>

#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "foundation/device/Audio.h"
#include "foundation/device/LaterServices.h"
#include "services/online/GalleryImageProvider.h"
#include "services/online/news/NewsFeedProvider.h"

namespace Corvane::Interface::NewsFeed {

using Service::NewsFeed::NewsFeedProvider;

ENGINE_REGISTER(NewsFeedDetailView, "Corvane.Interface.NewsFeed.NewsFeedDetailView")
void NewsFeedDetailView::Describe(Engine::ClassBuilder<NewsFeedDetailView>& c) {
    c.Field("pictureControl", &NewsFeedDetailView::pictureControl_)
        .Field("infoControl", &NewsFeedDetailView::infoControl_);
}

void NewsFeedDetailView::OnCreate() {
    Control::OnCreate();
    subscriptions_.push_back(pictureControl_->imageUpdated.Add([this] { FitPicture(); }));
    subscriptions_.push_back(
        infoControl_->OnTranslateClicked.Add([this] { OnTranslateButtonClick(); }));
}

void NewsFeedDetailView::SetNewsBlock(const Item& item) {
    constexpr float ThumbWidth = 102;  // points, as in the list: it is there already
    item_ = item;
    isTranslated_ = true;
    infoControl_->SetNews(*item, isTranslated_);
    const auto& images = NewsFeedProvider::Instance()->ImageProvider();
    images->targetThumbWidth = static_cast<int>(Utils::PixelScale() * ThumbWidth);
    pictureControl_->Initialize(images, item->MediaID, item);
    // The same id again raises no imageUpdated, so the frame is fitted here as well.
    FitPicture();
}

void NewsFeedDetailView::OnTranslateButtonClick() {
    Audio::PlayClick();
    isTranslated_ = !isTranslated_;
    infoControl_->SetNews(*item_, isTranslated_);
    LaterServices::Current().LogEvent("NewsFeed", "Translate",
                                      isTranslated_ ? "ShowTranslated" : "ShowOriginal", false);
}

void NewsFeedDetailView::OnLayout() {
    constexpr float Closeness = 0.01f;  // points
    Control::OnLayout();
    infoControl_->isLandscape = IsLandscape();
    pictureControl_->modeProgress = infoControl_->FakeOffset();
    if (size != prevSize_) {
        prevSize_ = size;
        // In this pass the full picture isn't asked for yet; that waits for a layout with an
        // unchanged size.
        FitPicture();
    } else if (std::abs(BorderMin.x) < Closeness) {
        pictureControl_->SetIsThumb(false);  // The page has slid in.
    }
}

/// As wide as the page, in its own shape; on a low page as large as that.
void NewsFeedDetailView::FitPicture() {
    const Engine::Vector2 page = Size(true), image = pictureControl_->ImageSize();
    // No id or no texture gives an empty frame. In portrait, a page 320 wide with an image of 640
    // by 360 gets a frame 180 high.
    if (pictureControl_->ImageId().empty() || image.x == 0)
        pictureControl_->DesignSize = {};
    else if (IsLandscape())
        pictureControl_->DesignSize = page;
    else
        pictureControl_->DesignSize = {page.x, WholePixel(page.x * image.y / image.x)};
}

}  // namespace Corvane::Interface::NewsFeed
