/*
 * Times the loading of resources: an upload, queued mesh loads, one level of a large DDS,
 * pictures, a download and an archive. Where work goes on beside the frames, a callback sets a
 * flag and StepUntil steps the runtime until it is set, noting the whole time and the longest
 * single step. The measurements share one runtime and one temporary folder, in which each uses
 * file names of its own. Only the upload makes a runtime for itself, and it has to be done before
 * the shared one is created.
 */
#include <fmt/format.h>
#include <zip.h>

#include <array>
#include <chrono>
#include <cstring>
#include <fstream>
#include <thread>

#include "engine/assets/AssetBundle.h"
#include "engine/math/Random.h"
#include "engine/render/MeshFile.h"
#include "engine/render/Texture2D.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Runtime.h"
#include "foundation/threads/Dispatcher.h"
#include "resources/loader/LodResourceLoader.h"
#include "resources/net/DownloadFile.h"
#include "resources/net/ThreadedExtractor.h"
#include "resources/textures/RawReader.h"
#include "resources/textures/TextureLoader.h"
#include "tests/support/HttpTestServer.h"
#include "tests/support/TemporaryFolder.h"
#include "tools/bench/Benchmark.h"

using namespace Corvane;

namespace fs = std::filesystem;

namespace {

using Clock = std::chrono::steady_clock;

// The first figure includes the pauses between steps, the second only the work inside a step.
struct Frames {
    double all = 0;      // ms
    double longest = 0;  // ms of work in one frame
};

// Watches the flag through a reference. It is a plain bool, so the callback has to set it on the
// thread that steps here. If it is set already, no step runs and the longest frame stays 0.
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
        // Leaves the processor to the threads that do the loading. The pause counts towards the
        // whole time, but not towards the longest frame.
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    frames.all = milliseconds(Clock::now() - start);
    return frames;
}

void MeasureDownload(Engine::Runtime& runtime, const TemporaryFolder& folder, int megabytes) {
    HttpTestServer server;
    // An empty file must exist before it can be resized.
    std::ofstream(folder / "large").close();
    // Growing the file fills it with zeros without holding them in memory here. The cast comes
    // before the shift because 2048 << 20 would no longer fit an int; 1000 gives 1,048,576,000
    // bytes.
    std::filesystem::resize_file(folder / "large", std::uintmax_t(megabytes) << 20);
    server.ServeFolder("/", folder.Path());
    const double before = Benchmark::PeakMemory(true);
    bool done = false;
    // The callback ignores its argument, so an answer that reports a failure ends the wait as
    // well.
    Network::DownloadFile::Load(server.Url("/large"), folder / "copy", [&](auto) { done = true; });
    const Frames frames = StepUntil(runtime, done);
    fmt::print("download of {} MB: {:.0f} ms, longest frame {:.1f} ms, memory rose by {:.1f} MB\n",
               megabytes, frames.all, frames.longest, Benchmark::PeakMemory() - before);
}

