#pragma once

#include <functional>

namespace Corvane::Initializer::Scene {

/// What people see while the main scene loads. A component implements it.
class ILoadingControl {
public:
    using Completion = std::function<void()>;

    virtual ~ILoadingControl() = default;

    /// `completion` is called once, when it is shown.
    virtual void Show(Completion completion) = 0;
    /// The same when it has gone.
    virtual void Hide(Completion completion) = 0;
    /// 0 to 1
    virtual void UpdateProgress(float progress) = 0;
};

}  // namespace Corvane::Initializer::Scene
