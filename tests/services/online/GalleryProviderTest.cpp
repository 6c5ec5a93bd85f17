/*
 * Checks where the gallery gets its tags, folders, documents and picture files from: the package,
 * the cache folder or the server. Requests are answered through callbacks while the runtime steps,
 * so the helpers start a request and then step until something arrives. The server's list of
 * requests shows whether an answer came from the network, and the files under cache/Gallery show
 * what a later run would find. Several tests put files into that folder before the first request
 * for an id, since results are also remembered in memory during a run.
 */
#include "services/online/GalleryProvider.h"

#include <filesystem>

#include "engine/core/Log.h"
#include "engine/runtime/Files.h"
#include "tests/services/online/GalleryTest.h"

using namespace Corvane::Service::Gallery;
using Engine::Files::TryRead;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;

namespace {

class GalleryProviderTest : public GalleryTest {
protected:
    using Media = GalleryProvider::Media;

    /// Waits for the answer.
    Media MediaData(const std::string& id) {
        // The optional tells "no answer yet" from "answered with an error": the error callback
        // stores a null Media, which ends the wait just as a found item does.
        std::optional<Media> answer;
        Gallery().RequestMediaData(
            id, nullptr, [&](const Media& item) { answer = item; }, [&] { answer = nullptr; });
        EXPECT_TRUE(StepUntil([&] { return answer.has_value(); }));
        return answer.value_or(nullptr);
    }
    // Returns an empty path if no file arrives in time; the callers notice because reading that
    // path fails.
    std::string File(const std::string& id, const std::string& attachment) {
        std::string path;
        Gallery().RequestMediaAttachment(id, attachment, [&](const std::string& p) { path = p; });
        StepUntil([&] { return !path.empty(); });
        return path;
    }
};

}  // namespace

TEST_F(GalleryProviderTest, ShowsPackagedPicturesWithoutAServer) {
    GalleryProvider::Tags tags;
    Gallery().RequestGalleryTags([&](const auto& list) { tags = list; });
    EXPECT_THAT(tags, IsEmpty()) << "never inside the call";
    EXPECT_TRUE(StepUntil([&] { return !tags.empty(); }));
    // The id in the packaged list is folder_2_planets/mars. The folder_2_ prefix is cut off and
    // the slash is encoded, which gives the name under which the folder's own list is packaged.
    EXPECT_THAT(tags, ElementsAre(Pair("Mars", "planets%2Fmars")));

    GalleryProvider::MediaIds ids;
    Gallery().RequestGalleryFolderMedia(tags["Mars"], [&](const auto& list) { ids = list; });
    EXPECT_TRUE(StepUntil([&] { return !ids.empty(); }));
    // The packaged folder list has a second row whose id is the number 7; a row without a text id
    // is skipped.
    EXPECT_THAT(ids, ElementsAre("mars"));
    EXPECT_THAT(Gallery().getFolderMedia(*Gallery().getFolderId("Mars")), ElementsAre("mars"));

    const Media item = MediaData("mars");
    ASSERT_TRUE(item);
    EXPECT_EQ(TryRead(File("mars", "32x18")), Picture(32, 18));
    EXPECT_THAT(server_.Requests(), IsEmpty());
}

TEST_F(GalleryProviderTest, CallersShareOneDownload) {
    UseServer();
    server_.Serve("/-/venus", Document("venus"));
    ServePicture("/corvane-gallery-v2/venus/32x18");
    int answers = 0;
    // Both requests are made before the runtime steps, so the second finds the first under way.
    // Each answer then asks for the same file, which must be shared too: two requests in all
    // instead of four.
    for (int i = 0; i < 2; ++i)
        Gallery().RequestMediaData("venus", nullptr, [&](const Media& item) {
            Gallery().RequestMediaAttachment(item->ID, "32x18", [&](const auto&) { ++answers; });
        });
    EXPECT_TRUE(StepUntil([&] { return answers == 2; }));
    EXPECT_EQ(server_.Requests().size(), 2u) << "the document and the file";
    EXPECT_TRUE(TryRead(Kept("venus_32x18.png")));
}

TEST_F(GalleryProviderTest, AServersListReplacesThePackagedOneUnlessItIsALoginPage) {
    UseServer();
    const auto folderOfMars = [&] {
        GalleryProvider::Tags tags;
        Gallery().RequestGalleryTags([&](const auto& list) { tags = list; });
        EXPECT_TRUE(StepUntil([&] { return !tags.empty(); }));
        return tags["Mars"];
    };
    server_.Serve("/-/tags/", "<html>Room number?</html>");
    EXPECT_EQ(folderOfMars(), "planets%2Fmars");
    // A new run is needed because the list taken in the first one would otherwise still answer.
    StartAnew();
    UseServer();
    server_.Serve("/-/tags/", R"({"rows": [{"key": "Mars", "id": "folder_2_new"}]})");
    EXPECT_EQ(folderOfMars(), "new");
}

