#include "app/screens/docks/TestInterface.h"

#include "app/screens/docks/PrimitiveItem.h"
#include "engine/core/Log.h"
#include "engine/input/Input.h"
#include "engine/runtime/Screen.h"
#include "foundation/Utils.h"
#include "ui/toolkit/controls/MouseManager.h"

namespace Corvane::Kelvara2 {

using Engine::Log::Info;

ENGINE_REGISTER(Corvane::Kelvara2::TestInterface, "TestInterface")
void TestInterface::Describe(Engine::ClassBuilder<TestInterface>& c) {
    c.FrameOrder(-900)
        .Field("interfaceCamera", &TestInterface::interfaceCamera)
        .Field("selectionControl", &TestInterface::selectionControl)
        .Field("material", &TestInterface::material)
        .Field("clip", &TestInterface::clip)
        .Field("audioSource", &TestInterface::audioSource);
}

namespace {

std::string LabelOf(int section, int item) {
    return std::to_string(section) + "/" + std::to_string(item);
}

}  // namespace

void TestInterface::OnCreate() {
    Control::OnCreate();
    Engine::Screen::SetPixelsPerPoint([] { return Utils::PixelScale(Utils::BigScale); });
}

void TestInterface::OnStart() {
    SelectionControl& control = *selectionControl;
    control.SectionCount = [] { return 10; };
    control.ItemCount = [](int section) { return section % 5 + 20; };
    control.CreateSection = [this](int section) {
        return PrimitiveItem::CreateSphere(std::to_string(section), material);
    };
    control.CreateItem = [this](int section, int item) {
        return PrimitiveItem::CreateSphere(LabelOf(section, item), material);
    };
    control.SelectionWillChange = [this](int section, int item) {
        constexpr float Volume = 0.5f;
        audioSource->PlayOneShot(clip, Volume);
        Info("SelectionWillChange " + LabelOf(section, item));
    };
    control.VerticalWillOpen = [](int section) {
        Info("Vertical open " + std::to_string(section));
    };
    control.VerticalDidClose = [](int section) {
        Info("Vertical closed " + std::to_string(section));
    };
    control.Init();
    arrows_ = Interface::HardwareInputManager::DPadPressed().Add(
        [this](Interface::DPad direction) { selectionControl->OnDPadPressed(direction); });
}

void TestInterface::OnFrame() {
    Interface::MouseManager::Update();
    Interface::HardwareInputManager::Update();
    interfaceCamera->SetOrthographicSize(static_cast<float>(Engine::Screen::Height()) / 2);
    Layout(nullptr);
    if (Engine::Input::KeyDown(Engine::Key::C))
        selectionControl->CloseVertical();
    if (Engine::Input::KeyDown(Engine::Key::O))
        selectionControl->OpenVertical();
}

}  // namespace Corvane::Kelvara2
