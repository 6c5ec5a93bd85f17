#pragma once

#include <string>

#include "ui/toolkit/drawing/SpriteText.h"
#include "ui/toolkit/widgets/Button.h"

namespace Corvane::Interface {

/// The usual row of a list: a text, a comment under it, a separator line, and controls at its left
/// and right, which the text makes room for.
class ListItem : public Button {
    ENGINE_CLASS(ListItem)

public:
    static constexpr float HEIGHT = 56;  // Points

    /// Both move into the row; the one before isn't destroyed.
    virtual Control* Left() const { return left_.Get(); }
    virtual void SetLeft(Control* control);
    virtual Control* Right() const { return right_.Get(); }
    virtual void SetRight(Control* control);

    virtual SpriteText* TextControl() const;
    /// A text with the word "color" in it is rich text.
    virtual const std::string& Text() const;
    virtual void SetText(const std::string& text);
    /// An empty one is hidden.
    virtual const std::string& Comment() const;
    virtual void SetComment(const std::string& comment);

    /// Makes room for the comment.
    virtual void UpdateTextBorder();
    /// Makes room for the controls at both sides.
    virtual void UpdateBorders();

    const std::string& TextColorTag() const;
    void SetTextColorTag(const std::string& tag);
    const std::string& CommentColorTag() const;
    void SetCommentColorTag(const std::string& tag);
    /// Of the row's ground; empty when it has no colour.
    const std::string& NormalColorTag() const;
    void SetNormalColorTag(const std::string& tag);
    bool IsMultiline() const;
    void SetIsMultiline(bool multiline);
    bool HasSeparator() const;
    void SetHasSeparator(bool separator);

    void OnCreate() override;

protected:
    float GetWidth(const Control* control) const;

    /// Rows that never were in view haven't found them yet.
    void FindParts() const;
    void TakeIn(Control* control, const char* name, anchor side);

    float offset_ = 0;  // The row's margin.
    float leftBorderFull_ = 64;
    float leftBorderEmpty_ = 16;  // In front of the text when there is no left control.
    mutable Engine::Ref<SpriteText> text_;
    mutable Engine::Ref<SpriteText> comment_;
    Engine::Ref<Control> left_;
    Engine::Ref<Control> right_;
    mutable Engine::Ref<Control> separator_;
};

}  // namespace Corvane::Interface
