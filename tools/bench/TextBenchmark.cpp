/*
 * Measures text at three levels: single layouts of growing length, a thousand text meshes in a
 * running scene, and the first use of many new characters of a font. All three share one
 * off-screen runtime with an orthographic camera. Layouts and meshes are averaged over many calls
 * with texts that change from call to call, while new characters can be timed only once.
 */
#include <fmt/format.h>

#include "engine/assets/Resources.h"
#include "engine/render/Camera.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "engine/text/CodePoints.h"
#include "engine/text/TextMesh.h"
#include "tools/bench/Benchmark.h"

using namespace Engine;

namespace {

/// Words of all kinds; `salt` makes each text new, so that no earlier layout answers.
std::string TextOf(int characters, int salt) {
    static constexpr std::string_view Words[] = {"Mars",   "and",    "Jupiter",  "火星",
                                                 "Юпитер", "(2026)", "aphelion", "füllő"};
    std::string text = std::to_string(salt);
    // Counts code points with the space before each word, not bytes, and leaves out the salt. It
    // stops after the word that reaches the goal: for 10 characters the lengths are 5, 9 and 17,
    // which gives "0 Mars and Jupiter" with salt 0.
    for (int i = 0, length = 0; length < characters; ++i) {
        const std::string_view word = Words[i % std::size(Words)];
        text += ' ';
        text += word;
        length += static_cast<int>(Text::ToCodePoints(word).size()) + 1;
    }
    return text;
}

double TimeLayouts(int characters, TextStyle style) {
    return Benchmark::MicrosecondsPerCall([&](int i) {
        // The call number is the salt. Building the text is part of the figure.
        const TextLayout layout(TextOf(characters, i), style);
        float sum = 0;
        // There is one more cursor position than characters, the one after the last, hence `<=`.
        for (int c = 0; c <= layout.Length(); ++c)
            sum += layout.Cursor(c).x;
        // Uses the sum, so that the compiler can't drop the loop whose result nobody needs.
        Benchmark::Keep(sum);
    });
}

void MeasureLayouts() {
    fmt::print("{:<12} {:>10} {:>8} {:>14} {:>8}\n", "characters", "layout µs", "factor",
               "with wraps µs", "factor");
    TextStyle style;
    style.Font = Resources::Load<Font>("Fonts/Sans");
    double plainBefore = 0, wrappedBefore = 0;
    for (const int characters : {100, 1'000, 10'000}) {
        style.WordWrap = false;
        style.FixedWidth = 0;
        const double plain = TimeLayouts(characters, style);
        style.WordWrap = true;
        style.FixedWidth = 400;
        const double wrapped = TimeLayouts(characters, style);
        // Each row has ten times the characters of the one before, so a factor near 10 means that
        // time grows in proportion and one near 100 that it grows with the square. The first row
        // has nothing to compare with and stays blank.
        const auto factor = [](double now, double before) {
            return before > 0 ? fmt::format("{:.1f}", now / before) : "";
        };
        fmt::print("{:<12} {:>10.1f} {:>8} {:>14.1f} {:>8}\n", characters, plain,
                   factor(plain, plainBefore), wrapped, factor(wrapped, wrappedBefore));
        plainBefore = plain;
        wrappedBefore = wrapped;
    }
}

void MeasureMeshes(Runtime& runtime) {
    constexpr int Count = 1'000;
    // Has to be measured before the texts exist, as they stay in the scene from here on.
    const double empty = Benchmark::MicrosecondsPerCall([&](int) { runtime.Step(); });
    std::vector<TextMesh*> texts;
    for (int i = 0; i < Count; ++i) {
        auto* text = Node::Create("Text")->Add<TextMesh>();
        text->SetFont(Resources::Load<Font>("Fonts/Sans"));
        text->SetText(fmt::format("Object {}", i));
        texts.push_back(text);
    }
    const double unchanged = Benchmark::MicrosecondsPerCall([&](int) { TextMesh::UpdateAll(); });
    const double drawn = Benchmark::MicrosecondsPerCall([&](int) { runtime.Step(); });
    const double recolored = Benchmark::MicrosecondsPerCall([&](int call) {
        for (TextMesh* text : texts)
            text->SetColor({1, 1, 1, static_cast<float>(call % 100) / 100});
        TextMesh::UpdateAll();
    });
    const double changed = Benchmark::MicrosecondsPerCall([&](int call) {
        for (int i = 0; i < Count; ++i)
            texts[i]->SetText(fmt::format("Object {}", call * Count + i));
        TextMesh::UpdateAll();
    });
    fmt::print("\n1,000 text meshes                           µs a frame\n");
    fmt::print("{:<42} {:>11.1f}\n", "a frame without them", empty);
    fmt::print("{:<42} {:>11.1f}\n", "a frame with them, drawing included", drawn);
    fmt::print("{:<42} {:>11.1f}\n", "their own work, nothing changed", unchanged);
    fmt::print("{:<42} {:>11.1f}\n", "their own work, all change colour", recolored);
    fmt::print("{:<42} {:>11.1f}\n", "their own work, all change text", changed);
}

void MeasureNewCharacters() {
    constexpr char32_t FirstHan = 0x4E00;
    constexpr int Count = 2'000;
    std::u32string characters;
    // Runs through consecutive code points, from U+4E00 to U+55CF.
    for (int i = 0; i < Count; ++i)
        characters += FirstHan + i;
    const std::string text = Text::FromCodePoints(characters);
    const Ref<Font> font = Resources::Load<Font>("Fonts/Sans");
    // Each size is new once.
    const auto begin = std::chrono::steady_clock::now();
    // Timed by hand and only once, because a second request for the same characters and size would
    // find them ready. The time includes sending the glyphs.
    font->RequestCharacters(text, 24);
    Font::SendGlyphs();
    const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - begin;
    fmt::print("\nfirst use of 2,000 Han characters: {:.1f} ms, {:.1f} µs each\n", time.count(),
               time.count() * 1000 / Count);
}

const Benchmark::Group Texts("text", "layouts, text meshes and first use of characters", [] {
    Options options;
    options.display = DisplayMode::Offscreen;
    options.frameTime = 0.02;
    Runtime runtime(options);
    // Without a camera the frames in MeasureMeshes would have nothing to draw the texts with.
    Node::Create("Camera")->Add<Camera>()->SetOrthographic(true);
    MeasureLayouts();
    MeasureMeshes(runtime);
    MeasureNewCharacters();
});

}  // namespace
