#pragma once

#include "app/screens/main_screen/MainScreenParts.h"
#include "tests/support/ContentFolder.h"
#include "ui/toolkit/controls/Panel.h"

/// Stand-ins for the panels of other areas, with just what the main screen asks them.
namespace Fake {

using Corvane::Interface::Control;
using Corvane::Interface::Panel;

class SearchView : public Panel {
    ENGINE_CLASS(SearchView)
};

class NewMenuView : public Panel {
    ENGINE_CLASS(NewMenuView)
};

class InfoView : public Panel, public Corvane::Kelvara2::IInfoPanel {
    ENGINE_CLASS(InfoView)
public:
    void Prepare(bool reset, bool) override { wasReset = reset; }
    void UpdateBorderMin(float) override {}
    float ExternalProgress() const override { return progress; }
    void SetExternalProgress(float value) override { progress = value; }
    bool IsSliderAway() const override { return isSliderAway; }
    bool IsRateViewOpen() const override { return isRateViewOpen; }
    bool AreFactsOpen() const override { return areFactsOpen; }
    float FactsHeight() const override { return 100; }
    float AppearanceProgress() const override { return 1; }
    std::string BarTitle() const override { return "Information"; }

    float progress = 0;
    bool wasReset = false, isSliderAway = true, isRateViewOpen = false, areFactsOpen = false;
};

class CalendarView : public Panel, public Corvane::Kelvara2::ICalendarPanel {
    ENGINE_CLASS(CalendarView)
public:
    Engine::Event<double, Completion>& JdSelected() override { return jd; }
    Engine::Event<Completion>* NowSelected() override { return &now; }

    Engine::Event<double, Completion> jd;
    Engine::Event<Completion> now;
};

class ShareView : public Control, public Corvane::Kelvara2::IShareView {
    ENGINE_CLASS(ShareView)
public:
    float VisibleSize() const override { return DesignSize.y + BorderMin.y; }
    void SetIs360On(bool) override {}
};

/// Their templates, each where the real one will lie. Panels fade in at the lower edge, where they
/// cover no button.
void WriteTemplates(const ContentFolder& content);

}  // namespace Fake
