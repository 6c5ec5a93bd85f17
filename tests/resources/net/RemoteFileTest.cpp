#include "resources/net/RemoteFile.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <fstream>
#include <thread>

#include "engine/runtime/Files.h"
#include "resources/net/RemoteFileLoader.h"
#include "tests/resources/net/NetTest.h"

using namespace Corvane;
using Engine::Files::Read;
using Engine::Files::WriteAtomically;
using Status = RemoteFile::LoadStatus;

namespace {

class RemoteFiles : public NetTest {
protected:
    RemoteFiles() {
        for (int i = 0; i < 100000; ++i)
            content_ += fmt::format("{:9}\n", i);
        server_.Serve("/pack", content_);
        Want("/pack");
    }

    void Want(const std::string& address) {
        path_ = folder_ / ("packs" + address);
        RemoteFileLoader& loader = *RemoteFileLoader::Instance();
        file_ = &loader.CreateRemoteFile(server_.Url(address), path_);
        loader.RegisterDelegates(
            "a", path_, [this](std::int64_t bytes, const std::string&) { progress_ = bytes; },
            [this](Status status, const std::string& path) {
                EXPECT_EQ(path, path_);
                reports_.push_back(status);
            });
    }

    Status Transfer() {
        reports_.clear();
        RemoteFileLoader::Instance()->StartFileProcessing(path_, "a");
        EXPECT_TRUE(StepUntil([&] { return !reports_.empty(); }));
        for (int i = 0; i < 3; ++i)
            runtime_->Step();
        EXPECT_EQ(reports_.size(), 1);
        return reports_.empty() ? Status::NotModified : reports_.front();
    }

    /// Its end also tells when nothing is reported.
    Engine::RoutineHandle StartDownload() {
        return RemoteFileLoader::Instance()->StartRoutine(file_->Download());
    }

    std::string Range() const { return server_.Requests().back().Header("Range").value_or(""); }

    std::string content_;
    std::string path_;
    RemoteFile* file_ = nullptr;
    std::int64_t progress_ = 0;
    std::vector<Status> reports_;
};

}  // namespace

