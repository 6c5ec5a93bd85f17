/*
 * Shows an object's figures as rows that it owns from UpdateTable until DestroyRows. UpdateTable
 * builds them hidden and empty; the next OnLayout fills in the texts and asks for pictures, which
 * come back later through ShowPictures. The rows hold indices into itemsInfo_, so both must be
 * replaced together. SectionList reaches the rows through ItemCount, GetItemSpace and CreateItem.
 * Work put off with Dispatcher holds Refs and tests them, because a row may be gone by the time it
 * runs.
 */
#include "app/screens/infographics/InfographicsList.h"

#include <fmt/format.h>

#include <utility>

#include "app/screens/infographics/InfographicsImageRow.h"
#include "app/screens/infographics/InfographicsTextRow.h"
#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/scene/Node.h"
#include "foundation/threads/Dispatcher.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Kelvara2 {

using Interface::Control;
using enum InfographicsItemType;

ENGINE_REGISTER(Corvane::Kelvara2::InfographicsList, "Corvane.Kelvara2.InfographicsList")
void InfographicsList::Describe(Engine::ClassBuilder<InfographicsList>&) {}

namespace {

constexpr float TextHeight = 40, ImageHeight = 202;  // points

}  // namespace

const char* InfographicsList::TemplateName(InfographicsItemType type) const {
    return type == Image ? "Templates/Interface/Info/Infographics/InfographicsImageRow"
                         : "Templates/Interface/Info/Infographics/InfographicsTextRow";
}

// --- Rows ---

void InfographicsList::UpdateTable(const std::vector<InfographicsItemInfo>& itemsInfo,
                                   const std::string& objectName) {
    // The old rows go while itemsInfo_ still matches their indices. MakeRows reads the new
    // itemsInfo_, so the assignment has to come before it.
    DestroyRows();
    itemsInfo_ = itemsInfo;
    objectName_ = objectName;
    rows_ = MakeRows();
    HideSeparators(rows_);
}

std::vector<InfographicsList::ShownRow> InfographicsList::MakeRows() const {
    const auto& items = *itemsInfo_;
    std::vector<ShownRow> rows;
    // Each pass makes one row out of one or two items. Image, Image, Image, Text gives rows with
    // items 0 and 1, with 2 alone and with 3: the third picture is followed by a text and stays
    // without a partner.
    for (size_t i = 0; i < items.size(); ++i) {
        auto* row = Interface::UIUtils::MakeStyled<InfographicsRow>(TemplateName(items[i].Type));
        row->GetNode()->SetParent(GetNode(), false);
        row->GetNode()->SetActive(false);
        rows.push_back({row, i, {}});
        const bool isPair = ArePicturesInPairs() && items[i].Type == Image &&
                            i + 1 < items.size() && items[i + 1].Type == Image;
        if (isPair)
            rows.back().right = ++i;
    }
    return rows;
}

/// A line looks odd above a picture.
void InfographicsList::HideSeparators(const std::vector<ShownRow>& rows) {
    // The last row has no successor and is left as it is. For text, text, picture the first row
    // shows its line and the second hides it.
    for (size_t i = 0; i + 1 < rows.size(); ++i)
        if (auto* text = dynamic_cast<InfographicsTextRow*>(rows[i].row.Get()))
            text->SetSeparatorVisible(!dynamic_cast<InfographicsImageRow*>(rows[i + 1].row.Get()));
}

void InfographicsList::DestroyRows() {
    // Both flags are set even when there are no rows, so that the next OnLayout fills and reloads
    // what UpdateTable brings after an empty list.
    isContentSet_ = false;
    needsReload_ = true;
    if (rows_.empty())
        return;
    // rows_ is emptied before the first row is destroyed, so code that runs meanwhile finds no
    // half-destroyed rows. UnloadUnused comes last, when the rows have let go of their textures.
    for (const ShownRow& shown : std::exchange(rows_, {})) {
        if (!shown.row)
            continue;
        shown.row->UnloadAssets();
        Engine::Destroy(shown.row->GetNode());
    }
    Engine::Resources::UnloadUnused();
}

void InfographicsList::OnDestroy() {
    DestroyRows();
    SectionList::OnDestroy();
}

// --- Texts ---

void InfographicsList::SetContent() {
    FillTexts();
    for (size_t i = 0; i < rows_.size(); ++i)
        if ((*itemsInfo_)[rows_[i].left].Type == Image && !rows_[i].right)
            LogLonelyPicture(i);
    GetImagesAsync();
}

void InfographicsList::LogLonelyPicture(size_t rowIndex) const {
    // With pairs on, an item that follows a lonely picture must be a text, since a picture would
    // have joined the row.
    const bool isLast = rows_[rowIndex].left + 1 == itemsInfo_->size();
    Engine::Log::Error(fmt::format("InfographicsList.SetContent: {}({}). ",
                                   isLast ? "No info for the second image in row"
                                          : "Wrong item info type for the second image in row",
                                   rowIndex));
}

