/*
 * Checks documents that are downloaded, parsed and kept on disk. A reader function decides whether
 * an answer is usable, and just a usable one may replace the kept file. Load runs one download to
 * its end and returns the parsed value, while ReadDocument looks at the kept file without the
 * server.
 */
#include "resources/net/Document.h"

#include <gmock/gmock.h>

#include "engine/core/Errors.h"
#include "engine/runtime/Files.h"
#include "tests/resources/net/NetTest.h"

using namespace Corvane::Network;
using DownloadFile::DownloadStatus;
using Engine::Files::Read;
using Engine::Files::WriteAtomically;

namespace {

/// Understands numbers only.
int ReadNumber(const std::string& text) {
    // The check comes first because std::stoi would accept "12a" as 12 and so let a damaged text
    // through.
    if (text.empty() || text.find_first_not_of("0123456789") != text.npos)
        throw Engine::FormatError("no number: " + text);
    return std::stoi(text);
}

class Documents : public NetTest {
protected:
    std::optional<int> Load(DownloadStatus expected) {
        bool isDone = false;
        std::optional<int> loaded;
        LoadDocument(server_.Url("/number"), path_, ReadNumber,
                     [&](DownloadStatus status, std::optional<int> number) {
                         EXPECT_EQ(status, expected);
                         loaded = number;
                         isDone = true;
                     });
        EXPECT_FALSE(isDone) << "reported inside the call";
        // The callback refers to local variables of this method, so it has to run before the
        // method returns.
        EXPECT_TRUE(StepUntil([&] { return isDone; }));
        return loaded;
    }

    const std::string path_ = folder_ / "kept/number";
};

}  // namespace

TEST_F(Documents, ALoginPageNeitherReplacesTheKeptOneNorKeepsItsFollowersAway) {
    server_.Serve("/number", "1");
    EXPECT_EQ(Load(DownloadStatus::Complete), 1);
    EXPECT_EQ(Load(DownloadStatus::NotModified), std::nullopt);

    server_.Serve("/number", "<html>Room number?</html>");
    EXPECT_EQ(Load(DownloadStatus::LoadingError), std::nullopt);
    EXPECT_EQ(Read(path_), "1");
    EXPECT_EQ(ReadDocument(path_, ReadNumber), 1);

    // The server is back at the first content. NotModified shows that the tag of the refused page
    // wasn't stored in place of the one for "1".
    server_.Serve("/number", "1");
    EXPECT_EQ(Load(DownloadStatus::NotModified), std::nullopt);
    server_.Serve("/number", "2");
    EXPECT_EQ(Load(DownloadStatus::Complete), 2);
    EXPECT_EQ(Read(path_), "2");
}

TEST_F(Documents, AKeptOneThatCantBeReadIsLoadedAnew) {
    server_.Serve("/number", "1");
    EXPECT_EQ(ReadDocument(path_, ReadNumber), std::nullopt) << "no file yet";
    Load(DownloadStatus::Complete);
    // The server's content is unchanged, but a damaged copy must not be confirmed as current, so
    // it is loaded in full.
    WriteAtomically(path_, "damaged");
    EXPECT_EQ(ReadDocument(path_, ReadNumber), std::nullopt);
    EXPECT_EQ(Load(DownloadStatus::Complete), 1);
}

TEST_F(Documents, AreHandedOverWhenTheDiskTakesNone) {
    server_.Serve("/number", "1");
    // A file now stands where the folder is needed. Saving fails, yet the parsed number still
    // reaches the caller along with the error.
    WriteAtomically(folder_ / "kept", "in the way");
    EXPECT_EQ(Load(DownloadStatus::WriteError), 1);
}

TEST(SafeFileName, LeadsNowhereElse) {
    // Separators, control characters and a leading dot are escaped. So are the whole names "tags"
    // and "folders" and the endings ".etag" and "_tmp", while "tagset" merely begins like one of
    // them and stays.
    const std::pair<const char*, const char*> cases[] = {
        {"medium_2_mars1", "medium_2_mars1"},
        {"Märs 1.webp", "Märs 1.webp"},
        {"../../.bashrc", "%2E.%2F..%2F.bashrc"},
        {"a\\b\n", "a%5Cb%0A"},
        {"..", "%2E."},
        {"tags", "%74ags"},
        {"folders", "%66olders"},
        {"tagset", "tagset"},
        {"1.etag", "1%2Eetag"},
        {".etag", "%2Eetag"},
        {"1_tmp", "1%5Ftmp"},
    };
    for (const auto& [name, expected] : cases)
        EXPECT_EQ(SafeFileName(name), expected);
}
