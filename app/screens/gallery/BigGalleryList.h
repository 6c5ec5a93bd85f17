#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "ui/toolkit/alerts/GalleryPicture.h"
#include "ui/toolkit/widgets/ListControl.h"

namespace Corvane::Kelvara2 {

/// Pictures side by side, each as large as the list. A fling turns one page. Only the page that
/// rests in the middle loads its full picture.
class BigGalleryList : public Interface::ListControl {
    ENGINE_CLASS(BigGalleryList)

public:
    std::shared_ptr<Interface::IPictureProvider> pictureProvider;
    std::vector<std::string> pictures;  // media ids
    Interface::ScaleMode imageScaleMode{};
    std::function<void(int index)> OnPictureClick;
    /// A page shows another texture.
    Engine::Event<> imageUpdated;

    /// How far the pages have gone from their small shape to that of the screen, 0 to 1.
    void SetAppearProgress(float progress);
    /// That page stays in the middle when the list gets another size.
    void ScrollToItem(int section, int index, bool animated);
    /// The page in the middle; -1 exactly between two, and before the first layout.
    int CenterIndex() const;
    Interface::GalleryPicture* Page(int index) const;

    int ItemCount(int /*section*/) override { return static_cast<int>(pictures.size()); }
    Control* CreateItem(int section, int index) override;
    bool WillItemDestroy(Control* ctrl, int section, int index) override;
    float GetItemSpace(int section, int index) override;
    void OnItemClick(int section, int index) override;
    float TargetPos(bool discrete) override;
    void OnLayout() override;

private:
    void KeepPage();
    void SharpenRestingPage();

    float appearProgress_ = -1;
    std::optional<int> targetIndex_;
    std::optional<Engine::Vector2> prevSize_;
    std::map<int, Engine::Subscription> relays_;  // by page
};

}  // namespace Corvane::Kelvara2
