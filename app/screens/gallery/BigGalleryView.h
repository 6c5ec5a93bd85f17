#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "app/screens/gallery/BigGalleryList.h"
#include "app/screens/info/TextList.h"
#include "foundation/motion/AnimatedEntity.h"
#include "services/online/PictureProvider.h"
#include "ui/toolkit/alerts/IPictureViewer.h"
#include "ui/toolkit/widgets/Button.h"

namespace Corvane::Kelvara2 {

/// Pictures on the whole screen, one a page. The viewer grows out of a small picture; then a bar
/// with title and buttons fades in, which a tap hides and brings back. Closing leads the same way
/// back. It covers the screen wherever the panel stands that opens it. Lengths are points.
class BigGalleryView : public Interface::Control, public Interface::IPictureViewer {
    ENGINE_CLASS(BigGalleryView)

public:
    static constexpr float animationDuration = 0.3f;  // seconds

    // IPictureViewer
    void SetPictureProvider(std::shared_ptr<Interface::IPictureProvider> provider) override;
    void SetImageScaleMode(Interface::ScaleMode mode) override;
    void SetPictures(std::vector<std::string> mediaIds) override { pictures_ = mediaIds; }
    int index() const override;
    void ShowImage(int imageIndex, Engine::Vector2 origin, Engine::Vector2 size) override;
    void CloseImage(Engine::Vector2 origin, Engine::Vector2 size) override;
    void SetCloseAction(std::function<void()> close) override { CloseDelegate_ = std::move(close); }

    void HandleBackButton();
    void OpenInfo();
    void Share();

    void OnCreate() override;
    void OnDisableImplCorvane() override;
    void OnDestroy() override;
    void Layout(Control* parent) override;
    void OnLayout() override;

private:
    using Media = Service::Gallery::PictureProvider::Media;

    void FindParts();
    void FitToSafeZone();
    void Animate();
    void PlaceButtons();
    void OnPictureClick();

    void UpdateControls();
    void UpdateControlsByPictureData(const Media& media);
    std::string CenteredId() const;
    static bool CanShare();

    void DrawBeforeBlur(bool draw);

    // Template values; the second line may be missing.
    Engine::Ref<Interface::Control> ground_, navigationBar_;
    Engine::Ref<Interface::Control> navBackgrounds_, infoTextHolder_;
    Engine::Ref<Interface::TextList> infoText_;

    Engine::Ref<Interface::SpriteText> navigationTitle_;
    Engine::Ref<Interface::Button> navigationBackButton_, pictureInfoButton_, pictureShareButton_;
    Engine::Ref<BigGalleryList> listView_;

    std::shared_ptr<Service::Gallery::PictureProvider> pictureProvider_;
    Interface::ScaleMode imageScaleMode_{};
    std::vector<std::string> pictures_;  // media ids
    std::function<void()> CloseDelegate_;

    MathLib::AnimatedFloat transitionAnimation_;  // 0: the small picture, 1: the whole screen
    MathLib::AnimatedFloat navBarAnimation_, infoTextAnimation_;  // alpha
    bool navBarVisible_ = true;
    bool infoTextVisible_ = false;
    int previousIndex_ = -1;                             // the page in the middle
    Engine::Vector2 transitionOrigin_, transitionSize_;  // of the small picture
    std::vector<Engine::Subscription> subscriptions_;
};

}  // namespace Corvane::Kelvara2
