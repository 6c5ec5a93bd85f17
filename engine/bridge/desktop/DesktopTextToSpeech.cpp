#include "engine/bridge/desktop/DesktopTextToSpeech.h"

#include <libspeechd.h>
#include <pthread.h>

#include <condition_variable>
#include <csignal>
#include <filesystem>
#include <thread>

#include "engine/bridge/StartProgram.h"
#include "engine/core/Log.h"

namespace Engine::Desktop {

namespace {

/// What is said, and how, in the service's own measures from −100 to 100.
struct Words {
    std::string text;
    std::string language;
    int rate;
    int pitch;
    int volume;
};

/// Both twice and half the usual are the ends of the scale.
int FromFactor(float factor) {
    return factor > 0 ? int(std::lround(std::clamp(100 * std::log2(factor), -100.f, 100.f))) : -100;
}

int FromVolume(float volume) {
    return volume > 0 ? int(std::lround(std::min(200 * volume - 100, 100.f))) : -100;
}

using Address = std::unique_ptr<SPDConnectionAddress, decltype(&SPDConnectionAddress__free)>;
using Connection = std::unique_ptr<SPDConnection, decltype(&spd_close)>;

/// None, with a log line, without a service.
Connection Connect() {
    char* error = nullptr;
    Connection connection(
        spd_open2("kelvara2", "main", nullptr, SPD_MODE_SINGLE, nullptr, 1, &error), spd_close);
    if (!connection) {
        const std::string_view reason = error ? error : "no connection";
        Log::Warning(fmt::format("Speech: {}", reason.substr(0, reason.find('\n'))));
    }
    std::free(error);
    return connection;
}

bool Say(SPDConnection* connection, const Words& words) {
    return connection && spd_set_language(connection, words.language.c_str()) == 0 &&
           spd_set_voice_rate(connection, words.rate) == 0 &&
           spd_set_voice_pitch(connection, words.pitch) == 0 &&
           spd_set_volume(connection, words.volume) == 0 &&
           spd_say(connection, SPD_TEXT, words.text.c_str()) >= 0;
}

}  // namespace

/// The thread that talks to the service. It may hang there, so nobody waits long for its end.
class DesktopTextToSpeech::Speaker {
public:
    static std::shared_ptr<Speaker> Start() {
        auto speaker = std::make_shared<Speaker>();
        std::thread([speaker] { speaker->Work(); }).detach();
        return speaker;
    }

    bool Works() const { return works_; }

    void Say(Words words) {
        const std::scoped_lock lock(mutex_);
        next_ = std::move(words);
        changed_.notify_all();
    }

    void End() {
        const std::scoped_lock lock(mutex_);
        isEnding_ = true;
        changed_.notify_all();
    }

    void AwaitEnd() {
        constexpr std::chrono::milliseconds Patience{300};
        std::unique_lock lock(mutex_);
        changed_.wait_for(lock, Patience, [this] { return !works_; });
    }

private:
    void Work() {
        static std::mutex library;  // It keeps its commands in static buffers.
        const std::scoped_lock turn(library);

        // Writing to a service that has gone away shall fail, not end the program.
        sigset_t signals;
        sigemptyset(&signals);
        sigaddset(&signals, SIGPIPE);
        pthread_sigmask(SIG_BLOCK, &signals, nullptr);

        Connection connection = Connect();
        while (connection) {
            const std::optional<Words> words = AwaitWords();
            if (!words) {
                spd_cancel(connection.get());
                break;
            }
            if (Desktop::Say(connection.get(), *words))
                continue;
            connection = Connect();  // The service may have been started anew.
            if (!Desktop::Say(connection.get(), *words))
                Log::Warning("Speech: the service doesn't take the text");
        }
        connection.reset();
        const std::scoped_lock lock(mutex_);
        works_ = false;
        changed_.notify_all();
    }

    /// None at the end.
    std::optional<Words> AwaitWords() {
        std::unique_lock lock(mutex_);
        changed_.wait(lock, [this] { return isEnding_ || next_; });
        return isEnding_ ? std::nullopt : std::exchange(next_, std::nullopt);
    }

    std::mutex mutex_;
    std::condition_variable changed_;
    std::optional<Words> next_;
    bool isEnding_ = false;
    std::atomic<bool> works_ = true;
};

DesktopTextToSpeech::~DesktopTextToSpeech() {
    const auto speaker = speaker_;
    Stop();
    if (speaker)
        speaker->AwaitEnd();
}

bool DesktopTextToSpeech::Start() {
    if (Speaks())
        return true;
    const Address address(spd_get_default_address(nullptr), SPDConnectionAddress__free);
    const bool isThere = address && (address->method != SPD_METHOD_UNIX_SOCKET ||
                                     std::filesystem::exists(address->unix_socket_name));
    if (!isThere && !HasProgram("speech-dispatcher"))
        return false;
    speaker_ = Speaker::Start();
    return true;
}

bool DesktopTextToSpeech::Speak(const std::string& text) {
    if (!Speaks())
        return false;
    Words words{text, language_, FromFactor(rate_), FromFactor(pitch_), FromVolume(volume_)};
    std::ranges::replace(words.language, '_', '-');
    speaker_->Say(std::move(words));
    return true;
}

void DesktopTextToSpeech::Stop() {
    if (speaker_)
        speaker_->End();
    speaker_.reset();
}

bool DesktopTextToSpeech::Speaks() const {
    return speaker_ && speaker_->Works();
}

}  // namespace Engine::Desktop
