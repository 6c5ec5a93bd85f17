#pragma once

#include "engine/demo/DemoWidget.h"
#include "engine/render/Camera.h"

namespace Engine {

/// Rows that a drag scrolls. A camera of their own draws them, in a layer of their own, and its
/// small rectangle cuts them off.
class DemoList : public DemoWidget {
    ENGINE_CLASS(DemoList)

public:
    Ref<Camera> Window;
    Ref<Node> Row;  // Copied for each row
    int RowCount = 30;

protected:
    void OnStart() override;
    void Arrange() override;

private:
    float scroll_ = 0;  // Points that the rows have gone up
    std::vector<Node*> rows_;
};

}  // namespace Engine
