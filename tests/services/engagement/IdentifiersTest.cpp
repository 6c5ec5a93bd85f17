/*
 * Checks that the application's identifier needs no setting, while the push service's returns a
 * fixed default until `PushServiceAppId` is set, and then that value.
 */
#include "services/engagement/Identifiers.h"

#include <gtest/gtest.h>

#include "engine/runtime/Runtime.h"
#include "engine/runtime/Settings.h"

TEST(Identifiers, ComeFromTheBuildFromSettingsOrSayWhatIsMissing) {
    const Engine::Runtime runtime;
    EXPECT_EQ(Corvane::AppIdentifier::ApplicationIdentifier(), "kelvara2-google");
    EXPECT_EQ(Corvane::PushServiceIdentifier::AppID(), "defaultPushServiceAppId");
    Engine::Settings::Set("PushServiceAppId", "0-1");
    EXPECT_EQ(Corvane::PushServiceIdentifier::AppID(), "0-1");
}
