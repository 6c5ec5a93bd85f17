#include "engine/runtime/DeviceProfile.h"

#include <gtest/gtest.h>

#include "engine/runtime/Application.h"
#include "engine/runtime/Screen.h"

namespace Engine {

TEST(DeviceProfile, ReadsLocalesAsTheSystemWritesThem) {
    const std::array<const char*, 3> cases[] = {{"de_DE.UTF-8", "de", "DE"}, {"pt-BR", "pt", "BR"},
                                                {"C.UTF-8", "en", "US"},     {"", "en", "US"},
                                                {"sr_RS@latin", "sr", "RS"}, {"fr", "fr", ""}};
    for (const auto& [locale, language, country] : cases) {
        DeviceProfile profile;
        profile.SetLocale(locale);
        EXPECT_EQ(profile.language, language) << locale;
        EXPECT_EQ(profile.country, country) << locale;
    }
}

TEST(Screen, FollowsTheProfileAndTheWindow) {
    DeviceProfile& profile = DeviceProfile::Current();
    EXPECT_FALSE(profile.UseScreenOf("watch"));
    ASSERT_TRUE(profile.UseScreenOf("phone"));
    EXPECT_EQ(Screen::SafeArea(), (Rect{0, 60, 1080, 2180}));
    Screen::SetSize(800, 1000);
    EXPECT_EQ(Screen::Width(), 800);
    EXPECT_EQ(Screen::SafeArea(), (Rect{0, 60, 800, 840}));
    EXPECT_EQ(Display::RenderingHeight(), 1000);
    EXPECT_EQ(Display::SystemHeight(), 2340);
    Application::RunResetActions();
    EXPECT_EQ(Screen::Width(), 1280);
}

}  // namespace Engine
