#include "engine/runtime/Runtime.h"

int main(int argc, char** argv) {
    return Engine::Runtime(Engine::ParseOptions(argc, argv)).Run();
}
