#pragma once

#include <memory>
#include <string>

namespace Corvane {

/// A voice. 1 is the usual rate, pitch and volume.
class ITextToSpeechImpl {
public:
    virtual ~ITextToSpeechImpl() = default;

    virtual float SpeechRate() const = 0;
    virtual void SetSpeechRate(float value) = 0;
    virtual float Pitch() const = 0;
    virtual void SetPitch(float value) = 0;
    virtual float Volume() const = 0;
    virtual void SetVolume(float value) = 0;
    virtual void Speak(const std::string& stringToSpeak, const std::string& localeId) = 0;
    virtual bool IsAvailable() const = 0;
};

/// The device's voice. Where there is none, the values are 0 and nothing is said.
class TextToSpeechAndroidImpl : public ITextToSpeechImpl {
public:
    TextToSpeechAndroidImpl();

    float SpeechRate() const override;
    void SetSpeechRate(float value) override;
    float Pitch() const override;
    void SetPitch(float value) override;
    float Volume() const override;
    void SetVolume(float value) override;
    /// In the program's language, whatever `localeId` says.
    void Speak(const std::string& stringToSpeak, const std::string& localeId) override;
    bool IsAvailable() const override { return true; }

    /// Silence, for good.
    void Dispose();

private:
    bool hasPlugin_;
};

/// Writes into the log what it is to say.
class TextToSpeechFakeImpl : public ITextToSpeechImpl {
public:
    float SpeechRate() const override { return speechRate_; }
    void SetSpeechRate(float value) override { speechRate_ = value; }
    float Pitch() const override { return pitch_; }
    void SetPitch(float value) override { pitch_ = value; }
    float Volume() const override { return volume_; }
    void SetVolume(float value) override { volume_ = value; }
    void Speak(const std::string& stringToSpeak, const std::string& localeId) override;
    bool IsAvailable() const override { return true; }

private:
    float speechRate_ = 1, pitch_ = 1, volume_ = 1;
};

/// Reads texts aloud. Main thread.
class TextToSpeech {
public:
    /// Looks for the device's voice at the first question.
    static ITextToSpeechImpl& Instance();
};

}  // namespace Corvane
