#pragma once

#include "app/screens/info/RowList.h"

namespace Corvane::Sky {
class AtlasProvider;
}

namespace Corvane::Kelvara2 {

class AtlasView;

/// Named places of a world, by kind, or what a search found. A tap goes to the `AtlasView` above.
class AtlasList : public RowList {
    ENGINE_CLASS(AtlasList)

public:
    int SectionCount() override;
    int ItemCount(int section) override;
    Interface::Control* CreateHeader(int section) override;
    Interface::Control* CreateItem(int section, int index) override;
    float GetHeaderSpace(int section) override;
    float GetItemSpace(int /*section*/, int /*index*/) override { return RowHeight; }
    void OnItemClick(int section, int index) override;

private:
    static constexpr float RowHeight = 56;  // points

    AtlasView* View() const;
    /// Null until the view has one.
    Sky::AtlasProvider* Provider() const;
};

}  // namespace Corvane::Kelvara2
