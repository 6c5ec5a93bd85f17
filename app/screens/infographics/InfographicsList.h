#pragma once

#include <optional>
#include <string>
#include <vector>

#include "app/screens/info/InfoPanelParts.h"
#include "app/screens/info/SectionList.h"
#include "app/screens/infographics/InfographicsItemInfo.h"
#include "app/screens/infographics/InfographicsProvider.h"
#include "app/screens/infographics/InfographicsRow.h"
#include "ui/toolkit/drawing/Sprite.h"

namespace Corvane::Kelvara2 {

/// Figures of an object at a glance: pictures in pairs and lines of text. All rows exist as long as
/// the object is shown; its pictures are asked for once the list is in view.
class InfographicsList : public Interface::SectionList, public IInfographicsList {
    ENGINE_CLASS(InfographicsList)

public:
    static constexpr int MAX_CELL_WIDTH = 299;  // points

    Engine::Event<> OnItemClickAction;

    void UpdateTable(const std::vector<InfographicsItemInfo>& itemsInfo,
                     const std::string& objectName) override;
    void UnloadContent() override { DestroyRows(); }
    Engine::Event<>& ItemClicked() override { return OnItemClickAction; }
    void DestroyRows();
    virtual void GetImagesAsync();

    int ItemCount(int section) override;
    Interface::Control* CreateItem(int section, int index) override;
    bool WillItemDestroy(Interface::Control*, int, int) override { return false; }
    float GetItemSpace(int section, int index) override;
    void OnItemClick(int /*section*/, int /*index*/) override { OnItemClickAction.Raise(); }

    void OnEnableImplCorvane() override;
    void OnLayout() override;
    void OnDestroy() override;

protected:
    /// The texts of all rows; then their pictures are on the way.
    virtual void SetContent();
    void FillTexts();
    virtual const char* TemplateName(InfographicsItemType type) const;
    virtual bool ArePicturesInPairs() const { return true; }

private:
    struct ShownRow {
        Engine::Ref<InfographicsRow> row;
        size_t left = 0;  // its item
        std::optional<size_t> right;
    };

    std::vector<ShownRow> MakeRows() const;
    static void HideSeparators(const std::vector<ShownRow>& rows);
    void LogLonelyPicture(size_t rowIndex) const;
    void ShowPictures(const InfographicsProvider::Pictures& pictures);
    void ReApplyImages();
    void ReApplyImages(InfographicsRow& row);

    std::optional<std::vector<InfographicsItemInfo>> itemsInfo_;
    std::vector<ShownRow> rows_;
    bool isContentSet_ = false;
    std::string objectName_;
    bool needsReload_ = false;
    Engine::Vector2 prevSize_;
};

}  // namespace Corvane::Kelvara2
