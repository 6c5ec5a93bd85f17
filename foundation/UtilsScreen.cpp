/*
 * Derives how large the interface is drawn from the screen's density and short side. Two formulas
 * give an exact small and big scale. NotRoundedPixelScale keeps the first exact result of each
 * type for the run, and PixelScale keeps the supported step nearest to it, so later screen changes
 * have no effect on either until ResetPixelScale. The editor functions look the screen up in a
 * table and fall back on the formulas.
 */
#include <fmt/format.h>

#include <algorithm>
#include <optional>

#include "engine/bridge/Bridge.h"
#include "engine/core/Log.h"
#include "engine/culture/Culture.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Screen.h"
#include "foundation/Utils.h"
#include "foundation/device/Device.h"

namespace Utils {

namespace {

constexpr std::array SupportedScales{1.0f, 1.5f, 2.0f, 3.0f, 4.0f};

struct Scales {
    std::array<std::optional<float>, 2> notRounded;
    std::array<std::optional<float>, 2> rounded;
};

Scales& Known() {
    static auto& scales = Engine::Application::PerRun<Scales>();
    return scales;
}

float ShortSide() {
    return static_cast<float>(std::min(Engine::Screen::Width(), Engine::Screen::Height()));
}

/// Three parts density, relative to 132 dots per inch, and one part size, relative to 768 pixels.
float ComputeSmallScale() {
    const float dpi = DeviceDPI();
    if (dpi == 0)
        return 1;
    // With 264 dots per inch and a short side of 1536 pixels this is 2 * 3 * 0.25 + 2 * 0.25 = 2.
    return ((dpi / 132) * 3) * 0.25f + (ShortSide() / 768) * 0.25f;
}

/// 24 points measure 0.375 cm on a short side of 4.987 cm, and a little more on larger screens.
float ComputeBigScale() {
    const float dpi = DeviceDPI();
    if (dpi == 0)
        return 1.5f;
    // 640 pixels at 326 dots per inch are about 4.987 cm, so the 24 points take 0.375 cm, or 48.1
    // pixels, and the scale is about 2.005.
    return dpi * ((((ShortSide() / dpi) * 2.54f - 4.987f) * 0.024512308f + 0.375f) / 2.54f) / 24;
}

std::string Figure(float value) {
    return Engine::Culture::Current().FormatNumber(value);
}

}  // namespace

float DeviceDPI() {
    return Corvane::Device::dpi();
}

std::array<float, 2> pixelScale() {
    return {ComputeSmallScale(), ComputeBigScale()};
}

float NotRoundedPixelScale(int type) {
    // `at` throws for a type other than 0 or 1, which also guards the unchecked index below.
    std::optional<float>& scale = Known().notRounded.at(type);
    if (!scale)
        scale = pixelScale()[type];
    return *scale;
}

float RoundPixelScale(int type) {
    const float scale = NotRoundedPixelScale(type);
    float nearest = SupportedScales[0];
    // This is the ratio to the first step, 1. A scale below 1 starts under every possible ratio,
    // so it stays at 1.
    float bestRatio = scale;
    for (const float supported : SupportedScales) {
        // Steps are compared by ratio, not by difference: 2.45 goes to 3 (ratio 1.224) rather than
        // to 2 (ratio 1.225), although 2 is closer by subtraction.
        const float ratio = std::max(scale, supported) / std::min(scale, supported);
        if (bestRatio > ratio) {
            nearest = supported;
            bestRatio = ratio;
        }
    }
    return nearest;
}

float PixelScale(int type) {
    std::optional<float>& scale = Known().rounded.at(type);
    if (!scale) {
        scale = RoundPixelScale(type);
        Engine::Log::Info(fmt::format("roundedPixelScale({}):{}", type, Figure(*scale)));
    }
    return *scale;
}

void ResetPixelScale() {
    // Both arrays have to go together, since a rounded scale is made from the stored exact one.
    Known() = {};
}

void PrintPixelScale() {
    const auto [small, big] = pixelScale();
    const std::string model = Corvane::Device::Model();
    const float size = Engine::Screen::Dpi() == 0 ? -1 : ShortSide() / DeviceDPI();
    Engine::Log::Info(fmt::format(
        "PIXEL SCALES FOR {} are {} and {}\nRounded PIXEL SCALES FOR {} are {} and {}\n"
        "Screen DPI = {}, Device DPI = {}, Screen size = {}\nIs tablet = {}, tablet value = {}",
        model, Figure(small), Figure(big), model, Figure(RoundPixelScale(SmallScale)),
        Figure(RoundPixelScale(BigScale)), Figure(Engine::Screen::Dpi()), Figure(DeviceDPI()),
        Figure(ShortSide()), Corvane::Device::IsTablet() ? "True" : "False", Figure(size)));
}

float EditorPixelScale() {
    struct KnownScreen {
        int longSide;
        int shortSide;
        float scale;
    };
    constexpr KnownScreen Screens[] = {{480, 320, 1},     {960, 640, 2},   {1136, 640, 2},
                                       {1024, 768, 1.5f}, {1334, 750, 2},  {1792, 828, 2},
                                       {1920, 1080, 3},   {2048, 1536, 3}, {2208, 1242, 3},
                                       {2688, 1242, 3},   {2436, 1125, 3}, {3072, 2048, 4}};
    // The braces matter: this form of minmax returns copies, while the one with two arguments
    // would return references to temporaries. Sorting lets portrait and landscape match the same
    // row.
    const auto [shorter, longer] = std::minmax({Engine::Screen::Width(), Engine::Screen::Height()});
    for (const KnownScreen& screen : Screens) {
        if (screen.longSide == longer && screen.shortSide == shorter)
            return screen.scale;
    }
    // Zero means an unknown screen and sends both callers to their formulas.
    return 0;
}

float EditorPixelScaleSmall() {
    const float exact = EditorPixelScale();
    return exact != 0 ? exact : ComputeSmallScale();
}

float EditorPixelScaleBig() {
    const float exact = EditorPixelScale();
    return exact != 0 ? exact : ComputeBigScale();
}

bool autorotateActive() {
    return Engine::Bridge::Current().RotationLock().AutorotateSetting() == 1;
}

}  // namespace Utils
