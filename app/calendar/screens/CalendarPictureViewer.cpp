#include "app/calendar/screens/CalendarPictureViewer.h"

#include "engine/assets/Resources.h"
#include "engine/assets/Template.h"
#include "engine/scene/Node.h"
#include "ui/toolkit/alerts/IPictureViewer.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Kelvara2 {

using Interface::Control;
using Interface::IPictureViewer;

void CalendarPictureViewer::Make(Control& page,
                                 std::shared_ptr<Interface::IPictureProvider> provider,
                                 Interface::ScaleMode mode, std::function<void()> close) {
    constexpr const char* Template = "Templates/Interface/Info/BigGallery";
    if (!Engine::Resources::Library().Contains(Template))
        return;
    viewer_ = Interface::UIUtils::MakeStyled<Control>(Template);
    viewer_->GetNode()->SetParent(page.GetNode(), false);
    viewer_->GetNode()->SetActive(false);
    if (auto* viewer = dynamic_cast<IPictureViewer*>(viewer_.Get())) {
        viewer->SetImageScaleMode(mode);
        viewer->SetPictureProvider(std::move(provider));
        viewer->SetCloseAction(std::move(close));
    }
}

bool CalendarPictureViewer::IsOpen() const {
    return viewer_ && viewer_->GetNode()->ActiveInHierarchy();
}

void CalendarPictureViewer::Show(const std::string& imageId, const Control& picture) {
    auto* viewer = dynamic_cast<IPictureViewer*>(viewer_.Get());
    if (!viewer)
        return;
    viewer->SetPictures({imageId});
    viewer_->SetActive(true);
    viewer->ShowImage(0, CornerOf(picture), picture.Size(true));
}

void CalendarPictureViewer::Hide(const Control& picture) {
    if (auto* viewer = dynamic_cast<IPictureViewer*>(viewer_.Get()))
        viewer->CloseImage(CornerOf(picture), picture.Size(true));
}

Engine::Vector2 CalendarPictureViewer::CornerOf(const Control& picture) const {
    return (picture.position - picture.size / 2 - viewer_->position + viewer_->size / 2) /
           viewer_->PixelScale();
}

}  // namespace Corvane::Kelvara2
