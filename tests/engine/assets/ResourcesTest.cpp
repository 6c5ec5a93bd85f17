/*
 * Checks how Resources::Load finds files below resources/, decodes their text and shares the
 * loaded objects. Each test writes its files through TemporaryContent and then asks for them by
 * path. A loaded object is shared within a thread as long as a reference holds it; after that, or
 * on another thread, a load gives a different object.
 */
#include "engine/assets/Resources.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/core/Classes.h"
#include "engine/core/Log.h"
#include "tests/support/TemporaryContent.h"

using namespace Engine;

TEST(Resources, LoadsTextsByPathWithoutExtension) {
    const TemporaryContent content{{"resources/MissionOrbits/Voyager 1.txt",
                                    "\xEF\xBB\xBF"
                                    "a\n"},
                                   {"resources/Version 1.2.json", "{}"},
                                   {"resources/Names.strings", std::string("\xFF\xFE"
                                                                           "h\0i\0",
                                                                           6)},
                                   {"resources/Notes.doc", "x"}};
    const auto text = Resources::Load<TextAsset>("MissionOrbits/Voyager 1");
    ASSERT_TRUE(text);
    EXPECT_EQ(text->Name(), "Voyager 1");
    EXPECT_EQ(text->Text(), "a\n");
    // The byte order mark stays in the bytes but not in the text: 3 + 2 = 5.
    EXPECT_EQ(text->Bytes().size(), 5u);
    // UTF-16 is told by its mark FF FE; the 6 bytes become two characters.
    EXPECT_EQ(Resources::Load<TextAsset>("Names")->Text(), "hi");
    EXPECT_TRUE(Resources::Load<TextAsset>("Version 1.2"));
    for (const char* missing : {"missionorbits/Voyager 1", "Voyager 1", "Notes", "",
                                "MissionOrbits", "MissionOrbits/Voyager 1.txt", "Names#part"})
        EXPECT_FALSE(Resources::Load<TextAsset>(missing)) << missing;
    EXPECT_FALSE(Resources::Load<DataAsset>("Names"));
}

TEST(Resources, GiveTheSameObjectWhileSomebodyHoldsIt) {
    const TemporaryContent content{{"resources/A.txt", "one"}};
    auto first = Resources::Load<TextAsset>("A");
    // The id is compared because a new object could get the old one's address.
    const int id = first->InstanceId();
    EXPECT_EQ(Resources::Load<Asset>("A"), first);
    first = nullptr;
    first = Resources::Load<TextAsset>("A");
    EXPECT_NE(first->InstanceId(), id);

    // Given up on another thread, found again before that was noticed.
    std::thread([last = std::move(first)]() mutable { last = nullptr; }).join();
    first = Resources::Load<TextAsset>("A");
    // Called after the load on purpose: it must not free the object that was just handed out.
    Object::FreeReleased();
    ASSERT_TRUE(first);
    EXPECT_EQ(first->Text(), "one");

    Resources::Unload(first.Get());
    EXPECT_FALSE(first);
    EXPECT_TRUE(Resources::Load<TextAsset>("A"));
}

TEST(Resources, OtherThreadsGetObjectsOfTheirOwn) {
    const TemporaryContent content{{"resources/A.txt", "one"}};
    const auto mine = Resources::Load<TextAsset>("A");
    std::thread([&] {
        const auto own = Resources::Load<TextAsset>("A");
        EXPECT_NE(own, mine);
        EXPECT_EQ(own->Text(), "one");
    }).join();
    Object::FreeReleased();
}
