#pragma once

#include "app/core/stars/BaseStarBody.h"

namespace Corvane::Sky {
class Star;
}

namespace Corvane::Kelvara2 {

/// Another sun than ours.
class StarBody : public BaseStarBody {
    ENGINE_CLASS(StarBody)
public:
    Sky::Star* skyObject = nullptr;

    using BaseStarBody::Init;
    /// Again for each star that it shows.
    void Init(Sky::Star& star, Engine::Node* parent, Sky::TransparentSorter* sorter);

    void OnFrame() override;
    void UpdateTransformation() override;
    int LODNumber() override;
    virtual float PixelSize() const;
};

}  // namespace Corvane::Kelvara2
