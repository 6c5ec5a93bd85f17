#include "engine/bridge/desktop/DesktopTextToSpeech.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <future>

#include "tests/support/Environment.h"
#include "tests/support/StepUntil.h"
#include "tests/support/TemporaryFolder.h"

namespace Engine::Desktop {
namespace {

/// Plays speech-dispatcher for one program, and agrees to all it says.
class TestVoice {
public:
    TestVoice() {
        sockaddr_un address{AF_UNIX, {}};
        path_.copy(address.sun_path, sizeof address.sun_path - 1);
        if (bind(socket_, reinterpret_cast<sockaddr*>(&address), sizeof address) ||
            listen(socket_, 1))
            throw std::runtime_error("there is no socket " + path_);
    }
    ~TestVoice() { close(socket_); }

    /// Whether it has been given a text.
    bool HasText() const { return hasText_; }

    /// Answers until the program leaves, and returns what it said.
    std::vector<std::string> Hear() {
        std::FILE* in = fdopen(accept(socket_, nullptr, nullptr), "r");
        const auto answer = [&](const std::string& text) {
            EXPECT_EQ(write(fileno(in), text.data(), text.size()), ssize_t(text.size()));
        };
        std::vector<std::string> lines;
        bool isText = false;
        for (char line[1000]; std::fgets(line, sizeof line, in);) {
            lines.emplace_back(line, std::strcspn(line, "\r\n"));
            if (!isText) {
                isText = lines.back() == "speak";
                answer("200 OK\r\n");
            } else if (lines.back() == ".") {
                isText = false;
                answer("225-1\r\n225 OK MESSAGE QUEUED\r\n");
                hasText_ = true;
            }
        }
        std::fclose(in);
        return lines;
    }

private:
    const TemporaryFolder folder_;
    const std::string path_ = folder_ / "voice";
    const Environment address_{"SPEECHD_ADDRESS", ("unix_socket:" + path_).c_str()};
    const int socket_ = socket(AF_UNIX, SOCK_STREAM, 0);
    std::atomic<bool> hasText_ = false;
};

TEST(DesktopTextToSpeechTest, TellsTheServiceWhatToSayAndHow) {
    const struct {
        std::string language;
        float rate, pitch, volume;
        std::vector<std::string> told;
    } cases[] = {
        {"en", 1, 1, 1, {"LANGUAGE en", "RATE 0", "PITCH 0", "VOLUME 100"}},
        {"zh_CN", 1.5f, 0.5f, 0.5f, {"LANGUAGE zh-CN", "RATE 58", "PITCH -100", "VOLUME 0"}},
        {"de", 9, 0, 0, {"LANGUAGE de", "RATE 100", "PITCH -100", "VOLUME -100"}},
    };
    for (const auto& c : cases) {
        TestVoice service;
        DesktopTextToSpeech voice;
        ASSERT_TRUE(voice.Start());
        voice.SetLanguage(c.language);
        voice.SetRate(c.rate);
        voice.SetPitch(c.pitch);
        voice.SetVolume(c.volume);
        EXPECT_TRUE(voice.Speak("Saturn\r\n.\r\nis up"));
        // Only now does the service say its first word, and nobody has waited for it.
        auto lines = std::async(std::launch::async, &TestVoice::Hear, &service);
        EXPECT_TRUE(StepUntil([&] { return service.HasText(); }));
        voice.Stop();
        std::vector<std::string> expected;
        for (const std::string& setting : c.told)
            expected.push_back("SET SELF " + setting);
        for (const char* line :
             {"SET SELF PRIORITY TEXT", "speak", "Saturn", "..", "is up", ".", "CANCEL SELF"})
            expected.push_back(line);
        std::vector<std::string> told = lines.get();
        told.erase(told.begin());  // who speaks
        EXPECT_EQ(told, expected);
    }
}

TEST(DesktopTextToSpeechTest, HasNoVoiceWithoutTheService) {
    const Environment address("SPEECHD_ADDRESS", "unix_socket:/nowhere/voice");
    const Environment programs("PATH", "/nowhere");
    DesktopTextToSpeech voice;
    EXPECT_FALSE(voice.Start());
    EXPECT_FALSE(voice.Speak("Saturn"));
    EXPECT_EQ(voice.Rate(), 0);
}

}  // namespace
}  // namespace Engine::Desktop
