#pragma once

#include <array>
#include <vector>

#include "ui/toolkit/widgets/ListControl.h"
#include "ui/toolkit/widgets/TextButton.h"

namespace Corvane::Interface {

class ListItem;

/// Five sections of a thousand rows: with an arrow, with a switch and plain ones. A row that leaves
/// the list waits for the next of its kind.
class DemoList : public ListControl {
    ENGINE_CLASS(DemoList)

public:
    int SectionCount() override;
    int ItemCount(int section) override;
    Control* CreateHeader(int section) override;
    Control* CreateItem(int section, int index) override;
    bool WillItemDestroy(Control* ctrl, int section, int index) override;
    float GetHeaderSpace(int section) override;
    float GetItemSpace(int section, int index) override;

    void OnCreate() override;

private:
    enum Kind { Details, Switch, Plain, KindCount };
    static Kind KindOf(int index) { return static_cast<Kind>(index % KindCount); }

    ListItem* TakeRow(Kind kind);
    void Fill(ListItem& row, int section, int index);

    std::array<std::vector<Engine::Ref<ListItem>>, KindCount> waiting_;
    std::array<std::vector<bool>, 5> isOn_;  // By section and row
    Engine::Ref<TextButton> jumpButton_;
    Engine::Ref<TextButton> resetButton_;
};

}  // namespace Corvane::Interface
