/*
 * Speaks with and without a voice on the device and compares the calls it received.
 */
#include "services/engagement/TextToSpeech.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "tests/services/ServiceTest.h"

using testing::ElementsAre;

using TextToSpeechTest = ServiceTest;

TEST_F(TextToSpeechTest, SpeaksTheProgramsLanguageWhereThereIsAVoice) {
    for (const bool hasVoice : {true, false}) {
        Restart("de_DE");
        device_->textToSpeech.available = hasVoice;
        device_->TakeCalls();
        Corvane::TextToSpeechAndroidImpl voice;
        // True in both rounds, so it doesn't tell whether there is a voice.
        EXPECT_TRUE(voice.IsAvailable());
        voice.SetSpeechRate(1.5f);
        voice.SetPitch(0.5f);
        voice.SetVolume(0.25f);
        voice.Speak("", "en");
        // The program's language, "de" from "de_DE", wins over the "en" given here; the empty text
        // before it never reaches the device.
        voice.Speak("Der Saturn", "en");
        const std::tuple values(voice.SpeechRate(), voice.Pitch(), voice.Volume());
        voice.Dispose();
        // A second Dispose adds no second Stop, and Speak is ignored afterwards.
        voice.Dispose();
        voice.Speak("Zu spät", "de");
        if (hasVoice) {
            EXPECT_EQ(values, std::tuple(1.5f, 0.5f, 0.25f));
            EXPECT_EQ(device_->textToSpeech.language, "de");
            EXPECT_THAT(device_->TakeCalls(),
                        ElementsAre("TextToSpeech.Start()", "TextToSpeech.Speak(Der Saturn)",
                                    "TextToSpeech.Stop()"));
        } else {
            // Without a voice the values set above aren't kept.
            EXPECT_EQ(values, std::tuple(0.f, 0.f, 0.f));
            EXPECT_THAT(device_->TakeCalls(), ElementsAre("TextToSpeech.Start()"));
        }
    }
}