// Runs at the first layout and again whenever the size changes, so it has to stay repeatable and
// asks for no pictures.
void InfographicsList::FillTexts() {
    const float width = Size(true).x;
    for (const ShownRow& shown : rows_) {
        const InfographicsItemInfo& item = (*itemsInfo_)[shown.left];
        if (auto* text = dynamic_cast<InfographicsTextRow*>(shown.row.Get())) {
            text->SetExpectedWidth(width);
            InfographicsRow::SetKeyAndValue(text->Key(), text->Value(), item);
        } else if (auto* image = dynamic_cast<InfographicsImageRow*>(shown.row.Get())) {
            InfographicsRow::SetKeyAndValue(image->LeftKey(), image->LeftValue(), item);
            if (shown.right)
                InfographicsRow::SetKeyAndValue(image->RightKey(), image->RightValue(),
                                                (*itemsInfo_)[*shown.right]);
        }
    }
}

// --- Pictures ---

void InfographicsList::GetImagesAsync() {
    std::vector<std::string> names;
    for (const InfographicsItemInfo& item : *itemsInfo_)
        if (item.Type == Image)
            names.push_back(item.Name);
    if (names.empty())
        return;
    InfographicsProvider::GetImagesAsync(
        objectName_, names, PixelScale(),
        [self = Engine::Ref(this), wanted = objectName_](const auto& pictures) {
            // The answer may come when the list is destroyed, emptied or showing another object;
            // then it is dropped. A failed request brings no map, and the empty one used instead
            // puts the errors in place of the wheels.
            if (self && self->objectName_ == wanted && !self->rows_.empty())
                self->ShowPictures(pictures.value_or(InfographicsProvider::Pictures()));
        });
}

void InfographicsList::ShowPictures(const InfographicsProvider::Pictures& pictures) {
    const auto pictureOf = [&](std::optional<size_t> item) {
        const auto found = item ? pictures.find((*itemsInfo_)[*item].Name) : pictures.end();
        return found == pictures.end() ? nullptr : found->second;
    };
    for (const ShownRow& shown : rows_) {
        auto* row = dynamic_cast<InfographicsImageRow*>(shown.row.Get());
        if (!row)
            continue;
        const auto left = pictureOf(shown.left), right = pictureOf(shown.right);
        left ? row->SetLeftContentVisible() : row->SetLeftErrorVisible();
        right ? row->SetRightContentVisible() : row->SetRightErrorVisible();
        // Without it they would be white for a frame.
        for (const auto& [sprite, picture] :
             {std::pair(row->LeftImage(), left), std::pair(row->RightImage(), right)})
            if (sprite && picture)
                sprite->SetTexture(picture);
        // A cell that was hidden has no size yet.
        Dispatcher::Add([row = Engine::Ref(row), left, right] {
            if (!row)
                return;
            row->Layout(row->parent());
            InfographicsImageRow::SetSpriteImage(row->LeftImage(), left);
            InfographicsImageRow::SetSpriteImage(row->RightImage(), right);
        });
    }
}

/// After the cells have changed their size.
void InfographicsList::ReApplyImages() {
    for (const ShownRow& shown : rows_)
        if (shown.row)
            ReApplyImages(*shown.row);
}

void InfographicsList::ReApplyImages(InfographicsRow& row) {
    if (!dynamic_cast<InfographicsImageRow*>(&row))
        return;
    // By the time this runs the row may be destroyed or out of view. The sprite's present texture
    // is fitted again, so nothing is loaded.
    Dispatcher::Add([self = Engine::Ref(dynamic_cast<InfographicsImageRow*>(&row))] {
        if (!self || !self->GetNode()->ActiveInHierarchy())
            return;
        for (auto* sprite : {self->LeftImage(), self->RightImage()})
            if (sprite)
                InfographicsImageRow::SetSpriteImage(sprite, sprite->optionalTexture);
    });
}

// --- The list ---

int InfographicsList::ItemCount(int /*section*/) {
    return static_cast<int>(rows_.size());
}

Control* InfographicsList::CreateItem(int /*section*/, int index) {
    InfographicsRow& row = *rows_[index].row;
    // The width beyond two cells of 299 points: 768 gives 768 - 598 = 170, while 375 gives -223,
    // so narrow lists pass a negative number.
    row.SetBordersForExtraSpace(static_cast<int>(Size(true).x - 2 * MAX_CELL_WIDTH));
    ReApplyImages(row);
    return &row;
}

float InfographicsList::GetItemSpace(int /*section*/, int index) {
    auto* text = dynamic_cast<InfographicsTextRow*>(rows_[index].row.Get());
    if (!text)
        return ImageHeight;
    text->SetExpectedWidth(Size(true).x);
    return text->CalcHeight(TextHeight);
}

void InfographicsList::OnLayout() {
    if (!itemsInfo_)
        return;
    // std::exchange changes the flag before the work starts, so a layout set off by that work
    // doesn't repeat it. The texts are filled before ResetContent, so heights asked for from then
    // on fit the new words.
    if (!std::exchange(isContentSet_, true))
        SetContent();
    if (std::exchange(needsReload_, false))
        ResetContent();
    if (!(Size(true) == prevSize_)) {
        // Stored first, so that a layout caused by the calls below sees an unchanged size and
        // doesn't start them again.
        prevSize_ = Size(true);
        FillTexts();  // They wrap elsewhere now.
        ResetContent();
        ScrollToItem(0, 0, false);
    }
    SectionList::OnLayout();
}

void InfographicsList::OnEnableImplCorvane() {
    SectionList::OnEnableImplCorvane();
    ReApplyImages();
}

}  // namespace Corvane::Kelvara2
