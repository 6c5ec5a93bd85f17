/*
 * Measures the interface toolkit: layout of trees of controls, setting of texts, long lists, hit
 * tests, opening of a panel and a page of the demonstration. The first three run at sizes that
 * grow tenfold or more, and a GrowthTable prints each time with its growth, which shows whether
 * the cost follows the size. All share one runtime, so the tests remove their nodes when they are
 * done. The demonstration comes last, since it loads a scene and leaves it there.
 */
#include <fmt/format.h>

#include "engine/assets/Resources.h"
#include "engine/assets/Scenes.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "tools/bench/Benchmark.h"
#include "ui/toolkit/controls/MouseManager.h"
#include "ui/toolkit/controls/PanelManager.h"
#include "ui/toolkit/drawing/SpriteText.h"
#include "ui/toolkit/widgets/ListControl.h"

using namespace Corvane::Interface;
using namespace Engine;

namespace {

/// A table whose rows grow by a factor of ten, with the factor by which each figure grew.
class GrowthTable {
public:
    // Prints the heading at once. Each column is followed by one for its factor, so the figures
    // given to AddRow must come in the order of these titles.
    GrowthTable(const char* title, std::vector<const char*> columns) {
        fmt::print("\n{:<22}", title);
        for (const char* column : columns)
            fmt::print(" {:>16} {:>6}", column, "factor");
        fmt::print("\n");
    }