TEST_F(GalleryProviderTest, DocumentsThatCantBeReadCountAsNoneInThisRunOnly) {
    UseServer();
    // Without _attachments the document can't become a MediaItem. The failure is remembered, so
    // the second question causes no second request, but it isn't written to the cache folder, so a
    // later run can ask again.
    server_.Serve("/-/venus", R"({"_id": "venus"})");
    EXPECT_FALSE(MediaData("venus"));
    EXPECT_FALSE(MediaData("venus"));
    EXPECT_EQ(server_.Requests().size(), 1u);
    EXPECT_FALSE(TryRead(Kept("venus")));
    // The document is well formed, but its name alone has 1 << 20 = 1,048,576 letters, so what is
    // tested here is the refusal of a very large answer.
    server_.Serve("/-/moon", R"({"_id": "moon", "_attachments": {}, "data": {"name": ")" +
                                 std::string(1 << 20, 'x') + "\"}}");
    EXPECT_FALSE(MediaData("moon"));

    Engine::Files::WriteAtomically(Kept("ceres"), "damaged");
    EXPECT_FALSE(MediaData("ceres"));
    EXPECT_FALSE(TryRead(Kept("ceres"))) << "the next run loads it anew";
    // A damaged kept file doesn't hide the packaged document of the same id, whereas ceres, which
    // isn't packaged, had nothing to fall back on.
    Engine::Files::WriteAtomically(Kept("mars"), "damaged");
    EXPECT_TRUE(MediaData("mars")) << "the packaged one";
}

TEST_F(GalleryProviderTest, WhoeverWaitsHearsOfTheNextSuccess) {
    UseServer();
    server_.Serve("/-/venus", Document("venus"));
    // The first answer is a 503, later ones are the document served above.
    server_.BehaveInTurn("/-/venus", {{.status = 503}});
    int errors = 0, answers = 0;
    const auto count = [&](const Media&) { ++answers; };
    Gallery().RequestMediaData("venus", nullptr, count, [&] { ++errors; });
    EXPECT_TRUE(StepUntil([&] { return errors == 1; }));
    // The first caller has heard of the error but stays in line. The second request succeeds and
    // must answer both, hence two answers although just one was asked for after the failure.
    Gallery().RequestMediaData("venus", nullptr, count);
    EXPECT_TRUE(StepUntil([&] { return answers > 0; }));
    EXPECT_EQ(answers, 2);
}

TEST_F(GalleryProviderTest, NewsBringTheirOwnItemAndAddress) {
    auto item = std::make_shared<MediaItem>(MediaItem::FromName("News"));
    item->ID = item->MediaID = "news_2_1";
    item->Types["32x18"] = "image/png";
    item->SourceURL = server_.Url("/news/1/");
    ServePicture("/news/1/32x18");
    Media known;
    Gallery().RequestMediaData("news_2_1", item, [&](const Media& media) { known = media; });
    // There is no step between the request and this check: an item handed in by the caller is
    // answered inside the call.
    EXPECT_EQ(known, item);
    std::string path;
    Gallery().RequestMediaAttachment(*item, "32x18", [&](const std::string& p) { path = p; });
    EXPECT_TRUE(StepUntil([&] { return !path.empty(); }));
    // The file is fetched from SourceURL plus the size, /news/1/ + 32x18, and not from the
    // gallery's usual path. Its name is made of the id, the size and the extension for image/png.
    EXPECT_EQ(path, Kept("news_2_1_32x18.png"));
}

TEST_F(GalleryProviderTest, HostileNamesStayInTheFolder) {
    UseServer();
    const std::string id = "../../evil";
    // Both handlers are registered for the leading part of the path, so the test doesn't depend on
    // how the id is spelled in the address.
    server_.Handle("GET", "/-/", [&](const auto&) {
        return HttpTestServer::Response{.body = R"({"_id": "../../evil", "_attachments": {
                "1x1": {"content_type": "image/../../png"}}})"};
    });
    server_.Handle("GET", "/corvane-gallery-v2/", [&](const auto&) {
        return HttpTestServer::Response{.body = Picture(1, 1), .type = "image/png"};
    });
    ASSERT_TRUE(MediaData(id));
    const std::filesystem::path file = File(id, "1x1");
    // The id and the content type both take part in the file name and both contain "../". Neither
    // may move the file out of the gallery's folder.
    EXPECT_EQ(file.parent_path(), folder_ / "cache/Gallery");
    EXPECT_TRUE(TryRead(file));
}

TEST_F(GalleryProviderTest, FilesOfTheOldLayoutAreRenamed) {
    UseServer();
    Engine::Files::WriteAtomically(Kept("venus"), Document("venus"));
    // The old name lacks the extension. The bytes must survive under the new name without a
    // request, and nothing may stay under the old one.
    Engine::Files::WriteAtomically(Kept("venus_32x18"), "picture");
    ASSERT_TRUE(MediaData("venus"));
    EXPECT_EQ(TryRead(File("venus", "32x18")), "picture");
    EXPECT_FALSE(TryRead(Kept("venus_32x18")));
    EXPECT_THAT(server_.Requests(), IsEmpty());
}
