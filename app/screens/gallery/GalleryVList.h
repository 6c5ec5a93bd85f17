#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "app/screens/info/InfoPanelParts.h"
#include "app/screens/info/SectionList.h"
#include "ui/toolkit/alerts/GalleryPicture.h"

namespace Corvane::Kelvara2 {

/// The pictures of the selected object as squares in rows. A tap opens the viewer. A row of the
/// list holds as many as fit beside one another. Lengths are points.
class GalleryVList : public Interface::SectionList, public IInfoGalleryGrid {
    ENGINE_CLASS(GalleryVList)

public:
    static constexpr float X_SPACE = 6;          // between two, and half of it at the ends of a row
    static constexpr float X_BORDER_SPACE = 60;  // kept free at the sides in landscape

    // IInfoGalleryGrid
    void SetPictureProvider(std::shared_ptr<Interface::IPictureProvider> provider) override;
    void SetMediaIds(std::vector<std::string> mediaIds) override;
    int PicsInRow() const override;
    Engine::Vector2 GetPicturePos(int index, const Control& viewer) const override;
    Engine::Vector2 PictureSize() const override;

    int ItemCount(int section) override;
    Control* CreateItem(int section, int row) override;
    float GetItemSpace(int section, int row) override;
    void OnItemClick(int /*section*/, int /*row*/) override {}  // Pictures take their own taps.
    void OnLayout() override;

private:
    float RowInset() const;
    void AddPicture(Control& row, int place, int index);
    void PictureClicked(const std::string& mediaId) const;

    std::shared_ptr<Interface::IPictureProvider> pictureProvider_;
    std::vector<std::string> galleryMediaIds_;
    std::map<int, Engine::Ref<Interface::GalleryPicture>> pictureItems_;  // by place in the gallery
    Engine::Vector2 prevSize_;
};

}  // namespace Corvane::Kelvara2
