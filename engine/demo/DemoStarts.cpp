#include "engine/demo/DemoStarts.h"

#include "engine/demo/DemoText.h"
#include "engine/runtime/Preferences.h"
#include "engine/scene/Node.h"

namespace Engine {

ENGINE_REGISTER(DemoStarts, "DemoStarts")

void DemoStarts::Describe(ClassBuilder<DemoStarts>&) {}

void DemoStarts::OnStart() {
    constexpr const char* Key = "EngineDemo.Starts";
    const int starts = Preferences::GetInt(Key) + 1;
    Preferences::SetInt(Key, starts);
    GetNode()->Get<DemoText>()->Text = fmt::format("Start number {}", starts);
}

}  // namespace Engine
