/*
 * Brings a test to the main scene at rest: the constructor ends the initial flight, arrives and
 * lets 20 frames pass. The helpers then find controls by their path below "Interface", tap them
 * and read which panels are open. Tap and CloseAll run 40 frames before they return, so that a
 * test sees the result and not the middle of a change.
 */
#pragma once

#include "app/screens/main_screen/InterfaceScript.h"
#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"
#include "tests/app/core/SceneInTest.h"

namespace Corvane::Kelvara2 {

/// The main scene after the flight to the Sun, with the interface shown.
struct MainScreenInTest : SceneInTest {
    explicit MainScreenInTest(const Engine::Options& options = SceneInTest::Options())
        : SceneInTest([] {}, options) {
        SkyCore::BreakInitialFlight();
        Arrive();
        Frames(20);
    }

    static Interface::Control& At(std::string_view path) {
        Engine::Node* node = Engine::Node::FindGlobal("Interface/" + std::string(path), true);
        Interface::Control* control = Interface::Control::GetComponent(node);
        if (!control)
            throw std::runtime_error("no control " + std::string(path));
        return *control;
    }
    static bool IsShown(std::string_view path) {
        const Engine::Node* node = Engine::Node::FindGlobal("Interface/" + std::string(path));
        return node && Interface::Control::GetComponent(node)->FinalAlpha() > 0;
    }
    void Tap(std::string_view path) {
        const Engine::Vector2 middle(float(Engine::Screen::Width()) / 2,
                                     float(Engine::Screen::Height()) / 2);
        // Controls give their position from the middle of the window and Drag takes it from the
        // corner: at 1280 by 720, a control at (0, 0) is tapped at (640, 360). A drag with no
        // distance is a tap.
        Drag(At(path).position + middle, {}, 1);
        Frames(40);
    }
    std::vector<std::string> OpenPanels() const {
        std::vector<std::string> names;
        for (Interface::Panel* panel : screen->panelManager->Panels())
            if (panel->IsOpened())
                names.push_back(Interface::PanelManager::NameOf(typeid(*panel)));
        return names;
    }
    void CloseAll() {
        screen->panelManager->CloseAll();
        Frames(40);
    }

    Engine::Ref<InterfaceScript> screen = Engine::Node::FindFirst<InterfaceScript>();
};

}  // namespace Corvane::Kelvara2
