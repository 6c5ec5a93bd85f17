#include "engine/demo/DemoTrace.h"

#include <cstdio>

#include "engine/runtime/Application.h"

namespace Engine {

void PrintTrace(const std::string& text) {
    static int& number = Application::PerRun<int>();
    std::printf("%3d  %s\n", ++number, text.c_str());
    std::fflush(stdout);
}

}  // namespace Engine
