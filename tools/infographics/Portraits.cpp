/*
 * Takes photographs and hands them out. Bodies go through PNG files in the folder and are read
 * when first asked for; craft are kept in memory only. TakeBodies must therefore come before Of,
 * unless the file is there already, and TakeCraft before OfCraft. ViewOf serves both sides: its
 * fill shapes a picture when it is taken and describes it when it is read, so a changed view needs
 * Forget before the next TakeBodies.
 */
#include "tools/infographics/Portraits.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>
#include <sstream>

#include "engine/render/Texture2D.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Runtime.h"
#include "tools/craft/ModelFile.h"
#include "tools/craft/Studio.h"
#include "tools/skypicture/Request.h"
#include "tools/skypicture/Shot.h"

namespace Corvane::Infographics {

namespace fs = std::filesystem;

namespace {

struct View {
    std::string options;
    double fill = 0.98;
    bool isRound = true;
    double flatness = 1;
};

/// From where a body is recognised at once.
View ViewOf(const std::string& tag) {
    // Saturn's globe takes 0.42 of the picture, so rings of 2.25 radii take 0.945 and still fit.
    static const std::map<std::string, View> views{
        {"Sun", {"--above 220,8", 0.95, true}},
        {"Earth", {"--date 2024-06-21T13:20 --over 5,22"}},
        {"Moon", {"--date 2024-02-24T12:30 --from Earth"}},
        {"Mars", {"--date 2023-07-12T00:00 --over 295,-5 --noon"}},
        {"Saturn", {"--date 2017-10-15T00:00 --from Sun", 0.42, false, 0.902}},
        {"Pluto", {"--over 180,20 --noon"}},
        {"Jupiter", {"--over 350,-10 --noon", 0.98, true, 0.935}}};
    static const std::set<std::string> Uneven{"Phobos",  "Deimos",  "Hyperion",
                                              "Proteus", "Larissa", "Nereid"};
    const auto view = views.find(tag);
    if (view != views.end())
        return view->second;
    // Uneven bodies don't count as a disc and get more room around them, with a fill of 0.7
    // instead of 0.98.
    return Uneven.contains(tag) ? View{"--from-sun 30,15", 0.7, false} : View{"--from Sun"};
}

/// Where something is: pixels, rows from below.
struct Frame {
    int left, bottom, right, top;  // the last two behind it
};

Frame FrameOf(const Engine::Texture2D& picture) {
    const auto pixels = picture.GetPixels();
    // Starts inside out, so that the first visible pixel sets all four sides: one at (5, 7) gives
    // {5, 7, 6, 8}. Alpha up to 40 counts as empty, and a picture with nothing above that stays
    // inside out.
    Frame frame{picture.Width(), picture.Height(), 0, 0};
    for (int y = 0; y < picture.Height(); ++y)
        for (int x = 0; x < picture.Width(); ++x)
            if (pixels[size_t(y) * picture.Width() + x].a > 40)
                frame = {std::min(frame.left, x), std::min(frame.bottom, y),
                         std::max(frame.right, x + 1), std::max(frame.top, y + 1)};
    return frame;
}

// Weighted by alpha, so that empty surroundings add nothing. The sums compare only between
// pictures of the same size.
double LightOf(const Engine::Texture2D& picture) {
    double sum = 0;
    for (const Engine::Color32& pixel : picture.GetPixels())
        sum += double(pixel.r + pixel.g + pixel.b) * pixel.a;
    return sum;
}

/// From its front's left, unless the panels show their dark backs or edges there.
Engine::Ref<Engine::Texture2D> TakeBest(Corvane::Craft::Studio& studio, const std::string& bundle,
                                        float front) {
    constexpr float Above = 14, Usual = 35;
    constexpr double Better = 1.3;
    auto best = studio.Take(bundle, front + Usual, Above);
    // Each view has to beat the best so far by 30%, not the first one: a second change needs more
    // than 1.69 times the light of the usual view.
    for (const float aside : {-35.f, 10.f, 70.f, 145.f, 215.f})
        if (const auto other = studio.Take(bundle, front + aside, Above);
            LightOf(*other) > Better * LightOf(*best))
            best = other;
    return best;
}

Engine::Ref<Engine::Texture2D> Cut(const Engine::Texture2D& picture, const Frame& frame) {
    const auto from = picture.GetPixels();
    std::vector<Engine::Color32> pixels;
    for (int y = frame.bottom; y < frame.top; ++y)
        for (int x = frame.left; x < frame.right; ++x)
            pixels.push_back(from[size_t(y) * picture.Width() + x]);
    auto cut = Engine::Make<Engine::Texture2D>(frame.right - frame.left, frame.top - frame.bottom,
                                               Engine::TextureFormat::RGBA32, false);
    cut->SetPixels(pixels);
    return cut;
}

/// Metres from the middle of a model to its farthest corner: that fills the studio's picture.
double ReachOf(const Corvane::Craft::Model& model) {
    // A distance from the centre, not a width, so it holds for whichever angle TakeBest picks.
    float reach = 0;
    for (const auto& corner : model.solid.corners)
        reach = std::max(reach, (corner.position - model.centre).Length());
    return reach;
}

}  // namespace

void Portraits::TakeBodies(const std::vector<std::string>& tags) {
    fs::create_directories(folder_);
    for (const std::string& tag : tags) {
        // Pictures already taken stay, so after an error the next run goes on with the rest.
        if (fs::exists(FileOf(tag)))
            continue;
        const View view = ViewOf(tag);
        std::istringstream options(view.options);
        std::vector<std::string> words{tag,
                                       "--size",
                                       "480x480",
                                       "--fill",
                                       fmt::format("{}", view.fill),
                                       "--out",
                                       FileOf(tag).string()};
        for (std::string word; options >> word;)
            words.push_back(word);
        if (TakePicture(Request::Parse(words)) != 0)
            throw std::runtime_error("no picture of " + tag);
    }
}

void Portraits::TakeCraft(const std::vector<Figures::Craft>& craft) {
    fs::create_directories(folder_);
    Engine::Options options;
    options.display = Engine::DisplayMode::Offscreen;
    options.size = {64, 64};
    options.offline = options.silent = true;
    // Declared before the studio, so it is destroyed after it.
    Engine::Runtime runtime(options);
    runtime.Step();
    constexpr int Side = 480;
    Corvane::Craft::Studio studio(Side, true);
    Corvane::Craft::ModelFiles models("content/models");
    for (const Figures::Craft& each : craft) {
        const auto& model = models.Get(each.model);
        // Without a slash, find gives npos, and npos + 1 is 0, so the whole name stays.
        const std::string name = each.model.substr(each.model.find('/') + 1);
        const auto picture =
            TakeBest(studio, "Missions/Template/" + name, model.turn.EulerAngles().y);
        const Frame frame = FrameOf(*picture);
        // Metres per pixel: a reach of 2.4 m spreads 4.8 m over 480 pixels, 0.01 m each, so a
        // frame 300 pixels wide is 3 m.
        const double metres = 2 * ReachOf(model) / Side;
        craft_[each.tag] = {Cut(*picture, frame)->EncodePng(), metres * (frame.right - frame.left),
                            metres * (frame.top - frame.bottom)};
    }
}

const Portraits::Body& Portraits::Of(const std::string& tag) {
    const auto known = bodies_.find(tag);
    if (known != bodies_.end())
        return known->second;
    const View view = ViewOf(tag);
    // Read once and kept. A std::map doesn't move its entries, so references handed out stay valid
    // when others are added.
    return bodies_[tag] = {Engine::Files::Read(FileOf(tag)), view.fill, view.isRound,
                           view.flatness};
}

const Portraits::Craft& Portraits::OfCraft(const std::string& tag) {
    return craft_.at(tag);
}

}  // namespace Corvane::Infographics
