#include "ui/menu/NewMenuList.h"

#include <fmt/format.h>

#include <cmath>

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "engine/scene/Node.h"
#include "foundation/device/LaterServices.h"
#include "foundation/device/Orientation.h"
#include "foundation/device/SafeZones.h"
#include "foundation/texts/ExceptionText.h"
#include "foundation/texts/StringExtensions.h"
#include "ui/menu/IMenuBuilder.h"
#include "ui/menu/IMenuController.h"
#include "ui/menu/MenuUtils.h"
#include "ui/menu/help/CustomProvider.h"
#include "ui/menu/help/FAQProvider.h"
#include "ui/toolkit/controls/ControlExtensions.h"
#include "ui/toolkit/controls/UIUtils.h"
#include "ui/toolkit/widgets/ListItem.h"

namespace Corvane::Interface::Menu {

ENGINE_REGISTER(NewMenuList, "Corvane.Interface.Menu.NewMenuList")
void NewMenuList::Describe(Engine::ClassBuilder<NewMenuList>&) {}

// --- Building ---

void NewMenuList::Init(const std::string& listName, const Json& sections,
                       IMenuController& controller, IMenuBuilder& builder) {
    constexpr float UsualHeaderHeight = 28;  // points
    name_ = listName;
    controller_ = &controller;
    builder_ = &builder;
    subscriptions_.push_back(
        controller.OrientationChanged().Add([this] { UpdateScrollability(); }));
    headerHeight_ = controller.DefaultSectionHeaderHeight() > 0
                        ? controller.DefaultSectionHeaderHeight()
                        : UsualHeaderHeight;
    LaterServices::Current().CrashLog("NewMenuList.Init: " + listName);
    discreteMagnet = false;
    if (listName == "HELP_FAQ")
        sections_ = FAQProvider::CreateFAQ(controller, builder, GetNode());
    else if (CustomProvider::Supports(listName))
        sections_ = CustomProvider::CreateList(listName, controller, builder, GetNode());
    else
        sections_ = ReadSections(listName, sections);
    for (const SectionDescription& section : sections_)
        for (const auto& row : section.Items)
            row->Control()->GetNode()->SetName(row->Name());
}

std::vector<SectionDescription> NewMenuList::ReadSections(const std::string& listName,
                                                          const Json& sections) {
    std::vector<SectionDescription> result;
    for (const Json& section : sections) {
        if (!section.is_object() || !section.contains("name") || !section.contains("items") ||
            !section["items"].is_array())
            throw Engine::FormatError(
                fmt::format("menu.json: {}, section {}: expected \"name\" and a list \"items\"",
                            listName, result.size() + 1));
        SectionDescription& built = result.emplace_back();
        built.Name = MenuUtils::GetString(section, "name").value_or("");
        int number = 0;
        for (const Json& row : section["items"]) {
            ++number;
            try {
                if (!row.is_object())
                    throw Engine::FormatError("expected an object, got " + row.dump());
                if (auto item = MenuUtils::CreateItem(row)) {
                    item->Init(*controller_, *builder_, GetNode());
                    built.Items.push_back(std::move(item));
                }
            } catch (const std::exception& error) {
                throw Engine::FormatError(fmt::format("menu.json: {}, section {}, row {}: {}",
                                                      listName, result.size(), number,
                                                      error.what()));
            }
        }
    }
    return result;
}

void NewMenuList::OnStart() {
    ListControl::OnStart();
    subscriptions_.push_back(
        Orientation::Instance()->OrientationChanged.Add([this] { UpdateInset(); }));
    UpdateInset();
}

void NewMenuList::UpdateInset() {
    maxInset = SafeZones::GetInterfaceSafeZoneInsets().bottom / PixelScale();
    SimpleResetContent();
}

void NewMenuList::UpdateScrollability() {
    ScrollToPos(0, false, false);
    // Measured again once the list has its new size.
    SimpleResetContent();
}

// --- Rows ---

void NewMenuList::Open() {
    for (const SectionDescription& section : sections_)
        for (const auto& row : section.Items)
            row->Open();
}

void NewMenuList::Close() {
    for (const SectionDescription& section : sections_)
        for (const auto& row : section.Items)
            row->Close();
}

int NewMenuList::ItemCount(int section) {
    return static_cast<int>(sections_.at(section).Items.size());
}

Control* NewMenuList::CreateItem(int section, int index) {
    IMenuItem& row = Row(section, index);
    const bool isVisible = controller_->IsItemVisible(row.Name());
    row.SetIsVisible(isVisible);
    if (!isVisible)
        return nullptr;
    row.SetIsEnabled(controller_->IsItemEnabled(row.Name()));
    Control* control = row.Control();
    control->GetNode()->SetParent(GetNode(), false);
    if (auto* item = dynamic_cast<ListItem*>(control))
        item->SetHasSeparator(controller_->ItemHasSeparator(row.Name())
                                  .value_or(!IsLastItemInSection(section, index)));
    row.Update(*controller_, GetNode());
    UIUtils::ApplyStyles(control->GetNode());
    return control;
}

bool NewMenuList::WillItemDestroy(Control* /*control*/, int /*section*/, int /*index*/) {
    return false;
}

void NewMenuList::OnFrame() {
    ListControl::OnFrame();
    try {
        UpdateRows();
    } catch (...) {
        std::string error = CurrentExceptionText("\n");
        if (error == loggedError_)
            return;
        Engine::Log::Error("NewMenuList.Update: name " + name_ + ": " + error);
        loggedError_ = std::move(error);
    }
}

void NewMenuList::UpdateRows() {
    for (const SectionDescription& section : sections_)
        for (const auto& row : section.Items)
            row->Update(*controller_, GetNode());
}

// --- Headers ---

bool NewMenuList::IsSectionVisible(int section) const {
    const std::string& name = sections_.at(section).Name;
    return !name.empty() && controller_->IsItemVisible(name);
}

float NewMenuList::GetHeaderSpace(int section) {
    return IsSectionVisible(section) ? headerHeight_ : 0;
}

Control* NewMenuList::CreateHeader(int section) {
    if (!IsSectionVisible(section))
        return nullptr;
    auto* header =
        builder_->Create<Control>(controller_->GetMenuSectionHeaderPath(), nullptr, true);
    std::string text = MenuUtils::Text(sections_[section].Name);
    StringExtensions::ReplaceAll(text, "%%APP_NAME%%", Engine::Application::ProductName());
    ControlExtensions::NeedChild<SpriteText>(*header, "title").SetText(text);
    UIUtils::ApplyStyles(header->GetNode());
    return header;
}

// --- Heights ---

float NewMenuList::ItemSpace(int section, int index, bool considerLeftover) {
    IMenuItem& row = Row(section, index);
    row.SetIsEnabled(controller_->IsItemEnabled(row.Name()));
    row.SetIsVisible(controller_->IsItemVisible(row.Name()));
    const float space = row.Space();
    if (space >= 0)
        return space;
    const float left = considerLeftover ? SpaceLeft() : 0;
    return row.Control()->InitialSize.y + std::max(left, 0.0f);
}

float NewMenuList::Height() {
    float height = 0;
    for (int s = 0; s < SectionCount(); ++s) {
        height += GetHeaderSpace(s);
        for (int i = 0; i < ItemCount(s); ++i)
            height += ItemSpace(s, i, false);
    }
    return height;
}

float NewMenuList::SpaceLeft() {
    return std::floor(InsetedSize()) - Height();
}

}  // namespace Corvane::Interface::Menu
