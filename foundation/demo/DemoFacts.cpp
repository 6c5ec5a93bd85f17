/*
 * Collects device, scale, inset and version facts into one text. With a graphics context the text
 * goes to the label and is rebuilt when the window changes size. Without one it is printed once at
 * the start, together with a measurement of how many calls a spline needs.
 */
#include "foundation/demo/DemoFacts.h"

#include <fmt/format.h>

#include <cmath>
#include <cstdio>

#include "engine/render/Graphics.h"
#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "foundation/demo/DemoLabel.h"
#include "foundation/device/Device.h"
#include "foundation/device/SafeZones.h"
#include "foundation/device/Versions.h"
#include "foundation/motion/SplineD.h"

namespace Corvane {

ENGINE_REGISTER(DemoFacts, "Corvane.DemoFacts")

void DemoFacts::Describe(Engine::ClassBuilder<DemoFacts>&) {}

namespace {

std::string Facts() {
    // The left figure is computed afresh, while the right one is stored for the run, so after a
    // resize only the left one can change.
    const auto scale = [](int type) {
        return fmt::format("{:.4f} → {}", Utils::pixelScale()[static_cast<size_t>(type)],
                           Utils::PixelScale(type));
    };
    const Insets insets = SafeZones::GetInterfaceSafeZoneInsets();
    return Device::GetDeviceDescription() +
           fmt::format(
               "Pixel scales: {} and {}\n"
               "Safe insets: left {:.2f}, right {:.2f}, top {:.2f}, bottom {:.2f}\n"
               "Version {}, {}",
               scale(Utils::SmallScale), scale(Utils::BigScale), insets.left, insets.right,
               insets.top, insets.bottom, Versions::Version().ToString(),
               Versions::IsNewVersionLaunch() ? "started for the first time" : "started before");
}

/// A body on a circle, asked for 10,000 dates in a row.
std::string MeasureSpline() {
    const auto circle = [](double days) {
        return MathLib::Vector3D{std::cos(days), 0.3, std::sin(days)};
    };
    int calls = 0;
    MathLib::SplineD spline;
    // Counting here shows how often the spline asks for a real position instead of answering from
    // what it has. The spline holds references to locals, so it must not outlive this function.
    spline.CalcVal = [&](double days) {
        ++calls;
        return circle(days);
    };
    spline.SetRegular(true);
    spline.SetStep(0.1);
    spline.SetHashLimit(1000);
    constexpr int Queries = 10000;
    double largest = 0;
    for (int i = 0; i < Queries; ++i) {
        // The dates run from 0 to 9.999 in steps of 0.001, which puts 100 queries into each spline
        // step of 0.1.
        const double days = i * 0.001;
        // The circle has radius 1, so this distance is already in radii.
        largest =
            std::max(largest, MathLib::Vector3D::Distance(spline.GetValue(days), circle(days)));
    }
    return fmt::format("Spline: {} positions from {} calls, largest error {:.1e} radii", Queries,
                       calls, largest);
}

}  // namespace

void DemoFacts::OnStart() {
    if (Engine::Graphics::HasContext())
        return;
    fmt::print("{}\n{}\n", Facts(), MeasureSpline());
    // Output to a pipe or file is buffered, and the flush brings the lines out at once.
    std::fflush(stdout);
}

void DemoFacts::OnFrame() {
    const Engine::Vector2 screen{static_cast<float>(Engine::Screen::Width()),
                                 static_cast<float>(Engine::Screen::Height())};
    if (screen == screen_)
        return;
    // Remembering the size keeps the text from being built again in every frame.
    screen_ = screen;
    GetNode()->Get<DemoLabel>()->Text = Facts();
}

}  // namespace Corvane
