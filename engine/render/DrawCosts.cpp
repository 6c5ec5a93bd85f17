/*
 * Sums processor time by shader and drawn thing while measuring is on. A Scope reads the clock
 * before and after a draw and adds the difference under its name; End divides the sums by the
 * frames since Begin and prints them.
 */
#include "engine/render/DrawCosts.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <map>
#include <vector>

#include "engine/render/CardState.h"
#include "engine/render/Graphics.h"
#include "engine/render/SeenFrames.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Script.h"
#include "engine/runtime/Time.h"

namespace Engine::DrawCosts {

namespace {

constexpr double Smallest = 0.3;  // Milliseconds; what costs less isn't printed.

int& first = Application::PerRun<int>(-1);  // Frame in which measuring began
auto& sums = Application::PerRun<std::map<std::string, double>>();

// Milliseconds of all cores, once the card has done everything.
double BusyTime() {
    // Work still queued would otherwise be counted for whatever is measured next.
    if (Graphics::HasContext())
        glFinish();
    return double(std::clock()) * 1000 / CLOCKS_PER_SEC;
}

const ScriptCommand Measure("measure FRAMES", [](const ScriptValues& values) -> ScriptAction {
    constexpr int MeasuredSingly = 10;
    const int whole = values.Whole("FRAMES");
    // With FRAMES at 60, call 0 reads the clock, call 60 prints the mean and begins single
    // measuring, and call 70 ends it and returns true. The whole frames come first because waiting
    // after each draw would distort them.
    return [whole, frame = 0, start = 0.0]() mutable {
        SeenFrames::Show();
        if (frame == 0)
            start = BusyTime();
        if (frame == whole) {
            fmt::print("frame: {:.1f} ms of all cores\n", (BusyTime() - start) / whole);
            Begin();
        }
        if (frame == whole + MeasuredSingly)
            End();
        return frame++ == whole + MeasuredSingly;
    };
});

}  // namespace

void Begin() {
    sums.clear();
    first = Time::FrameCount();
}

void End() {
    // At least 1, so that ending in the frame of the beginning doesn't divide by zero.
    const int frames = std::max(1, Time::FrameCount() - first);
    first = -1;
    std::vector<std::pair<double, std::string>> rows;
    for (const auto& [name, sum] : sums)
        rows.emplace_back(sum / frames, name);
    std::ranges::sort(rows, std::greater());
    for (const auto& [cost, name] : rows) {
        // A sum of 2.5 ms over 10 frames gives 0.25 and is left out.
        if (cost >= Smallest)
            fmt::print("{:8.2f} ms  {}\n", cost, name);
    }
    std::fflush(stdout);
}

Scope::Scope(const Material& material, const std::string& what) {
    if (first < 0 || !material.GetShader())
        return;
    name_ = material.GetShader()->Name() + ", " + what;
    start_ = BusyTime();
}

Scope::~Scope() {
    // Draws with the same name add up in one row.
    if (!name_.empty())
        sums[name_] += BusyTime() - start_;
}

}  // namespace Engine::DrawCosts
