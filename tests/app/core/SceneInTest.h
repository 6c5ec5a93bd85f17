/*
 * Starts the engine with settings that don't depend on the machine, loads the main scene and lets
 * tests drive it frame by frame. The constructor's order matters: texts and scene come first, then
 * the caller's setup, and at last one frame, so tests that count frames start at 1 and not at 0.
 * Time passes when runtime.Step is called, be it through Frames, Arrive or Drag. The helpers reach
 * the scene through static members of SkyCore, so they speak of the scene that was loaded last.
 */
#pragma once

#include <functional>
#include <numbers>
#include <stdexcept>
#include <string>

#include "app/core/camera/CameraManager.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/state/States.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "engine/assets/Scenes.h"
#include "engine/input/InputState.h"
#include "engine/runtime/Runtime.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"
#include "sky/model/TimeManager.h"
#include "ui/texts/Localization.h"

namespace Corvane::Kelvara2 {

/// The main scene with the shipped catalogue, without pictures, at 50 frames a second.
struct SceneInTest {
    SceneInTest() : SceneInTest([] {}) {}
    /// `setUp` runs before the scene comes to life.
    explicit SceneInTest(const std::function<void()>& setUp,
                         const Engine::Options& options = Options())
        : runtime(options) {
        Localization::Install();
        Engine::Scenes::Load("Main");
        States::shouldShowTutorial = false;
        setUp();
        Frames(1);
    }

    // Clock, time zone, language and window are set to constants, and the network is off, so that
    // numbers worked out by hand hold on any machine.
    static Engine::Options Options() {
        Engine::Options options;
        options.size = {1280, 720};
        options.frameTime = 0.02;
        options.now = Engine::DateTime(2026, 3, 1, 12, 0, 0);
        options.timeZone = "UTC";
        options.locale = "en_US";
        options.quality = 8;
        options.offline = true;
        return options;
    }

    void Frames(int count) {
        for (int i = 0; i < count; ++i)
            runtime.Step();
    }
    /// How many frames a flight took.
    int Arrive() {
        // Gives up after 3000 frames, a minute of scene time, so a flight without end can't hang a
        // test. One more frame follows the flight and isn't counted; without a flight the result
        // is 0.
        int frames = 0;
        while (Camera().Flying() && ++frames < 3000)
            runtime.Step();
        runtime.Step();
        return frames;
    }
    /// Until the flight that opens the program has brought the camera to the Sun
    void Open() { Frames(504); }
    // One event a frame: a press, equal moves and a release. A way of 100 pixels in 10 frames
    // moves the finger by 10 pixels at a time and takes 12 frames in all.
    void Drag(Engine::Vector2 from, Engine::Vector2 way, int frames) {
        using namespace Engine::InputEvents;
        const auto report = [this](const Any& event) {
            Engine::InputState::Current().Add(event);
            runtime.Step();
        };
        report(FingerPressed{1, from});
        for (int i = 1; i <= frames; ++i)
            report(FingerMoved{1, from + way * (float(i) / float(frames))});
        report(FingerReleased{1, from + way});
    }

    static CameraManager& Camera() { return *SkyCore::skyViewer->cameraManager; }
    static SkyViewerScript& Viewer() { return *SkyCore::skyViewer; }
    static SelectionScript& Selection() { return *SkyCore::selection; }
    static Sky::SolarObject& Body(std::string_view tag) {
        Sky::SolarObject* body = Sky::Objects::Instance().SolarObjectByTag(tag);
        if (!body)
            throw std::runtime_error("no body has the tag " + std::string(tag));
        return *body;
    }
    static void Select(std::string_view tag) { Selection().SetSelectedObject(&Body(tag)); }
    /// False when nothing is there.
    static bool Tap(std::string_view tag) {
        // The point is measured from the middle of the window, a click from its corner. The 640
        // and 360 added are half of 1280 by 720, so this works at that size alone.
        const MathLib::Vector3D p =
            Viewer().WorldToScreenCenteredPoint(Body(tag).position - Viewer().Position());
        return p.z > 0 &&
               Selection().Click({static_cast<float>(p.x) + 640, static_cast<float>(p.y) + 360});
    }
    /// Looks down on the followed body's system.
    static void LookFromNorth(double distance) {
        Camera().FixCamera(
            distance,
            MathLib::QuaternionD::AngleAxis(std::numbers::pi / 2, MathLib::Vector3D::right), true);
    }
    // Body and stage together, such as "Sun base" or "Sun star".
    static std::string Followed() {
        const FollowEntry& entry = Viewer().FollowTaggedObject();
        return entry->SkyObj->tag() + " " + entry->Tag;
    }

    Engine::Runtime runtime;
};

}  // namespace Corvane::Kelvara2
