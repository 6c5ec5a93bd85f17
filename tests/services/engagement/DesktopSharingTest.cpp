/*
 * Checks where pictures are saved and how mails and folders are handed to the desktop's command
 * line programs. Shell scripts in a temporary `bin` folder stand in for those programs: each
 * writes its arguments to a ".heard" file and ends with a chosen exit code. The tests start an
 * action, step the runtime until the callback or that file arrives, and compare the arguments word
 * for word. Home, configuration, data and program paths point into the same temporary folder.
 */
#include "services/engagement/DesktopSharing.h"

#include <gmock/gmock.h>

#include "engine/bridge/Bridge.h"
#include "engine/core/Errors.h"
#include "engine/render/ImageCodec.h"
#include "engine/runtime/Files.h"
#include "services/engagement/PicturesFolder.h"
#include "services/engagement/Sharing.h"
#include "tests/services/ServiceTest.h"
#include "tests/support/Environment.h"

using namespace Corvane;
using testing::ContainsRegex;
using testing::HasSubstr;
using Result = Corvane::Interface::SharingResult;
namespace fs = std::filesystem;

namespace {

/// With a home of its own, and "xdg-email" and "gdbus" that write down what they are given.
class DesktopSharingTest : public ServiceTest {
protected:
    void Write(const std::string& name, const std::string& text) {
        Engine::Files::WriteAtomically(folder_ / name, text);
    }
    /// A program that writes its arguments, a line each, and ends with that code.
    void MakeProgram(const std::string& name, int exitCode) {
        const fs::path heard = folder_ / (name + ".heard");
        // The script writes to ".new" and renames it when done, because `HeardBy` reads as soon as
        // the ".heard" file exists and could otherwise find half of the arguments.
        Write("bin/" + name, "#!/bin/sh\nprintf '%s\\n' \"$@\" >'" + heard.string() +
                                 ".new'\nmv '" + heard.string() + ".new' '" + heard.string() +
                                 "'\nexit " + std::to_string(exitCode) + "\n");
        fs::permissions(folder_ / ("bin/" + name), fs::perms::owner_all);
    }
    /// How the mail ended.
    Result Mail(const std::string& to, const std::string& subject, const std::string& text,
                const std::string& attachment) {
        Engine::Bridge::Current().Install<Engine::Android::Sharing>(
            std::make_shared<DesktopSharing>());
        auto& sharing = Interface::Sharing::Instance();
        std::optional<Result> ended;
        // Declared after `ended`, which its handler refers to, so the subscription goes first when
        // the method returns.
        const auto finished = sharing.onSharingFinished.Add(
            [&](Interface::SharingMode, Result result) { ended = result; });
        sharing.ShareEmail(text, attachment, subject, to);
        StepUntil([&] { return ended.has_value(); });
        // If the steps ran out without an answer, `value()` throws and the test fails here.
        return ended.value();
    }
    std::string HeardBy(const std::string& name) {
        // The file stays after reading, so after a second run of the same program the wait could
        // end with what the first run wrote.
        const fs::path heard = folder_ / (name + ".heard");
        StepUntil([&] { return fs::exists(heard); });
        return Engine::Files::Read(heard);
    }

    // `folder_` belongs to the base class and is complete before these members are initialised;
    // the base constructor's `Restart` has run by then too.
    const Environment home_{"HOME", (folder_ / "home").c_str()};
    const Environment config_{"XDG_CONFIG_HOME", (folder_ / "home/.config").c_str()};
    const Environment data_{"XDG_DATA_HOME", (folder_ / "home/share").c_str()};
    // The own `bin` comes first so that its scripts are found before installed programs of the
    // same name; the old path follows because the scripts call `mv`.
    const Environment path_{"PATH",
                            ((folder_ / "bin").string() + ":" + std::getenv("PATH")).c_str()};
};

std::string Picture() {
    Engine::ImageCodec::Image image{2, 1, Engine::TextureFormat::RGB24, {}, {}};
    // Two pixels in one row at three bytes each make 6 bytes.
    image.pixels.resize(6);
    return Engine::ImageCodec::EncodePng(image);
}

}  // namespace

