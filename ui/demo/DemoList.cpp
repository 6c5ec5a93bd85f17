/*
 * Shows a long list with few row controls, by filling those that have left it anew. CreateItem
 * takes a row of the right kind from waiting_, or has one built, and Fill gives it the texts, icon
 * and handlers of its new place. WillItemDestroy puts it back. The state of the switches lives in
 * isOn_, so it outlasts the rows that show it.
 */
#include "ui/demo/DemoList.h"

#include <fmt/format.h>

#include <iterator>

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/scene/Node.h"
#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/controls/UIUtils.h"
#include "ui/toolkit/drawing/SpriteBase.h"
#include "ui/toolkit/widgets/ListItem.h"
#include "ui/toolkit/widgets/ListItemDetails.h"
#include "ui/toolkit/widgets/Switcher.h"

namespace Corvane::Interface {

namespace {

constexpr int RowCount = 1000;

struct Section {
    const char* title;
    const char* row;
    const char* icon;
};
// isOn_ has room for five sections, as many as stand here, and is indexed with the same number.
constexpr Section Sections[] = {
    {"Moons", "Moon", "Planets/Europa"},
    {"Planets", "Planet", "Planets/Saturn"},
    {"Asteroids", "Asteroid", "Asteroids/Asteroid"},
    {"Stars", "Star", "Stars/Star"},
    {"Satellites", "Satellite", "Satellites/Default"},
};

}  // namespace

ENGINE_REGISTER(Corvane::Interface::DemoList, "Corvane.Interface.DemoList")
void DemoList::Describe(Engine::ClassBuilder<DemoList>& c) {
    c.Field("jumpButton", &DemoList::jumpButton_).Field("resetButton", &DemoList::resetButton_);
}

void DemoList::OnCreate() {
    ListControl::OnCreate();
    for (auto& section : isOn_)
        section.resize(RowCount);
    if (!jumpButton_ || !resetButton_)
        return;
    // Sections and rows count from 0, so this goes to "Star 501".
    jumpButton_->OnButtonClick.Set([this](Button&) { ScrollToItem(3, 500, true); });
    resetButton_->OnButtonClick.Set([this](Button&) {
        // Only Fill carries these values into the switches, so the content has to be set up anew
        // after them.
        for (auto& section : isOn_)
            section.assign(RowCount, false);
        ResetContent();
    });
}

int DemoList::SectionCount() {
    return std::size(Sections);
}

int DemoList::ItemCount(int) {
    return RowCount;
}

float DemoList::GetHeaderSpace(int) {
    return 28;
}

float DemoList::GetItemSpace(int, int) {
    return ListItem::HEIGHT;
}

Control* DemoList::CreateHeader(int section) {
    auto* header = UIUtils::MakeStyled<Control>("Templates/Interface/Header");
    ControlExtensions::NeedChild<SpriteText>(*header, "title").SetText(Sections[section].title);
    return header;
}

Control* DemoList::CreateItem(int section, int index) {
    // Kinds repeat every three rows: 0 has an arrow, 1 a switch, 2 is plain, 3 has an arrow again.
    ListItem* row = TakeRow(KindOf(index));
    Fill(*row, section, index);
    return row;
}

bool DemoList::WillItemDestroy(Control* ctrl, int, int index) {
    // Has to use the same kind as CreateItem, or a later row would get the wrong control on its
    // right.
    waiting_[KindOf(index)].push_back(Engine::Ref(ctrl).As<ListItem>());
    return false;
}

ListItem* DemoList::TakeRow(Kind kind) {
    auto& waiting = waiting_[kind];
    if (!waiting.empty()) {
        // Read before pop_back, which ends the reference in the vector.
        ListItem* row = waiting.back().Get();
        waiting.pop_back();
        return row;
    }
    auto* row = UIUtils::MakeStyled<ListItem>("Templates/Interface/ListItem");
    // Every kind has an icon, on which Fill relies.
    row->SetLeft(UIUtils::MakeStyled<Control>("Templates/Interface/Search/Icon"));
    if (kind == Details) {
        auto* details = UIUtils::MakeStyled<ListItemDetails>("Templates/Interface/ListItemDetails");
        row->SetRight(details);
        details->SetCurrentType(ItemDetailsType::Group);
        row->UpdateBorders();
    } else if (kind == Switch) {
        row->SetRight(UIUtils::MakeStyled<Switcher>("Templates/Interface/Switcher"));
    }
    return row;
}

// Handlers replace those of the row's last use.
void DemoList::Fill(ListItem& row, int section, int index) {
    const std::string name = fmt::format("{} {}", Sections[section].row, index + 1);
    row.GetNode()->SetName(name);
    row.SetText(name);
    row.SetComment(KindOf(index) == Plain ? "" : fmt::format("Row {} of {}", index + 1, RowCount));
    row.OnButtonClick.Set([name](Button&) { Engine::Log::Info(name + ": clicked"); });
    ControlExtensions::NeedChild<SpriteBase>(*row.Left(), "Sprite")
        .SetTexture(Engine::Resources::Load<Engine::Texture>(
            std::string("Textures/Interface/Search/") + Sections[section].icon + "@2x"));
    // Null for rows with an arrow and for plain ones.
    if (auto* switcher = dynamic_cast<Switcher*>(row.Right())) {
        switcher->SetOn(isOn_[section][index], false);
        // Captures copies, as the handler outlives this call.
        switcher->OnStateChanged.Set([this, name, section, index](Switcher&, bool on) {
            isOn_[section][index] = on;
            Engine::Log::Info(name + (on ? ": on" : ": off"));
        });
    }
}

}  // namespace Corvane::Interface
