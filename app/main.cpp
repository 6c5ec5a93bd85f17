#include "engine/runtime/Runtime.h"
#include "ui/menu_search_text/Localization.h"

int main(int argc, char** argv) {
    Engine::Runtime runtime(Engine::ParseOptions(argc, argv));
    // Before the first scene: its texts are looked up when it is made.
    Corvane::Localization::Install();
    return runtime.Run();
}
