// The information panel's pictures: small ones in a section, a large one over everything.

#include "app/screens/info/InfoView.h"
#include "engine/assets/Resources.h"
#include "engine/assets/Template.h"
#include "engine/scene/Node.h"
#include "services/online/PictureProvider.h"
#include "ui/toolkit/alerts/GalleryPicture.h"
#include "ui/toolkit/alerts/IPictureViewer.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Kelvara2 {

using Interface::Control;
using Interface::IPictureViewer;
using Interface::ListControl;

// Builds the large view hidden under the panel and wires it to the same provider that feeds the
// small pictures. Without the template `bigGalleryView_` is left unset here, so the methods below
// check for it before use.
void InfoView::MakeBigGallery() {
    constexpr const char* Template = "Templates/Interface/Info/BigGallery";
    if (!Engine::Resources::Library().Contains(Template))
        return;
    bigGalleryView_ = Interface::UIUtils::MakeStyled<Control>(Template);
    bigGalleryView_->GetNode()->SetName("BigGallery");
    bigGalleryView_->GetNode()->SetParent(GetNode(), false);
    bigGalleryView_->GetNode()->SetActive(false);
    if (auto* viewer = dynamic_cast<IPictureViewer*>(bigGalleryView_.Get())) {
        viewer->SetImageScaleMode(Interface::ScaleMode::ASPECT_FILL_TO_FIT);
        viewer->SetPictureProvider(infoProvider_.GalleryProvider());
        // The viewer's wish to close comes back to the panel, because the panel knows where the
        // small picture lies. `HideBigGallery` looks that up and answers with `CloseImage`.
        viewer->SetCloseAction([this] { HideBigGallery(); });
    }
}

std::vector<std::string> InfoView::MediaIds() const {
    const auto provider = infoProvider_.GalleryProvider();
    return provider ? provider->MediaListByObjectTag(infoProvider_.GalleryTag())
                    : std::vector<std::string>();
}

void InfoView::PopulateGallery() {
    auto* grid = ViewAs<IInfoGalleryGrid>("MenuGallery");
    if (!grid)
        return;
    const std::vector<std::string> pictures = MediaIds();
    // The ids go in before the reset, so that rows built from then on use the new pictures and not
    // the old ones.
    grid->SetMediaIds(pictures);
    if (auto* list = ViewAs<ListControl>("MenuGallery"))
        list->ResetContent();
    if (!pictures.empty())
        menu_.SetSections(infoProvider_.availableItems);  // Its icon may have come just now.
}

void InfoView::ShowBigGallery(int imageIndex) {
    auto* viewer = dynamic_cast<IPictureViewer*>(bigGalleryView_.Get());
    auto* grid = ViewAs<IInfoGalleryGrid>("MenuGallery");
    if (!viewer || !grid)
        return;
    viewer->SetPictures(MediaIds());
    bigGalleryView_->SetActive(true);
    // The place is measured against the big view, so that the picture starts from its small copy
    // in the grid.
    viewer->ShowImage(imageIndex, grid->GetPicturePos(imageIndex, *bigGalleryView_),
                      grid->PictureSize());
}

void InfoView::ClosePicture() {
    if (bigGalleryView_)
        bigGalleryView_->SetActive(false);
}

void InfoView::HideBigGallery() {
    auto* viewer = dynamic_cast<IPictureViewer*>(bigGalleryView_.Get());
    auto* grid = ViewAs<IInfoGalleryGrid>("MenuGallery");
    if (!viewer || !grid)
        return;
    // The small picture that it shrinks to must be there.
    if (auto* list = ViewAs<ListControl>("MenuGallery")) {
        const int inRow = grid->PicsInRow();
        // The index counts pictures, the list counts rows: with 3 in a row, picture 7 is in row 7
        // / 3 = 2. A row count of 0 would divide by zero, so it leads to row 0.
        list->ScrollToItem(0, inRow > 0 ? viewer->index() / inRow : 0, false);
        // The layout is done at once, because the position is read a few lines further on, in this
        // same call.
        list->Layout(mainView.Get());
    }
    viewer->CloseImage(grid->GetPicturePos(viewer->index(), *bigGalleryView_), grid->PictureSize());
}

}  // namespace Corvane::Kelvara2
