#pragma once

#include <deque>

#include "app/screens/info/SectionList.h"
#include "engine/core/Event.h"
#include "ui/toolkit/widgets/ListItem.h"

namespace Corvane::Kelvara2 {

/// A list of the toolkit's usual rows, with nothing at their right. Some that scroll out wait to be
/// used again. The last row stays clear of the screen's rounded edge.
class RowList : public Interface::SectionList {
    ENGINE_CLASS(RowList)

public:
    bool WillItemDestroy(Interface::Control* row, int section, int index) override;
    void OnCreate() override;

protected:
    /// As it was when it scrolled out, or a new one.
    Interface::ListItem& TakeRow();

private:
    void FollowSafeZone();

    std::deque<Engine::Ref<Interface::ListItem>> itemCache_;
    Engine::Subscription orientation_;
};

}  // namespace Corvane::Kelvara2
