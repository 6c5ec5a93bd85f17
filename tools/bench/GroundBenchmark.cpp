/*
 * Measures what the Moon's tiles and names cost close above the ground, in time per frame and in
 * memory. Each measurement builds its own MoonFromNear, whose constructor starts a runtime, fills
 * the solar objects and prepares a picture of the Moon. ShowGround then brings in the tiles, and
 * the figures come from FrameTime, from FrameTimes or from a walk through the tile layers.
 * FrameTime steps the current runtime, so it needs a MoonFromNear that is still alive.
 */
#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "engine/runtime/FrameTimes.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "sky/model/Objects.h"
#include "sky/render/atlas/AtlasProvider.h"
#include "sky/render/atlas/AtlasSurface.h"
#include "sky/render/atlas/NameMesh.h"
#include "sky/render/hires/HDSurface.h"
#include "sky/render/hires/Obj6.h"
#include "sky/studio/BodyPicture.h"
#include "tools/bench/Benchmark.h"

using namespace Corvane::Sky;

namespace {

constexpr double JD = 2461126.5;
constexpr double Nearest = 1.55;  // radii, where the wheel ends

Engine::Options OptionsFor(Engine::DisplayMode display) {
    Engine::Options options;
    options.display = display;
    options.size = {1920, 1080};
    options.frameTime = 1.0 / 60;
    options.quality = 10;
    options.offline = options.silent = true;
    return options;
}

/// The Moon from as near as people come, in a layer of its own.
struct MoonFromNear {
    explicit MoonFromNear(Engine::DisplayMode display) : runtime(OptionsFor(display)) {
        Objects::Instance().FillSolarObjects();
        scene = std::make_unique<BodyPicture>(*Objects::moon(), JD);
        Stand(-20);
        scene->Prepare();
    }
    void Stand(double longitude) {
        SolarObject& moon = *Objects::moon();
        scene->LookFrom(Standpoint::Above(moon, JD, {longitude, 10}),
                        Nearest * scene->Viewer().SurfaceRadius(moon));
    }
    // Relies on the body's "HD" surface being an HDSurface: the cast is to a reference and throws
    // std::bad_cast for another type.
    const HiRes::Obj6& Tiles() const {
        const BaseBody& body = *scene->BodyNode().surfaceBody;
        return *dynamic_cast<HDSurface&>(*body.GetSurface("HD")).Tiles();
    }

    // Declared before the scene, so it is built first and destroyed last; the scene is made and
    // prepared while the runtime exists.
    Engine::Runtime runtime;
    std::unique_ptr<BodyPicture> scene;
};

double FrameTime() {
    constexpr int Frames = 40;
    return Benchmark::Milliseconds([] {
               for (int i = 0; i < Frames; ++i)
                   Engine::Runtime::Current()->Step();
           }) /
           Frames;
}

void PrintAlive(const char* when, const HiRes::Obj6& tiles) {
    size_t count = 0;
    std::set<const Engine::Texture2D*> pictures;
    double bytes = 0;
    for (const HiRes::Obj6Layer* layer : tiles.layers) {
        for (const auto& tile : layer->tileManager->Active()) {
            ++count;
            // Tiles may share a texture. The set lets each count once, at three bytes a pixel: a
            // picture of 512 × 512 adds 786,432 bytes, or 0.8 MB, however many tiles show it.
            for (const auto& shown : tile->texList)
                if (shown && shown->tex && pictures.insert(shown->tex.Get()).second)
                    bytes += 3.0 * shown->tex->Width() * shown->tex->Height();
        }
    }
    fmt::print("  {:<40}{:>6} tiles, {:>5} pictures, {:>6.1f} MB\n", when, count, pictures.size(),
               bytes / 1e6);
}

void CompareFrames() {
    const MoonFromNear moon(Engine::DisplayMode::Offscreen);
    // The order matters: the globe is timed before ShowGround brings the tiles, then tiles with
    // names, then tiles alone once the Atlas node is off. With 4 ms for the globe and 6 ms for the
    // tiles, the ratio printed is 1.50.
    const double globe = FrameTime();
    const double arrival = Benchmark::Milliseconds([&] { moon.scene->ShowGround(); });
    const double all = FrameTime();
    moon.scene->BodyNode().surfaceBody->GetSurface("Atlas")->GetNode()->SetActive(false);
    const double tiles = FrameTime();
    fmt::print(
        "a frame over the Moon, 1920 × 1080: globe {:.1f} ms, tiles {:.1f} ms, ratio {:.2f}; "
        "with names {:.1f} ms, ratio {:.2f}\n",
        globe, tiles, tiles / globe, all, all / globe);
    fmt::print("from arrival to the last tile: {:.1f} s\n", arrival / 1000);
}

/// Two minutes at 60 frames a second, once round.
void FlyRound() {
    MoonFromNear moon(Engine::DisplayMode::None);
    moon.scene->ShowGround();
    PrintAlive("at rest", moon.Tiles());
    constexpr int Frames = 7200;
    double longest = 0, all = 0;
    // This result is dropped, so that what was recorded while the scene was set up stays out of
    // the first step's time.
    Engine::FrameTimes::Take();
    for (int i = 0; i < Frames; ++i) {
        // Each frame goes on by 360 / 7200 = 0.05 degrees. The last one stands at 339.95, and
        // Stand(-20) after the loop closes the circle.
        moon.Stand(-20 + 360.0 * i / Frames);
        moon.runtime.Step();
        const double step = Engine::FrameTimes::Take()[Engine::FrameTimes::Routines];
        longest = std::max(longest, step);
        all += step;
    }
    PrintAlive("after a way round in two minutes", moon.Tiles());
    moon.Stand(-20);
    moon.scene->ShowGround();
    PrintAlive("at rest again", moon.Tiles());
    fmt::print("steps of the tile routine: mean {:.2f} ms, longest {:.2f} ms\n",
               1000 * all / Frames, 1000 * longest);
}

/// What a frame with names adds on the processor, and a name that appears.
void ChooseNames() {
    MoonFromNear moon(Engine::DisplayMode::None);
    moon.scene->ShowGround();
    auto& names =
        dynamic_cast<AtlasSurface&>(*moon.scene->BodyNode().surfaceBody->GetSurface("Atlas"));
    // A copy, so the meshes and the count printed at the end don't hang on the provider's current
    // atlas, which is loaded anew below.
    const PlanetAtlas atlas = *AtlasProvider::Instance().CurrentAtlas();
    const size_t shown = names.ShownNames().size();
    const double frame = Benchmark::MicrosecondsPerCall([&](int) { names.UpdateTransformation(); });
    // The index wraps round at the number of features, so there may be more calls than names.
    const double mesh = Benchmark::MicrosecondsPerCall([&](int i) {
        NameMesh::Make(atlas.GetFeatureDataByIndex(i % atlas.FeatureDataCount()), names.font,
                       names.fontSize);
    });
    const double arrival = Benchmark::Milliseconds([&] {
        AtlasProvider::Instance().LoadAtlasFor(*Objects::moon());
        names.Init(names.baseBody);
    });
    fmt::print(
        "{} names: choosing and joining {} of them {:.0f} µs a frame, a label's mesh {:.0f} "
        "µs, loading {:.1f} ms\n",
        atlas.FeatureDataCount(), shown, frame, mesh, arrival);
}

void Run() {
    CompareFrames();
    ChooseNames();
    FlyRound();
}

const Benchmark::Group Ground("ground", "tiles and names of the Moon: frames, steps, memory", Run);

}  // namespace
