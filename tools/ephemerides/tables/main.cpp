// theory_tables SOURCES PROJECT: writes the committed tables of the planetary and lunar theories.
// tools/ephemerides/make_tables brings the sources and calls it.

#include <fmt/format.h>

#include <cstdio>
#include <fstream>
#include <sstream>

#include "tools/ephemerides/tables/Elp82bTables.h"
#include "tools/ephemerides/tables/Vsop87Tables.h"

using namespace Corvane::EphemerisTables;

namespace {

std::string Read(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file)
        throw std::runtime_error("can't read " + path);
    // Takes the whole file at once; an empty file gives an empty string.
    return (std::ostringstream() << file.rdbuf()).str();
}

void Write(const std::string& path, const void* data, size_t size) {
    std::ofstream file(path, std::ios::binary);
    file.write(static_cast<const char*>(data), size);
    // The last bytes may still be in the stream's buffer. Flushing here brings a full disk to
    // light, where the destructor would keep silent about it.
    if (!file.flush())
        throw std::runtime_error("can't write " + path);
    fmt::print("{}: {} bytes\n", path, size);
}

}  // namespace

// The handler after the body catches what any step throws. The exit code is 2 for a wrong call, 1
// for a failure and 0 when all tables are written.
int main(int count, char** arguments) try {
    if (count != 3) {
        fmt::print(stderr, "usage: theory_tables SOURCES PROJECT\n");
        return 2;
    }
    const std::string sources = arguments[1];
    const std::string tables = std::string(arguments[2]) + "/astronomy/theories/tables/";
    // Each planet is written before the next is read, so after a failure the earlier files are
    // already new.
    for (const Vsop87Cut& cut : Vsop87Cuts()) {
        const std::string text = WriteVsop87Source(
            cut, Read(fmt::format("{}/astronomia/data/vsop87B{}.js", sources, cut.planet)));
        Write(fmt::format("{}VSOP87Orbits{}{}.cpp", tables, char(cut.planet[0] - 'a' + 'A'),
                          cut.planet.substr(1)),
              text.data(), text.size());
    }
    const ElpProgram moon = MakeElpProgram(Read(sources + "/libnova/src/lunar.c"));
    fmt::print("ELP 2000-82B: {} nodes, {} deep\n", moon.nodes, moon.depth);
    Write(tables + "elp82b_instructions.bin", moon.instructions.data(), moon.instructions.size());
    // The doubles go out as they lie in memory, 8 bytes each in the byte order of the machine that
    // runs this.
    Write(tables + "elp82b_coefficients.bin", moon.coefficients.data(),
          moon.coefficients.size() * sizeof(double));
    return 0;
} catch (const std::exception& error) {
    fmt::print(stderr, "theory_tables: {}\n", error.what());
    return 1;
}