TEST_F(RemoteFiles, GoOnWhereTheyWereInterrupted) {
    server_.BehaveInTurn("/pack", {{}, {.cut = 300'000}, {.status = 404}, {.refuse = true}});
    EXPECT_EQ(Transfer(), Status::Interrupted);
    EXPECT_EQ(Read(path_), content_.substr(0, 300'000));
    for (const char* trouble : {"not found", "no answer"}) {
        EXPECT_EQ(Transfer(), Status::Interrupted) << trouble;
        EXPECT_EQ(Read(path_).size(), 300'000) << trouble;
    }
    EXPECT_EQ(Transfer(), Status::Complete);
    EXPECT_EQ(Range(), "bytes=300000-999999");
    EXPECT_EQ(progress_, 1'000'000);
    EXPECT_EQ(Read(path_), content_);

    // All of it is there: nothing is asked any more.
    const size_t count = server_.Requests().size();
    EXPECT_EQ(Transfer(), Status::Complete);
    EXPECT_EQ(server_.Requests().size(), count);

    WriteAtomically(path_, content_ + "more");
    EXPECT_EQ(Transfer(), Status::Complete);
    EXPECT_EQ(Range(), "bytes=0-999999");
    EXPECT_EQ(Read(path_), content_);
}

TEST_F(RemoteFiles, BeginAnewWhenTheServerSendsAllOrHasAnotherFile) {
    server_.BehaveInTurn("/pack", {{}, {.cut = 300'000}, {.ignoreRange = true}});
    EXPECT_EQ(Transfer(), Status::Interrupted);
    EXPECT_EQ(Transfer(), Status::Complete) << "no ranges";
    EXPECT_EQ(Read(path_), content_);

    std::filesystem::remove(path_);
    server_.BehaveInTurn("/pack", {{.cut = 300'000}});
    EXPECT_EQ(Transfer(), Status::Interrupted);
    std::string newer = content_;
    std::ranges::reverse(newer);
    server_.Serve("/pack", newer);
    EXPECT_EQ(Transfer(), Status::Complete);
    EXPECT_EQ(Read(path_), newer);
}

TEST_F(RemoteFiles, KeepTheirPartFromALoginPage) {
    server_.BehaveInTurn("/pack", {{}, {.cut = 300'000}});
    EXPECT_EQ(Transfer(), Status::Interrupted);
    server_.BehaveInTurn("/pack", {{.length = 5, .ignoreRange = true}});
    EXPECT_EQ(Transfer(), Status::Interrupted);
    EXPECT_EQ(Read(path_).size(), 300'000);
    EXPECT_EQ(Transfer(), Status::Complete);
}

TEST_F(RemoteFiles, StopWhenTheLastPackLetsGo) {
    server_.Behave("/pack", {.rate = 20'000});
    RemoteFileLoader& loader = *RemoteFileLoader::Instance();
    loader.StartFileProcessing(path_, "a");
    loader.StartFileProcessing(path_, "b");
    ASSERT_TRUE(StepUntil([&] { return progress_ > 0; }));
    loader.StartFileProcessing(path_, "a");
    loader.StopFileProcessing(path_, "a");
    loader.StopFileProcessing(path_, "a");
    EXPECT_FALSE(loader.IsLoadingAnyFile("a"));
    runtime_->Step();
    EXPECT_TRUE(reports_.empty());
    loader.StopFileProcessing(path_, "b");
    EXPECT_THAT(reports_, testing::ElementsAre(Status::Interrupted));
    for (int i = 0; i < 3; ++i)
        runtime_->Step();
    EXPECT_EQ(reports_.size(), 1);
    EXPECT_EQ(static_cast<std::int64_t>(Read(path_).size()), progress_);
    server_.Behave("/pack", {});
    EXPECT_EQ(Transfer(), Status::Complete);
    EXPECT_EQ(Read(path_), content_);
}

TEST_F(RemoteFiles, EndWhenNothingComesForSixSeconds) {
    server_.BehaveInTurn("/pack", {{}, {.stall = 1000}});
    const auto begin = std::chrono::steady_clock::now();
    EXPECT_EQ(Transfer(), Status::Interrupted);
    const std::chrono::duration<double> time = std::chrono::steady_clock::now() - begin;
    EXPECT_GT(time.count(), 5.9);
    EXPECT_EQ(Read(path_).size(), 1000);
}

TEST_F(RemoteFiles, DontBeginWithoutASize) {
    server_.BehaveInTurn("/pack", {{.status = 500}, {.length = -1}});
    for (size_t questions = 1; questions <= 2; ++questions) {
        EXPECT_EQ(Transfer(), Status::Interrupted);
        EXPECT_EQ(server_.Requests().size(), questions);
    }
}

TEST_F(RemoteFiles, GoNoFurtherWhenStoppedBeforeTheSizeIsKnown) {
    const Engine::RoutineHandle transfer = StartDownload();
    file_->StopLoading();
    EXPECT_THAT(reports_, testing::ElementsAre(Status::Interrupted));
    ASSERT_TRUE(StepUntil([&] { return !transfer.IsRunning(); }));
    EXPECT_EQ(server_.Requests().size(), 1);
    EXPECT_EQ(Transfer(), Status::Complete);
}

TEST_F(RemoteFiles, AreLeftInPeaceWhenTheProgramEnds) {
    server_.Behave("/pack", {.rate = 200'000});
    StartDownload();
    ASSERT_TRUE(StepUntil([&] { return progress_ > 0; }));
    // More comes, which no frame sees any more.
    const std::uintmax_t seen = progress_;
    while (seen < content_.size() && std::filesystem::file_size(path_) == seen)
        std::this_thread::yield();
}

TEST_F(RemoteFiles, MayBeLargerThanTwoGigabytes) {
    constexpr std::int64_t Size = 3'000'000'000;
    const auto makeSparse = [](const std::filesystem::path& path, std::int64_t size) {
        std::filesystem::create_directories(path.parent_path());
        std::ofstream(path, std::ios::binary) << "begin";
        std::filesystem::resize_file(path, size);
    };
    makeSparse(folder_ / "served/large", Size);
    server_.ServeFolder("/folder", folder_ / "served");
    Want("/folder/large");
    makeSparse(path_, Size - 10);
    EXPECT_EQ(Transfer(), Status::Complete);
    EXPECT_EQ(Range(), "bytes=2999999990-2999999999");
    EXPECT_EQ(std::filesystem::file_size(path_), Size);
}
