#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <string>

#include "engine/core/Classes.h"
#include "engine/runtime/Routine.h"
#include "engine/scene/Component.h"

namespace Corvane {

/// Unpacks an archive on another thread. Any number at once.
class ThreadedExtractor {
public:
    enum class ExtractMode {
        FileMode = 0,   // one gzip file into a file
        FolderMode = 1  // a zip archive into a folder
    };
    enum class ExtractResult {
        NotReady = 0,
        Extracted = 1,
        ErrorBadArchive = 2,  // The archive is damaged: fetching it again may help.
        ErrorUndefined = 3
    };

    /// Calls `onFinish` once, in a later frame. Main thread.
    static void Extract(std::string srcPath, std::string dstPath, ExtractMode mode,
                        std::function<void(ExtractResult)> onFinish);

    /// The work begins at once.
    ThreadedExtractor(std::string srcPath, std::string dstPath, ExtractMode mode);
    /// Ends in the first later frame in which the work is done.
    Engine::Routine WaitForComplete() const;

    ExtractResult Result() const { return work_->isDone ? work_->result : ExtractResult::NotReady; }
    /// Why it failed; empty when it didn't.
    std::string ErrorString() const { return work_->isDone ? work_->errorString : ""; }

private:
    /// May outlive the extractor.
    struct Work {
        void Run(const std::string& srcPath, const std::string& dstPath, ExtractMode mode);
        void Test(const std::string& srcPath);
        void Fail(const std::exception& exception);

        ExtractResult result = ExtractResult::NotReady;
        std::string errorString;
        std::atomic<bool> isDone = false;  // set last
    };

    std::shared_ptr<Work> work_;
};

/// Hosts the waiting routines.
class ThreadedExtractorRunner : public Engine::Component {
    ENGINE_CLASS(ThreadedExtractorRunner)
};

}  // namespace Corvane
