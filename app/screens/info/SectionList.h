#pragma once

#include "ui/toolkit/widgets/ListControl.h"

namespace Corvane::Interface {

/// One of several lists in the same place. They share a clipping panel, which shows all that is on
/// its layer: it is on only while one of them is.
class SectionList : public ListControl {
    ENGINE_CLASS(SectionList)

public:
    void OnEnableImplCorvane() override;
    void OnDisableImplCorvane() override;
};

}  // namespace Corvane::Interface
