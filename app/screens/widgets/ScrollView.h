#pragma once

#include "ui/toolkit/widgets/ListControl.h"

namespace Corvane::Interface {

/// Scrolls one control that is longer than the view. Whatever is put below that control scrolls.
class ScrollView : public ListControl {
    ENGINE_CLASS(ScrollView)

public:
    /// Points.
    float ContentSize() const { return contentSize_; }
    void SetContentSize(float size) { contentSize_ = size; }

    using ListControl::Size;
    /// Of the view along its axis, in points; 0 before there is content, like the next two.
    float Size() const;
    /// How far the content is moved: 0 at its start, then negative.
    float Displacement() const;
    int ItemLayer() const;

    int ItemCount(int /*section*/) override { return 1; }
    float GetItemSpace(int /*section*/, int /*index*/) override { return contentSize_; }
    Control* CreateItem(int section, int index) override;
    bool WillItemDestroy(Control*, int, int) override { return false; }

private:
    float contentSize_ = 0;
    Engine::Ref<Control> theOnlyItem_;
};

}  // namespace Corvane::Interface
