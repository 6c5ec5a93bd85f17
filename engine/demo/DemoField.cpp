/*
 * Places a native text field over the widget's area and copies what is typed into Echo. The
 * field's callback leaves the text in a locked mailbox, and OnFrame collects it there.
 */
#include "engine/demo/DemoField.h"

#include <mutex>

#include "engine/bridge/Bridge.h"
#include "engine/runtime/Screen.h"

namespace Engine {

ENGINE_REGISTER(DemoField, "DemoField")

void DemoField::Describe(ClassBuilder<DemoField>& c) {
    c.Field("echo", &DemoField::Echo);
}

struct DemoField::Mail {
    std::mutex mutex;
    std::optional<std::string> text;
};

void DemoField::OnCreate() {
    mail_ = std::make_shared<Mail>();
    // The callback holds the mailbox itself and not the component, so a late report still has a
    // valid place to write to.
    field_ = Bridge::Current().TextFields().Make([mail = mail_](const std::string& text) {
        const std::scoped_lock lock(mail->mutex);
        mail->text = text;
    });
    field_->SetTextSize(18);
    field_->SetColor(1, 0.9f, 0.5f, 1);
}

void DemoField::OnDestroy() {
    field_.reset();
}

void DemoField::OnFrame() {
    DemoWidget::OnFrame();
    const std::scoped_lock lock(mail_->mutex);
    // Emptied on reading; of several changes between two frames only the last is shown.
    if (mail_->text)
        Echo->Text = *std::exchange(mail_->text, std::nullopt);
}

void DemoField::Arrange() {
    DemoWidget::Arrange();
    const Rect area = Area();
    // Margins count from the screen's edges: yMax 700 on a height of 800 gives 100.
    field_->SetMargins(
        static_cast<int>(area.xMin()), Screen::Height() - static_cast<int>(area.yMax()),
        Screen::Width() - static_cast<int>(area.xMax()), static_cast<int>(area.yMin()));
}

}  // namespace Engine