TEST_F(DesktopSharingTest, PicturesLieWhereThePersonKeepsThem) {
    EXPECT_EQ(PicturesFolder::Path(), folder_ / "data/Pictures") << "a run with its own folders";
    // With the data folder below XDG_DATA_HOME the pictures go to the home folder instead: to
    // "Pictures" while there is no user-dirs.dirs, and then to the folder named there, with $HOME
    // filled in.
    Engine::Application::SetFolders({.data = folder_ / "home/share/kelvara2"});
    EXPECT_EQ(PicturesFolder::Path(), folder_ / "home/Pictures/Kelvara 2");
    Write("home/.config/user-dirs.dirs",
          "# Folders\nXDG_MUSIC_DIR=\"$HOME/Musik\"\nXDG_PICTURES_DIR=\"$HOME/Bilder\"\n");
    EXPECT_EQ(PicturesFolder::Path(), folder_ / "home/Bilder/Kelvara 2");
}

TEST_F(DesktopSharingTest, PicturesGetNamesOfTheirOwn) {
    Write("a.png", Picture());
    const fs::path source = folder_ / "a.png", folder = folder_ / "data/Pictures";
    // The cases share one folder, so their order counts: the second "Saturn" gets a number, while
    // the third lies in an album and needs none. Slashes and control characters become "-" and
    // leading dots go, so "../../etc/passwd" ends as "-..-etc-passwd" and the album ".." leaves no
    // folder at all.
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"Saturn", "", "Saturn.png"},
        {"Saturn", "", "Saturn (2).png"},
        {"Saturn", "My sky", "My sky/Saturn.png"},
        {"../../etc/passwd", "..", "-..-etc-passwd.png"},
        {"Saturn\nrings/\x01", "a/b", "a-b/Saturn-rings--.png"}};
    for (const auto& [title, album, name] : cases)
        EXPECT_EQ(PicturesFolder::Save(source, title, album), folder / name);
    const fs::path first = PicturesFolder::Save(source), second = PicturesFolder::Save(source);
    EXPECT_THAT(first.filename().string(), HasSubstr("Kelvara 2 "));
    EXPECT_NE(first, second);
    // The content decides, not the ending: text in a ".png" is refused.
    Write("b.png", "no picture");
    EXPECT_THROW(PicturesFolder::Save(folder_ / "b.png"), Engine::FormatError);
}

TEST_F(DesktopSharingTest, AMailHoldsTextAndPictureAndNoOtherOption) {
    MakeProgram("xdg-email", 0);
    Write("a.png", Picture());
    const std::string picture = folder_ / "a.png";
    // The recipient looks like an option and also carries a "?cc=" part. Behind "mailto:" its "=",
    // "/", "?" and space are percent-encoded, so it can neither become an option nor add a header;
    // the subject "-s" stays the value of "--subject".
    EXPECT_EQ(Mail("--attach=/etc/passwd a@b.org?cc=c", "-s", "Look", picture), Result::Success);
    EXPECT_EQ(HeardBy("xdg-email"), "--utf8\n--subject\n-s\n--body\nLook\n--attach\n" + picture +
                                        "\n"
                                        "mailto:--attach%3D%2Fetc%2Fpasswd%20a@b.org%3Fcc%3Dc\n");
    MakeProgram("xdg-email", 3);
    EXPECT_EQ(Mail("a@b.org", "", "", ""), Result::Error) << "no mail program";
    const Environment nowhere("PATH", "/nowhere");
    EXPECT_EQ(Mail("a@b.org", "", "", ""), Result::Error) << "no desktop";
}

TEST_F(DesktopSharingTest, WithoutAFileManagerThatMarksFilesTheFolderOpens) {
    // The failing `gdbus` forces the second way, `xdg-open`, which gets the folder instead of the
    // file.
    MakeProgram("gdbus", 1);
    MakeProgram("xdg-open", 0);
    bool hasFailed = false;
    const auto show = [&] {
        DesktopSharing::ShowInFolder("/home/it's, me/a.png", [&] { hasFailed = true; });
    };
    show();
    // The quote, comma and space are encoded as %27, %2C and %20, since the address stands in
    // quotes inside a list; `xdg-open` gets the plain path as one argument.
    EXPECT_THAT(HeardBy("gdbus"),
                ContainsRegex("\n\\['file:///home/it%27s%2C%20me/a.png'\\]\n'[^']+_TIME[0-9]+'\n"));
    EXPECT_EQ(HeardBy("xdg-open"), "/home/it's, me\n");
    EXPECT_FALSE(hasFailed);
    MakeProgram("xdg-open", 3);
    show();
    EXPECT_TRUE(StepUntil([&] { return hasFailed; })) << "no file manager at all";
}
