#include <fmt/format.h>
#include <zip.h>

#include <chrono>
#include <fstream>
#include <thread>

#include "engine/math/Random.h"
#include "engine/runtime/Runtime.h"
#include "foundation/Dispatcher.h"
#include "resources/net/DownloadFile.h"
#include "resources/net/ThreadedExtractor.h"
#include "tests/support/HttpTestServer.h"
#include "tests/support/TemporaryFolder.h"
#include "tools/bench/Benchmark.h"

using namespace Corvane;

namespace {

using Clock = std::chrono::steady_clock;

struct Frames {
    double all = 0;      // ms
    double longest = 0;  // ms of work in one frame
};

Frames StepUntil(Engine::Runtime& runtime, const bool& done) {
    const auto milliseconds = [](Clock::duration time) {
        return std::chrono::duration<double, std::milli>(time).count();
    };
    Frames frames;
    const Clock::time_point start = Clock::now();
    while (!done) {
        const Clock::time_point begin = Clock::now();
        runtime.Step();
        frames.longest = std::max(frames.longest, milliseconds(Clock::now() - begin));
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    frames.all = milliseconds(Clock::now() - start);
    return frames;
}

void MeasureDownload(Engine::Runtime& runtime, const TemporaryFolder& folder, int megabytes) {
    HttpTestServer server;
    std::ofstream(folder / "large").close();
    std::filesystem::resize_file(folder / "large", std::uintmax_t(megabytes) << 20);
    server.ServeFolder("/", folder.Path());
    const double before = Benchmark::PeakMemory(true);
    bool done = false;
    Network::DownloadFile::Load(server.Url("/large"), folder / "copy", [&](auto) { done = true; });
    const Frames frames = StepUntil(runtime, done);
    fmt::print("download of {} MB: {:.0f} ms, longest frame {:.1f} ms, memory rose by {:.1f} MB\n",
               megabytes, frames.all, frames.longest, Benchmark::PeakMemory() - before);
}

void MeasureExtraction(Engine::Runtime& runtime, const TemporaryFolder& folder, int megabytes) {
    Engine::SeededRandom random(1);
    std::string bytes(1 << 20, '\0');
    for (char& byte : bytes)
        byte = static_cast<char>(random.Next(64));  // packs a little
    zip_t* archive = zip_open((folder / "a.zip").c_str(), ZIP_CREATE, nullptr);
    for (int i = 0; i < megabytes; ++i)
        zip_file_add(archive, fmt::format("{}.bin", i).c_str(),
                     zip_source_buffer(archive, bytes.data(), bytes.size(), 0), 0);
    zip_close(archive);
    bool done = false;
    ThreadedExtractor::Extract(folder / "a.zip", folder / "out",
                               ThreadedExtractor::ExtractMode::FolderMode,
                               [&](auto) { done = true; });
    const Frames frames = StepUntil(runtime, done);
    fmt::print("unpacking {} MB: {:.0f} ms, longest frame {:.1f} ms\n", megabytes, frames.all,
               frames.longest);
}

const Benchmark::Group Resources("resources", "downloads and archives beside running frames", [] {
    Engine::Runtime runtime;
    Dispatcher::Instance()->Ensure();
    const TemporaryFolder folder;
    MeasureDownload(runtime, folder, 1000);
    MeasureExtraction(runtime, folder, 200);
});

}  // namespace
