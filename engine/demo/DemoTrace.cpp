#include "engine/demo/DemoTrace.h"

#include <cstdio>

#include "engine/runtime/Application.h"

namespace Engine {

void PrintTrace(const std::string& text) {
    static int number = 0;
    static const bool reset = (Application::OnReset([] { number = 0; }), true);
    (void)reset;
    std::printf("%3d  %s\n", ++number, text.c_str());
    std::fflush(stdout);
}

}  // namespace Engine