    void AddRow(int count, const std::vector<double>& figures) {
        fmt::print("{:<22}", count);
        for (size_t i = 0; i < figures.size(); ++i) {
            // The first row has no figures before it and an earlier figure may be zero; in both
            // cases the factor stays blank. After 5.0 a figure of 50.0 gets the factor 10.0.
            const bool hasFactor = i < before_.size() && before_[i] > 0;
            fmt::print(" {:>16.1f} {:>6}", figures[i],
                       hasFactor ? fmt::format("{:.1f}", figures[i] / before_[i]) : "");
        }
        fmt::print("\n");
        before_ = figures;
    }

private:
    std::vector<double> before_;
};

std::string Words(int characters, int salt) {
    std::string text = std::to_string(salt);
    while (static_cast<int>(text.size()) < characters)
        text += " orbit aphelion moon";
    // Cuts the text to the exact length. For 25 characters and salt 7 it grows from 1 to 21 to 41
    // and is cut to 25. The words are plain ASCII, so a cut between bytes never splits a
    // character.
    text.resize(characters);
    return text;
}

/// Ten controls in each, so that the tree is as deep as those of screens.
std::vector<Control*> MakeTree(Node* root, int count) {
    std::vector<Control*> controls = {root->Add<Control>()};
    controls[0]->Anchor = {anchor::BOTH_SIDE, anchor::BOTH_SIDE};
    while (static_cast<int>(controls.size()) < count) {
        // Fills the tree level by level: controls 1 to 10 go under control 0, 11 to 20 under
        // control 1, and so on. The parent always comes earlier in the list, so it exists already.
        // With 10,000 controls the last one is four levels below the root.
        Control* parent = controls[(controls.size() - 1) / 10];
        auto* control = Node::Create("Control", parent->GetNode())->Add<Control>();
        control->DesignSize = {100, 40};
        // Sets the ten children of a parent 8 apart, at offsets from 0 to 72.
        control->BorderMin = {static_cast<float>(controls.size() % 10) * 8, 0};
        controls.push_back(control);
    }
    return controls;
}

void MeasureLayouts(Runtime& runtime) {
    GrowthTable table("controls", {"unchanged µs", "all moving µs"});
    for (const int count : {100, 1'000, 10'000}) {
        const std::vector<Control*> controls = MakeTree(Node::Create("Root"), count);
        Control* root = controls[0];
        // A first layout outside the timing, so that the next figure is for a tree in which
        // nothing has changed.
        root->Layout(nullptr);
        const double rest = Benchmark::MicrosecondsPerCall([&](int) { root->Layout(nullptr); });
        const double moving = Benchmark::MicrosecondsPerCall([&](int i) {
            // Moves the root sideways and all others down by an amount that differs from the last
            // call's, so no control keeps its place.
            root->BorderMin.x = static_cast<float>(i % 100);
            for (size_t c = 1; c < controls.size(); ++c)
                controls[c]->BorderMin.y = static_cast<float>(i % 100);
            root->Layout(nullptr);
        });
        table.AddRow(count, {rest, moving});
        // The tree is removed and a step made, so that the next size starts without the old
        // controls.
        DestroyNow(root->GetNode());
        runtime.Step();
    }
}

void MeasureHits(Runtime& runtime) {
    const std::vector<Control*> controls = MakeTree(Node::Create("Root"), 1'000);
    for (Control* control : controls)
        control->SetMouseControl(true);
    // Gives the controls their places, without which the points below would have nothing to hit.
    controls[0]->Layout(nullptr);
    // The point moves along the line y = 300, one unit a call from 0 to 999. Ending the touch is
    // part of the measured time.
    const double hit = Benchmark::MicrosecondsPerCall([](int i) {
        MouseManager::HitTest({static_cast<float>(i % 1'000), 300});
        MouseManager::OnEnd();
    });
    fmt::print("hit test among 1,000 controls: {:.1f} µs\n", hit);
    DestroyNow(controls[0]->GetNode());
    runtime.Step();
}

void MeasurePanel(Runtime& runtime) {
    Node* node = Node::Create("Panel");
    // Switched off before the panel and its 300 controls are added, so the first Open starts from
    // an inactive node like all later ones.
    node->SetActive(false);
    auto* panel = node->Add<Panel>();
    panel->Anchor = {anchor::MIN_SIDE, anchor::BOTH_SIDE};
    for (int i = 0; i < 300; ++i)
        Node::Create("Control", node)->Add<Control>()->SetMouseControl(true);
    const double opened = Benchmark::MicrosecondsPerCall([&](int) {
        panel->Open();
        // Together with the next line this takes the panel back to where it started, so that the
        // next call opens it anew.
        panel->SetState(PanelState::Closed);
        panel->SetActive(false);
    });
    fmt::print("opening and closing a panel of 300 controls: {:.1f} µs\n", opened);
    DestroyNow(node);
    runtime.Step();
}

/// The list page of the demonstration, at rest.
void MeasureDemo(Runtime& runtime) {
    // Without the scene this part is left out and the rest of the group's results stand.
    if (!Scenes::Load("ToolkitDemo"))
        return;
    const auto run = [&](int frames) {
        while (frames-- > 0)
            runtime.Step();
    };
    run(3);
    if (auto* panels = Node::FindFirst<PanelManager>())
        panels->Open("List");
    // Lets the opening of the page pass before anything is counted, as the figures are meant for a
    // page at rest.
    run(60);
    const size_t before = Benchmark::Allocations();
    run(100);
    const double taken = static_cast<double>(Benchmark::Allocations() - before) / 100;
    const double frame = Benchmark::MicrosecondsPerCall([&](int) { runtime.Step(); });
    fmt::print("list page of the demonstration: {:.1f} allocations a frame, {:.0f} µs\n", taken,
               frame);
}

void MeasureTexts() {
    GrowthTable table("characters", {"set µs", "shrunk µs", "cut µs"});
    auto* text = Node::Create("Text")->Add<SpriteText>();
    text->SetFont(Resources::Load<SpriteFontDefinition>("Fonts/Regular"));
    text->multiline = true;
    text->forcedScale = 1;
    for (const int characters : {100, 1'000, 10'000}) {
        // At 14 points a character takes some 7 × 19 pixels.
        const float height = 19 * (1 + static_cast<float>(characters) / 50);
        // `share` is the part of the needed height that the text gets. All settings and a layout
        // come before the timing, so only setting the text is measured, along with making its
        // words.
        const auto measure = [&](float share, float smallest) {
            text->SetMinCharacterSize(smallest);
            text->SetBaseCharacterSize(14);
            text->DesignSize = {400, height * share};
            text->Layout(nullptr);
            return Benchmark::MicrosecondsPerCall(
                [&](int i) { text->SetText(Words(characters, i)); });
        };
        // Twice the height leaves room to spare; 0.7 of it with a smallest size of 8 makes the
        // text shrink; half of it with no smallest size gives the cut case. The braces run the
        // three in this order, which matters as they share one text.
        table.AddRow(characters, {measure(2, 0), measure(0.7f, 8), measure(0.5f, 0)});
    }
    DestroyNow(text->GetNode());
}

// A list of rows of equal height that keeps the rows it no longer shows and hands them out again.
// Once enough rows exist for the visible part, scrolling needs no new nodes, so the figures show
// the work of the list itself.
class ManyRows : public ListControl {
public:
    int count = 0;
    int ItemCount(int) override { return count; }
    float GetItemSpace(int, int) override { return 56; }
    Control* CreateItem(int, int) override {
        if (spare_.empty())
            return Node::Create("Row")->Add<Control>();
        Control* row = spare_.back();
        spare_.pop_back();
        return row;
    }
    bool WillItemDestroy(Control* row, int, int) override {
        spare_.push_back(row);
        // The list must not destroy the row, because `spare_` still points to it and CreateItem
        // will return it.
        return false;
    }

private:
    std::vector<Control*> spare_;
};

void MeasureLists(Runtime& runtime) {
    GrowthTable table("rows", {"at rest µs", "gliding µs", "reset µs"});
    for (const int count : {100, 10'000, 100'000}) {
        auto* list = Node::Create("List")->Add<ManyRows>();
        list->count = count;
        list->DesignSize = {300, 600};
        list->Layout(nullptr);
        const double rest = Benchmark::MicrosecondsPerCall([&](int) { list->Layout(nullptr); });
        const double gliding = Benchmark::MicrosecondsPerCall([&](int i) {
            // Moves on by 40 a call, less than the 56 of a row, and goes back to the top after
            // count - 20 calls. With 100 rows the position runs from 0 to 3,160, within the 5,600
            // of the content. The count must be above 20, or the remainder has no valid divisor.
            list->ScrollToPos(static_cast<float>(i % (count - 20)) * 40, false, false);
            list->Layout(nullptr);
        });
        const double reset = Benchmark::MicrosecondsPerCall([&](int) {
            list->ResetContent();
            list->Layout(nullptr);
        });
        table.AddRow(count, {rest, gliding, reset});
        const size_t before = Benchmark::Allocations();
        for (int i = 0; i < 100; ++i)
            list->Layout(nullptr);
        // A line appears only if layouts at rest allocate at all.
        if (const size_t taken = Benchmark::Allocations() - before)
            fmt::print("  {} allocations in 100 layouts at rest\n", taken);
        DestroyNow(list->GetNode());
        runtime.Step();
    }
}

const Benchmark::Group Toolkit("toolkit", "layout, texts, lists and fingers of the interface", [] {
    Options options;
    options.frameTime = 0.02;
    Runtime runtime(options);
    runtime.Step();
    MeasureLayouts(runtime);
    MeasureTexts();
    MeasureLists(runtime);
    fmt::print("\n");
    MeasureHits(runtime);
    MeasurePanel(runtime);
    MeasureDemo(runtime);
});

}  // namespace
