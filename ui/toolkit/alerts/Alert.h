#pragma once

#include <functional>
#include <string>

#include "ui/toolkit/alerts/IPanelAnimation.h"
#include "ui/toolkit/controls/Panel.h"
#include "ui/toolkit/drawing/SpriteText.h"
#include "ui/toolkit/widgets/Button.h"

namespace Corvane::Interface {

/// A dialog with a message, perhaps a title, and one or two buttons. It answers with the name of
/// the pressed button's node ("ButtonOk", "ButtonCancel"), and stays until it is answered.
/// `AlertManager` shows it.
class Alert : public Panel {
    ENGINE_CLASS(Alert)

public:
    std::function<void(const std::string& answer)> OnAlert;
    std::string type;  // For statistics

    // Parts of the template. Only the box and the message must be there.
    Engine::Ref<SpriteText> alertTitle;
    Engine::Ref<SpriteText> alertText;
    Engine::Ref<Button> buttonOk;
    Engine::Ref<SpriteText> buttonOkCaption;
    Engine::Ref<Button> buttonCancel;
    Engine::Ref<SpriteText> buttonCancelCaption;
    Engine::Ref<Control> boxControl;
    Engine::Ref<Control> titleControl;
    Engine::Ref<Control> messageControl;

    /// The back key answers "ButtonBack" instead of pressing a button.
    bool ReportBack = false;
    /// Width of a lone button without its caption's borders, as a share of the box.
    float buttonWidthProportion = 0.3f;
    bool fixAutoButtonOkWidth = true;

    /// Empty where the part is missing.
    std::string Title() const;
    std::string Text() const;
    std::string OkTitle() const;
    std::string CancelTitle() const;
    void SetTitle(const std::string& title);
    void SetText(const std::string& text);
    void SetOkTitle(const std::string& title);
    void SetCancelTitle(const std::string& title);

    float AppearanceProgress() const { return appearanceProgress_; }
    void SetAppearanceProgress(float progress);

    /// Hands the answer on; closes when nobody waits for it.
    void CloseAction(const std::string& action);
    /// As with the back key, and without an animation.
    void CloseImmediately();
    static bool HasSpriteChildren(const Control& control);

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnLayout() override;
    void OnBackButtonPressed() override;
    void UpdateAppearanceProgress(float progress) override;
    bool NeedRedraw(float /*progress*/) const override { return true; }

protected:
    void WillOpen() override;
    void WillClose() override;

    /// Fits the box, in points, into the alert; it only ever shrinks.
    virtual void SetAlertBoxSizes(float boxMaxX, float boxMaxY, float borderX, float borderY);
    /// Arranges title and message and makes the box as high as they need.
    virtual void UpdateLayout();
    void InitAnimation();

    bool awakeComplete_ = false;

private:
    void UpdateInnerLayout();
    void FitTitle();
    /// A button without a second one is centred.
    void CentreLoneButton(Button& button, const SpriteText* caption) const;

    Engine::Vector2 initialTitleDesignSize_;
    Engine::Vector2 initialBoxDesignSize_;
    Engine::Vector2 initialTextBorderMax_;
    float appearanceProgress_ = 0;
    IPanelAnimation* alertAnimation_ = nullptr;  // On the same node
    bool needToInitBoxSizes_ = true;
    Engine::Vector2 boxOuterBorders_;
    Engine::Subscription orientation_;
};

}  // namespace Corvane::Interface
