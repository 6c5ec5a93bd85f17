#pragma once

#include <functional>
#include <string>
#include <vector>

#include "app/screens/info/SectionList.h"
#include "app/screens/info/TableRow.h"

namespace Corvane::Interface {

/// A table of figures in the person's units: a key that says "METRIC" or "IMPERIAL" shows only with
/// these. It follows a change of the units by itself.
class TableList : public SectionList {
    ENGINE_CLASS(TableList)

public:
    /// A row was tapped.
    std::function<void()> OnItemClickAction;

    /// As many values as keys.
    void UpdateTable(std::vector<std::string> keys, std::vector<std::string> values);
    static bool NeedShowKey(const std::string& key);

    int ItemCount(int section) override;
    Control* CreateItem(int section, int index) override;
    bool WillItemDestroy(Control*, int, int) override { return false; }
    float GetItemSpace(int section, int index) override;
    void OnItemClick(int section, int index) override;

    void OnLayout() override;
    void OnFrame() override;

private:
    void UpdateTable();
    void MakeRows();

    std::vector<std::string> allKeys_, allValues_;
    std::vector<std::string> tableKeys_, tableValues_;  // as shown
    std::vector<Engine::Ref<TableRow>> tableRows_;      // kept for the next table
    bool prevIsImperial_ = false;
    bool needsReload_ = false;
    Engine::Vector2 prevSize_;
};

}  // namespace Corvane::Interface
