#pragma once

#include <memory>

#include "engine/bridge/TextFields.h"
#include "engine/demo/DemoText.h"

namespace Engine {

/// A line to type into. What is typed appears in another text.
class DemoField : public DemoWidget {
    ENGINE_CLASS(DemoField)

public:
    Ref<DemoText> Echo;

protected:
    void OnCreate() override;
    void OnDestroy() override;
    void OnFrame() override;
    void Arrange() override;

private:
    struct Mail;  // From the thread on which the field reports changes

    std::unique_ptr<Android::TextField> field_;
    std::shared_ptr<Mail> mail_;
};

}  // namespace Engine