void MeasureExtraction(Engine::Runtime& runtime, const TemporaryFolder& folder, int megabytes) {
    // A fixed seed gives the same bytes, and so the same archive, on each run.
    Engine::SeededRandom random(1);
    std::string bytes(1 << 20, '\0');
    for (char& byte : bytes)
        byte = static_cast<char>(random.Next(64));  // packs a little
    zip_t* archive = zip_open((folder / "a.zip").c_str(), ZIP_CREATE, nullptr);
    // Every entry reads the same megabyte. The last argument of zip_source_buffer tells libzip not
    // to free it, and since the data are read only in zip_close, the string has to live until
    // then.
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

// Makes a bundle with a single triangle in it. The mesh is named after the bundle, so "7.bundle"
// contains "7.mesh", and the temporary folder holds nothing else that Pack could take in.
void PackMesh(const fs::path& place) {
    Engine::Mesh triangle;
    triangle.SetVertices({{0, 0, 0}, {1, 0, 0}, {0, 1, 0}});
    triangle.SetTriangles({0, 1, 2});
    const TemporaryFolder files;
    Engine::Files::WriteAtomically(files / (place.stem().string() + ".mesh"),
                                   Engine::MeshFile::Write(triangle));
    Engine::Files::WriteAtomically(place, Engine::AssetBundle::Pack(files.Path()));
}

// Has two parts: first 200 different bundles are loaded through the queue, then the same names are
// asked for again and come out of the cache. The second part depends on the first.
void MeasureLoader(Engine::Runtime& runtime, const TemporaryFolder& folder) {
    constexpr int Count = 200;
    for (int i = 0; i < Count; ++i)
        PackMesh(folder / fmt::format("bundles/{}.bundle", i));
    LodResourceLoader& loader = LodResourceLoader::MainLoader();
    std::vector<MeshWork> works;
    for (int i = 0; i < Count; ++i) {
        const auto record = std::make_shared<LodMeshLoadParams>();
        // The path leads the loader to the bundle in the temporary folder, while the short name
        // "0" to "199" is what the second part asks for.
        record->CustomFullName = folder / fmt::format("bundles/{}.bundle", i);
        works.push_back(loader.EnqueueLoadMeshAsync(
            std::to_string(i), 0, {}, ResourceSourceType::StreamingAssetsAssetBundle, record));
    }
    // Starts after the queueing, so the rate tells of the loading alone.
    const Clock::time_point start = Clock::now();
    // Steps without a pause, unlike StepUntil, so no sleep lowers the rate.
    while (!works.back()->IsCompleted())
        runtime.Step();
    const double seconds = std::chrono::duration<double>(Clock::now() - start).count();
    const double hit = Benchmark::MicrosecondsPerCall([&](int i) {
        // The resource is taken from the result at once, without a wait, which works because these
        // names have been loaded above. Disposing of it gives it back, so that the calls do not
        // pile up users.
        loader.LoadMeshAsync(std::to_string(i % Count), 0)->LoadedResource()->Dispose();
        if (i % 1000 == 0)
            runtime.Step();  // takes what was given back
    });
    fmt::print("loader: {:.0f} queued loads a second, {:.2f} µs for one out of the cache\n",
               Count / seconds, hit);
}

/// A file of 4096 pixels a side, DXT1, of which one level is wanted.
void MeasureRawTexture(const TemporaryFolder& folder) {
    // A DDS file starts with 128 bytes: the magic word and a header of 124, which is the size
    // written into the second word. Words 3 and 4 are height and width, and the 4 in word 20 says
    // that the code of the format in word 21 counts.
    std::array<uint32_t, 32> header{};
    std::memcpy(&header[0], "DDS ", 4);
    header[1] = 124;
    header[3] = header[4] = 4096;
    header[20] = 4;
    std::memcpy(&header[21], "DXT1", 4);
    // The stream is a temporary and closes at the end of this statement, so the size read next is
    // the full 128 bytes.
    std::ofstream(folder / "raw.dds", std::ios::binary)
        .write(reinterpret_cast<const char*>(header.data()), sizeof header);
    // DXT1 takes half a byte per pixel, and the smaller levels add about a third: 8,388,608 * 4 /
    // 3 is 11,184,810, and with the header 11,184,938 bytes.
    const auto all = fs::file_size(folder / "raw.dds") + 4096 * 4096 / 2 * 4 / 3;
    fs::resize_file(folder / "raw.dds", all);
    size_t bytes = 0;
    // Each call opens and parses the file anew, so the time is that of a first access. One level
    // of 256 by 256 in DXT1 is 32,768 bytes, the number to compare the printed one with.
    const double time = Benchmark::MicrosecondsPerCall([&](int) {
        std::ifstream file(folder / "raw.dds", std::ios::binary);
        EngineRawLoader::DDSImage image;
        image.Parse(file);
        image.ReadDataLevel(file, 256);
        bytes = image.ImageData().size();
    });
    fmt::print("level of 256 out of a DDS of 4096: {} of {} bytes, {:.0f} µs\n", bytes, all, time);
}

/// The frames of the other measurements are without drawing.
void MeasureUpload() {
    Engine::Options options;
    options.display = Engine::DisplayMode::Offscreen;
    const Engine::Runtime runtime(options);
    Engine::Texture2D picture(4096, 2048, Engine::TextureFormat::RGB24, false);
    picture.SetPixels(std::vector<Engine::Color32>(size_t{4096} * 2048));
    picture.Apply(false);
    // Filling the pixels and Apply lie outside the clock, and only the request for the native
    // handle is timed.
    fmt::print("upload of one picture of 4096 x 2048: {:.1f} ms\n",
               Benchmark::Milliseconds([&] { picture.NativeHandle(); }));
}

// Loads one file 20 times at once, so that the decoding of many pictures competes with the frames.
void MeasurePictures(Engine::Runtime& runtime, const TemporaryFolder& folder) {
    constexpr int Count = 20;
    Engine::Texture2D picture(4096, 2048, Engine::TextureFormat::RGB24, false);
    Engine::Files::WriteAtomically(folder / "picture.jpg", picture.EncodeJpg());
    int loaded = 0;
    bool done = false;
    for (int i = 0; i < Count; ++i)
        TextureLoader::LoadTexture(folder / "picture.jpg", [&](const auto& texture) {
            // Counts first and compares then, so only the twentieth answer sets the flag. Each
            // texture is destroyed on arrival; at three bytes a pixel, 20 of them would hold about
            // 500 MB.
            done = ++loaded == Count;
            Engine::Destroy(texture.Get());
        });
    const Frames frames = StepUntil(runtime, done);
    fmt::print("{} pictures of 4096 x 2048: {:.0f} ms, longest frame {:.1f} ms\n", Count,
               frames.all, frames.longest);
}

const Benchmark::Group Resources("resources", "loads, downloads and archives beside frames", [] {
    // Its own runtime ends when it returns, so there are never two at a time.
    MeasureUpload();
    Engine::Runtime runtime;
    Dispatcher::Instance()->Ensure();
    const TemporaryFolder folder;
    MeasureLoader(runtime, folder);
    MeasureRawTexture(folder);
    MeasurePictures(runtime, folder);
    MeasureDownload(runtime, folder, 1000);
    MeasureExtraction(runtime, folder, 200);
});

}  // namespace
