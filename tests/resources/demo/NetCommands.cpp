#include <fmt/format.h>
#include <zip.h>

#include <cstdio>

#include "engine/math/Random.h"
#include "engine/runtime/Files.h"
#include "resources/net/DownloadFile.h"
#include "resources/net/RemoteFileLoader.h"
#include "resources/net/ThreadedExtractor.h"
#include "tests/resources/demo/Demo.h"

using namespace Corvane;

namespace {

namespace fs = std::filesystem;
using Engine::Files::WriteAtomically;

const Demo::Command Download(
    "download", "download URL PATH [--etag]", [](Demo::Arguments& arguments) {
        using namespace Network::DownloadFile;
        const bool withEtag = arguments.Flag("--etag");
        const std::string url = arguments.Next(), path = arguments.Next();
        arguments.End();
        std::optional<DownloadStatus> result;
        (withEtag ? LoadWithEtag : static_cast<decltype(&LoadWithEtag)>(Load))(
            url, path, [&](DownloadStatus status) { result = status; });
        Demo::StepUntil([&] { return result.has_value(); });
        constexpr const char* Names[] = {"Complete", "NotModified", "LoadingError", "WriteError"};
        fmt::print("{}\n", Names[static_cast<int>(*result)]);
        if (*result > DownloadStatus::NotModified)
            throw Demo::Failure(path + (fs::exists(path) ? " is as it was" : " isn't there"));
    });

const Demo::Command Resume("resume", "resume URL PATH", [](Demo::Arguments& arguments) {
    using Status = RemoteFile::LoadStatus;
    const std::string url = arguments.Next(), path = arguments.Next();
    arguments.End();
    const auto sizeOf = [&] { return fs::exists(path) ? fs::file_size(path) : 0; };
    fmt::print("range {}-…\n", sizeOf());
    RemoteFileLoader& loader = *RemoteFileLoader::Instance();
    RemoteFile& file = loader.CreateRemoteFile(url, path);
    std::optional<Status> result;
    loader.RegisterDelegates("demo", path, nullptr,
                             [&](Status status, const std::string&) { result = status; });
    const Engine::RoutineHandle transfer = loader.StartRoutine(file.Download());
    Demo::StepUntil([&] { return result || !transfer.IsRunning(); });
    if (!result)
        throw Demo::Failure("the server doesn't tell the size of the file");
    if (*result == Status::Interrupted)
        throw Demo::Failure(fmt::format("Interrupted at {}", sizeOf()));
    fmt::print("Complete, SHA-256 {}\n", Demo::Sha256(path));
});

const Demo::Command Extract("extract", "extract ARCHIVE FOLDER", [](Demo::Arguments& arguments) {
    using Result = ThreadedExtractor::ExtractResult;
    const std::string archive = arguments.Next(), folder = arguments.Next();
    arguments.End();
    Result result = Result::NotReady;
    ThreadedExtractor::Extract(archive, folder, ThreadedExtractor::ExtractMode::FolderMode,
                               [&](Result r) { result = r; });
    Demo::StepUntil([&] { return result != Result::NotReady; });
    constexpr const char* Names[] = {"", "Extracted", "ErrorBadArchive", "ErrorUndefined"};
    fmt::print("{}\n", Names[static_cast<int>(result)]);
    if (result != Result::Extracted)
        throw Demo::Failure(archive + " can't be unpacked");
});

/// A second archive has one wrong byte in the content of its entry.
void MakeArchives(const fs::path& folder) {
    const std::string text = "Io, Europa, Ganymede, Callisto\n";
    const std::string path = folder / "good.zip";
    zip_t* archive = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    zip_file_add(archive, "moons/jupiter.txt",
                 zip_source_buffer(archive, text.data(), text.size(), 0), 0);
    zip_set_file_compression(archive, 0, ZIP_CM_STORE, 0);
    zip_close(archive);
    std::string bytes = Engine::Files::Read(path);
    bytes[bytes.find(text)] ^= 1;
    WriteAtomically(folder / "damaged.zip", bytes);
    WriteAtomically(folder / "nozip.bin", "no archive at all\n");
}

const Demo::Fixtures ServerFiles([](const fs::path& folder) {
    WriteAtomically(folder / "server/a.json", "{ \"planet\": \"Mars\" }\n");
    Engine::SeededRandom random(1);
    std::string bytes;
    for (int i = 0; i < 10'000'000; ++i)
        bytes += static_cast<char>(random.NextBits());
    WriteAtomically(folder / "server/big.bin", bytes);
    MakeArchives(folder);
    fmt::print("{}: SHA-256 {}\n", (folder / "server/big.bin").string(),
               Demo::Sha256(folder / "server/big.bin"));
});

}  // namespace
