#include "resources/net/ThreadedExtractor.h"

#include <fmt/format.h>

#include <filesystem>
#include <utility>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/ThreadPool.h"
#include "engine/scene/Node.h"
#include "foundation/texts/Zip.h"

namespace Corvane {

using Engine::Routine;

ENGINE_REGISTER(Corvane::ThreadedExtractorRunner, "ThreadedExtractorRunner")
void ThreadedExtractorRunner::Describe(Engine::ClassBuilder<ThreadedExtractorRunner>&) {}

namespace {

using ExtractMode = ThreadedExtractor::ExtractMode;
using ExtractResult = ThreadedExtractor::ExtractResult;

Routine Wait(ThreadedExtractor extractor, std::function<void(ExtractResult)> onFinish) {
    co_await extractor.WaitForComplete();
    onFinish(extractor.Result());
}

}  // namespace

void ThreadedExtractor::Extract(std::string srcPath, std::string dstPath, ExtractMode mode,
                                std::function<void(ExtractResult)> onFinish) {
    static Engine::Ref<ThreadedExtractorRunner> runner;
    if (!runner)
        runner = Engine::Node::Create("Extractor")->Add<ThreadedExtractorRunner>();
    runner->StartRoutine(
        Wait(ThreadedExtractor(std::move(srcPath), std::move(dstPath), mode), std::move(onFinish)));
}

ThreadedExtractor::ThreadedExtractor(std::string srcPath, std::string dstPath, ExtractMode mode)
    : work_(std::make_shared<Work>()) {
    Engine::ThreadPool::Run([work = work_, srcPath = std::move(srcPath),
                             dstPath = std::move(dstPath),
                             mode] { work->Run(srcPath, dstPath, mode); });
}

Routine ThreadedExtractor::WaitForComplete() const {
    const auto work = work_;
    do
        co_await Engine::NextFrame();
    while (!work->isDone);
}

void ThreadedExtractor::Work::Run(const std::string& srcPath, const std::string& dstPath,
                                  ExtractMode mode) {
    try {
        if (mode == ExtractMode::FolderMode)
            Zip::ExtractFiles(srcPath, dstPath);
        else if (std::filesystem::exists(srcPath))
            Zip::UnzipFile(srcPath, dstPath);
        else
            throw Engine::IoError(srcPath + ": missing");
        result = ExtractResult::Extracted;
    } catch (const std::exception& exception) {
        result = ExtractResult::ErrorUndefined;
        Fail(exception);
        Test(srcPath);
    }
    isDone = true;
}

void ThreadedExtractor::Work::Test(const std::string& srcPath) {
    try {
        if (Zip::TestArchive(srcPath))
            return;
        result = ExtractResult::ErrorBadArchive;
        Engine::Log::Error(fmt::format("TestArchive {} failed", srcPath));
    } catch (const std::exception& exception) {
        Fail(exception);
    }
}

void ThreadedExtractor::Work::Fail(const std::exception& exception) {
    errorString = exception.what();
    Engine::Log::Error("ThreadedExtractor.ThreadedExtractor exception: " + errorString);
}

}  // namespace Corvane
