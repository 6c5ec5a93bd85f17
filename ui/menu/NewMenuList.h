#pragma once

#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/JsonForward.h"
#include "ui/menu/SectionDescription.h"
#include "ui/toolkit/widgets/ListControl.h"

namespace Corvane::Interface::Menu {

/// The rows of one page. Each keeps its control as long as the page lives.
class NewMenuList : public ListControl {
    ENGINE_CLASS(NewMenuList)

public:
    /// Builds all rows. `sections` is what the menu's file has for this page; pages of the help
    /// have texts instead. Throws when a row can't be made.
    void Init(const std::string& listName, const Json& sections, IMenuController& controller,
              IMenuBuilder& builder);

    /// The page comes to be shown, or goes.
    void Open();
    void Close();

    /// Points.
    float HeaderHeight() const { return headerHeight_; }
    void SetHeaderHeight(float height) { headerHeight_ = height; }
    /// Of the whole content.
    float Height();
    /// Below 0: the content is longer than the list.
    float SpaceLeft();
    bool FitsInHeight() { return SpaceLeft() >= 0; }

    const std::vector<SectionDescription>& Sections() const { return sections_; }

    int SectionCount() override { return static_cast<int>(sections_.size()); }
    int ItemCount(int section) override;
    Control* CreateHeader(int section) override;
    Control* CreateItem(int section, int index) override;
    bool WillItemDestroy(Control* control, int section, int index) override;
    float GetHeaderSpace(int section) override;
    float GetItemSpace(int section, int index) override { return ItemSpace(section, index, true); }

    void OnStart() override;
    void OnFrame() override;

private:
    std::vector<SectionDescription> ReadSections(const std::string& listName, const Json& sections);
    IMenuItem& Row(int section, int index) { return *sections_.at(section).Items.at(index); }
    bool IsSectionVisible(int section) const;
    /// A row that fills the page has its own height, and with `considerLeftover` also what is left.
    float ItemSpace(int section, int index, bool considerLeftover);
    void UpdateRows();
    void UpdateScrollability();
    void UpdateInset();

    std::string name_;
    IMenuController* controller_ = nullptr;
    IMenuBuilder* builder_ = nullptr;
    std::vector<SectionDescription> sections_;
    float headerHeight_ = 0;
    std::string loggedError_;  // Of a row; each is logged once.
    std::vector<Engine::Subscription> subscriptions_;
};

}  // namespace Corvane::Interface::Menu
