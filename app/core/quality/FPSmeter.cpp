#include "app/core/quality/FPSmeter.h"

#include "engine/core/Log.h"
#include "engine/culture/Culture.h"
#include "engine/gui/Gui.h"
#include "engine/runtime/Screen.h"
#include "engine/runtime/Time.h"

namespace Corvane::Kelvara2 {

ENGINE_REGISTER(Corvane::Kelvara2::FPSmeter, "FPSmeter")

void FPSmeter::Describe(Engine::ClassBuilder<FPSmeter>& c) {
    c.Field("extended", &FPSmeter::extended_).Field("names", &FPSmeter::names_);
}

void FPSmeter::OnStart() {
    for (const std::string& path : names_) {
        if (Engine::Node* node = Engine::Node::FindGlobal(path))
            objects_.push_back(node);
        else
            Engine::Log::Warning("DONT FIND " + path);
    }
}

void FPSmeter::OnFrame() {
    const double dt = Engine::Time::Delta();
    if (!(dt > 0 && dt < 50))
        return;
    if (countDT_ == 100) {
        fps_ = countDT_ / sumDT_;
        countDT_ = 0;
        sumDT_ = 0;
    }
    ++countDT_;
    sumDT_ += dt;
}

void FPSmeter::OnGui() {
    Engine::Gui::Box({0, 0, 200, 20},
                     "FPS avr: " + Engine::Culture::Current().FormatNumber(fps_, "0.#"));
    if (extended_)
        ShowSwitches();
}

void FPSmeter::ShowSwitches() {
    constexpr float Width = 200, Height = 40, Top = 20;
    float x = 0, y = Top;
    for (const auto& node : objects_) {
        if (!node)
            continue;
        const bool active = node->ActiveSelf();
        if (Engine::Gui::Button({x, y, Width, Height},
                                node->Name() + (active ? " True" : " False")))
            node->SetActive(!active);
        y += Height;
        if (y + Height > float(Engine::Screen::Height()) - Height) {
            x += Width;
            y = Top;
        }
    }
}

}  // namespace Corvane::Kelvara2
