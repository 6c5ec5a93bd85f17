/*
 * Shows pairs of keys and values as rows, filtered by the units in use. The full set is kept, so a
 * change of units, noticed in OnFrame, only filters it again. OnLayout then writes the texts and
 * reloads the list. The shown keys, the shown values and the rows share one index.
 */
#include "app/screens/info/TableList.h"

#include <utility>

#include "app/core/state/States.h"
#include "engine/scene/Node.h"
#include "foundation/device/LaterServices.h"
#include "ui/toolkit/controls/Styles.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Interface {

using Kelvara2::States;

ENGINE_REGISTER(TableList, "Corvane.Interface.TableList")
void TableList::Describe(Engine::ClassBuilder<TableList>&) {}

bool TableList::NeedShowKey(const std::string& key) {
    // "IMPERIAL" is tested first and decides if a key has both words. A key with neither shows in
    // both units.
    if (key.find("IMPERIAL") != key.npos)
        return States::isImperial;
    return key.find("METRIC") == key.npos || !States::isImperial;
}

void TableList::UpdateTable(std::vector<std::string> keys, std::vector<std::string> values) {
    allKeys_ = std::move(keys);
    allValues_ = std::move(values);
    prevIsImperial_ = States::isImperial;
    UpdateTable();
}

void TableList::UpdateTable() {
    tableKeys_.clear();
    tableValues_.clear();
    for (size_t i = 0; i < allKeys_.size(); ++i) {
        if (!NeedShowKey(allKeys_[i]))
            continue;
        // A key "MASS" is looked up as "MASS_TAG_NAME".
        tableKeys_.push_back(
            LaterServices::Current().Localize(allKeys_[i] + "_TAG_NAME", "infotags"));
        tableValues_.push_back(allValues_[i]);
    }
    needsReload_ = true;
    MakeRows();
}

void TableList::MakeRows() {
    // Rows are only added: going from eight entries to five leaves three unused, which ItemCount
    // does not report.
    while (tableRows_.size() < tableKeys_.size()) {
        auto* row = UIUtils::MakeStyled<TableRow>("Templates/Interface/Info/TableRow");
        row->GetNode()->SetParent(GetNode(), false);
        row->GetNode()->SetActive(false);
        tableRows_.emplace_back(row);
    }
}

int TableList::ItemCount(int /*section*/) {
    return static_cast<int>(tableKeys_.size());
}

Control* TableList::CreateItem(int /*section*/, int index) {
    TableRow& row = *tableRows_[index];
    row.Colorize(Styles::Instance().ColorByKey(index % 2 == 1 ? "oddRowColor" : "evenRowColor"));
    return &row;
}

float TableList::GetItemSpace(int /*section*/, int index) {
    return tableRows_[index]->Height();
}

void TableList::OnItemClick(int /*section*/, int /*index*/) {
    if (OnItemClickAction)
        OnItemClickAction();
}

void TableList::OnLayout() {
    if (tableRows_.empty())
        return;
    const Engine::Vector2 points = Size(true);
    // Widths and texts come before any reload, because GetItemSpace takes the height of a row from
    // its texts.
    for (size_t i = 0; i < tableKeys_.size(); ++i) {
        tableRows_[i]->SetExpectedWidth(points.x);
        tableRows_[i]->SetTexts(tableKeys_[i], tableValues_[i]);
    }
    if (std::exchange(needsReload_, false))
        ResetContent();
    if (!(points == prevSize_)) {
        prevSize_ = points;
        ResetContent();
        ScrollToItem(0, 0, false);
    }
    ListControl::OnLayout();
}

void TableList::OnFrame() {
    ListControl::OnFrame();
    // The exchange stores the new units while comparing the old ones, so one change filters the
    // table once.
    if (std::exchange(prevIsImperial_, States::isImperial) != States::isImperial)
        UpdateTable();
}

}  // namespace Corvane::Interface
