/*
 * Colours the links of a text when the component is created, and draws a frame over each part of
 * them while a check box is on. Show throws away the old frames before it makes new ones, and
 * notes the text with its line breaks. OnFrame compares that with what is displayed and has the
 * frames made again.
 */
#include "ui/demo/DemoLinks.h"

#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "ui/toolkit/controls/Styles.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Interface {

ENGINE_REGISTER(Corvane::Interface::DemoLinks, "Corvane.Interface.DemoLinks")
void DemoLinks::Describe(Engine::ClassBuilder<DemoLinks>& c) {
    c.Field("switch", &DemoLinks::switch_);
}

void DemoLinks::OnCreate() {
    auto& text = *GetNode()->Get<SpriteText>();
    text.SetText(UIUtils::ColorizeHrefs(
        text.Text(), [](const std::string& key) { return Styles::Instance().ColorByKey(key); }));
    // Without a check box no frames ever appear.
    if (switch_)
        clicked_ = switch_->OnButtonClick.Add([this](Button&) { Show(switch_->GetOn()); });
}

void DemoLinks::OnFrame() {
    // On a turned screen the text wraps elsewhere.
    if (!frames_.empty() && GetNode()->Get<SpriteText>()->DisplayString() != framedText_)
        Show(true);
}

void DemoLinks::Show(bool on) {
    for (const auto& frame : frames_)
        Engine::Destroy(frame.Get());
    frames_.clear();
    if (!on)
        return;
    auto& text = *GetNode()->Get<SpriteText>();
    framedText_ = text.DisplayString();
    for (const HrefInfo& link : text.Hrefs()) {
        for (const Engine::Rect& frame : link.Frames)
            AddFrame(text, frame);
    }
}

void DemoLinks::AddFrame(SpriteText& text, const Engine::Rect& frame) {
    Engine::Node* node =
        Engine::Instantiate(Utils::LoadTemplate("Templates/Interface/Demo/LinkFrame"), GetNode());
    Utils::SetLayerRecursively(node, GetNode()->Layer());
    UIUtils::ApplyStyles(node);
    // Frames count from the upper left corner of the text, which is as high as it needs and stands
    // in the middle of its control.
    const float scale = text.PixelScale();
    auto& control = *node->Get<Control>();
    control.DesignSize = Engine::Vector2(frame.width, frame.height) / scale;
    control.BorderMin.x = frame.x / scale;
    // This is twice the distance between the middles of frame and text: in a text 100 high, a
    // frame at 10 and 20 high has its middle 30 above, and 100 - 40 gives 60.
    control.BorderMin.y = text.RealTextHeight() - (2 * frame.y + frame.height) / scale;
    frames_.push_back(node);
}

}  // namespace Corvane::Interface
