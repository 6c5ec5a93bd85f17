/*
 * Runs the generator named by the first argument, or the whole table in its order for "all"; the
 * second argument can replace the content folder. The exit code is 0 after work was done, 2 with
 * the usage text for an unknown or absent name, and 1 when a generator throws, which also ends the
 * remaining works.
 */
#include <fmt/format.h>

#include <cstdio>
#include <functional>
#include <string>

#include "tools/skyart/Flares.h"
#include "tools/skyart/Glow.h"
#include "tools/skyart/Models.h"
#include "tools/skyart/Rocks.h"
#include "tools/skyart/StarMaps.h"

using namespace Corvane::Art;

int main(int count, char** arguments) {
    const std::string what = count > 1 ? arguments[1] : "";
    const std::filesystem::path content = count > 2 ? arguments[2] : "content";
    const auto data = content / "data", resources = content / "resources";
    // The lambdas hold the paths by reference and must run while these locals live. The usage text
    // lists this table too.
    const std::pair<const char*, std::function<void()>> works[] = {
        {"stars", [&] { MakeStarMaps(data); }},
        {"plainstars", [&] { MakePlainStarMaps(data, resources); }},
        {"corona", [&] { MakeCorona(resources); }},
        {"sprites", [&] { MakeStarSprites(resources); }},
        {"prominences", [&] { MakeProminences(data); }},
        {"flares", [&] { MakeFlares(resources); }},
        {"rocks", [&] { MakeRocks(resources); }},
        {"aurora", [&] { MakeAurora(data); }}};
    try {
        bool known = false;
        for (const auto& [name, work] : works) {
            // One side is a std::string, so this compares characters, not pointers.
            if (what != name && what != "all")
                continue;
            work();
            known = true;
        }
        if (known)
            return 0;
        std::fputs("skyart WHAT|all [CONTENT]     draws what glows into the content folder:\n",
                   stderr);
        for (const auto& [name, work] : works)
            fmt::print(stderr, "  {}\n", name);
        return 2;
    } catch (const std::exception& error) {
        fmt::print(stderr, "skyart: {}\n", error.what());
        return 1;
    }
}
