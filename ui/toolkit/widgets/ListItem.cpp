/*
 * Arranges a button as a list row, with a text, an optional comment below it, a separator and a
 * control at either side. The parts are found by name among the row's nodes unless they are
 * already assigned, and most methods look again before they use one. Changing a side control
 * recomputes the horizontal borders of both texts, and changing the comment recomputes the text's
 * lower border. A setter whose part is absent does nothing, and a getter then answers with an
 * empty string.
 */
#include "ui/toolkit/widgets/ListItem.h"

#include "engine/scene/Node.h"
#include "foundation/Utils.h"

namespace Corvane::Interface {

using Engine::Node;
using Engine::Ref;

ENGINE_REGISTER(ListItem, "Corvane.Interface.ListItem")

void ListItem::Describe(Engine::ClassBuilder<ListItem>& c) {
    c.Field("_offset", &ListItem::offset_)
        .Field("_leftBorderFull", &ListItem::leftBorderFull_)
        .Field("_leftBorderEmpty", &ListItem::leftBorderEmpty_)
        .Field("_text", &ListItem::text_)
        .Field("_comment", &ListItem::comment_)
        .Field("_left", &ListItem::left_)
        .Field("_right", &ListItem::right_)
        .Field("_separator", &ListItem::separator_);
}

namespace {

constexpr float RoomBesideControl = 2;  // Points between the text and the right control
constexpr float RoomBelowText = 2;      // Between the text and the comment

// Getters return references, so the empty answer has to outlive the call.
const std::string Nothing;

// Searches only while the reference is empty, so an assigned part wins over a node of that name.
template <class T>
void FindPart(Ref<T>& part, const Node& row, const char* name) {
    const Node* node = part ? nullptr : row.Find(name);
    if (node)
        part = node->Get<T>();
}

// Only a text containing "color" turns rich text on; other tags alone don't. The mode is set
// before the text.
void SetMarkup(SpriteText& control, const std::string& text) {
    control.SetRichText(text.find("color") != std::string::npos);
    control.SetText(text);
}

bool IsShown(const Ref<Control>& control) {
    return control && control->GetNode()->ActiveInHierarchy();
}

}  // namespace

void ListItem::OnCreate() {
    Button::OnCreate();
    FindParts();
    UpdateBorders();
}

void ListItem::FindParts() const {
    FindPart(text_, *GetNode(), "Text");
    FindPart(comment_, *GetNode(), "Comment");
    FindPart(separator_, *GetNode(), "Separator");
}

SpriteText* ListItem::TextControl() const {
    FindParts();
    return text_.Get();
}

// --- Side controls ---

void ListItem::SetLeft(Control* control) {
    left_ = control;
    TakeIn(control, "Left", anchor::MIN_SIDE);
}

// The slot is filled before TakeIn, because UpdateBorders reads it there. Null empties the slot;
// the node of the control that was in it stays where it is.
void ListItem::SetRight(Control* control) {
    right_ = control;
    TakeIn(control, "Right", anchor::MAX_SIDE);
}

void ListItem::TakeIn(Control* control, const char* name, anchor side) {
    if (control) {
        // A side control becomes a sibling of the text where there is one, so that both borders
        // are measured in the same parent.
        Node* holder = TextControl() ? text_->GetNode()->Parent() : GetNode();
        Node* node = control->GetNode();
        node->SetParent(holder, false);
        node->SetName(name);
        Utils::SetLayerRecursively(node, holder->Layer());
        control->Anchor[0] = side;
    }
    UpdateBorders();
}

// At least offset_: with an offset of 10, a control of 30 takes 32, and none takes 10.
float ListItem::GetWidth(const Control* control) const {
    return control ? std::max(control->DesignSize.x + RoomBesideControl, offset_) : offset_;
}

// With an offset of 10, a left control of 30 puts the texts at 45. An active right control of 30
// lies 10 from the edge and ends at 40, while the texts stop at 42, which leaves RoomBesideControl
// between them. Call it again after changing a side control's width or activity.
void ListItem::UpdateBorders() {
    FindParts();
    const float leftBorder = left_ ? offset_ * 1.5f + left_->DesignSize.x : leftBorderEmpty_;
    float rightBorder = GetWidth(right_.Get());
    if (separator_)
        separator_->BorderMin.x = separator_->BorderMax.x = offset_;
    if (right_ && right_->GetNode()->ActiveSelf()) {
        right_->BorderMax.x = offset_;
        rightBorder += offset_;
    }
    if (left_ && left_->GetNode()->ActiveSelf())
        left_->BorderMin.x = offset_;
    for (const Ref<SpriteText>& text : {text_, comment_}) {
        if (!text)
            continue;
        text->BorderMin.x = leftBorder;
        text->BorderMax.x = rightBorder;
    }
}

// Lifts the text above the comment: characters of 12 give a border of 14. An inactive comment
// gives its room back to the text.
void ListItem::UpdateTextBorder() {
    FindParts();
    if (!text_)
        return;
    const bool hasComment = comment_ && comment_->GetNode()->ActiveSelf();
    text_->BorderMin.y = hasComment ? comment_->BaseCharacterSize() + RoomBelowText : 0;
}

// --- Texts ---

const std::string& ListItem::Text() const {
    return TextControl() ? text_->Text() : Nothing;
}

void ListItem::SetText(const std::string& text) {
    if (TextControl())
        SetMarkup(*text_, text);
}

const std::string& ListItem::Comment() const {
    return comment_ ? comment_->Text() : Nothing;
}

void ListItem::SetComment(const std::string& comment) {
    FindParts();
    if (!comment_)
        return;
    // Must come before UpdateTextBorder, which tests whether the comment is active.
    comment_->GetNode()->SetActive(!comment.empty());
    SetMarkup(*comment_, comment);
    UpdateTextBorder();
}

bool ListItem::IsMultiline() const {
    return text_ && text_->multiline;
}

void ListItem::SetIsMultiline(bool multiline) {
    // An unchanged value doesn't cause a new layout.
    if (!TextControl() || text_->multiline == multiline)
        return;
    text_->multiline = multiline;
    text_->MarkForLayout();
}

// --- Look ---

const std::string& ListItem::TextColorTag() const {
    return text_ ? text_->colorTag : Nothing;
}

void ListItem::SetTextColorTag(const std::string& tag) {
    if (TextControl())
        text_->colorTag = tag;
}

const std::string& ListItem::CommentColorTag() const {
    return comment_ ? comment_->colorTag : Nothing;
}

void ListItem::SetCommentColorTag(const std::string& tag) {
    FindParts();
    if (comment_)
        comment_->colorTag = tag;
}

// Works only where the normal control is a Colored; any other kind gives an empty string.
const std::string& ListItem::NormalColorTag() const {
    const Ref<Colored> ground = normalControl_.As<Colored>();
    return ground ? ground->colorTag : Nothing;
}

void ListItem::SetNormalColorTag(const std::string& tag) {
    if (const Ref<Colored> ground = normalControl_.As<Colored>())
        ground->colorTag = tag;
}

// Also false while the row itself or a parent is inactive, so it can differ from what was last
// set.
bool ListItem::HasSeparator() const {
    return IsShown(separator_);
}

void ListItem::SetHasSeparator(bool separator) {
    FindParts();
    if (separator_)
        separator_->GetNode()->SetActive(separator);
}

}  // namespace Corvane::Interface
