/*
 * Packs the folder named first into a bundle at the second path, and exits with 2 on wrong usage
 * or 1 on an exception.
 */
#include <cstdio>
#include <exception>

#include "engine/assets/AssetBundle.h"
#include "engine/runtime/Files.h"

int main(int argc, char** argv) {
    if (argc != 3) {
        std::fputs("usage: bundle FOLDER OUT.bundle\n", stderr);
        return 2;
    }
    try {
        Engine::Files::WriteAtomically(argv[2], Engine::AssetBundle::Pack(argv[1]));
    } catch (const std::exception& fault) {
        std::fprintf(stderr, "bundle: %s\n", fault.what());
        return 1;
    }
}
