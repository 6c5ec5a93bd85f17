/*
 * Checks which sections the info provider offers for the selected object, and which mode changes
 * it announces as objects are selected, stacked and removed. The fixture sets up the shared
 * services, then a test selects a stub object through SkyCore::selection, lets the provider read
 * it with UpdateData(true) and compares the provider's public members. Changing the selection does
 * not change what the provider tells of until UpdateData or AddInfoObject is called. Announcements
 * pass through SceneLinks and are kept as strings in `heard`, so their order can be compared too.
 */
#include "app/screens/info/InfoProvider.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/core/navigator/Navigator.h"
#include "app/core/scene/SceneLinks.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/state/LockObjectManager.h"
#include "app/screens/info/InfoPanelParts.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "engine/web/Network.h"
#include "foundation/device/LaterServices.h"
#include "services/online/PictureProvider.h"
#include "sky/model/IInfoObject.h"
#include "sky/model/Objects.h"
#include "sky/model/SkyObject.h"

namespace Corvane::Kelvara2 {
namespace {

using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::IsEmpty;

// Ids that switch the Missions section on and off. Missions() below gives no list in either case,
// so the id makes the difference.
constexpr int32_t WithMissions = 4, WithoutMissions = 9999;

/// An object of the sky with as much to tell as a test wants.
class SomeObject : public Sky::SkyObject, public Sky::IInfoObject {
public:
    // The tag is also the name, so "Thing" leads to text keys such as "info_Thing". The id starts
    // without missions, so a new object offers no section by itself.
    explicit SomeObject(const std::string& tag) {
        name = tag;
        id = WithoutMissions;
    }

    // The kind decides the fallback text: without an "info_Thing" the provider takes
    // "info_Planet".
    Sky::SkyObjectType type() const override { return Sky::SkyObjectType::Planet; }
    std::string tag() override { return name; }
    std::string Title() override { return "the " + name; }
    std::string ShortTitle() override { return name; }
    float GetMagnitude(SkyObject&, double, Sky::INavigator&) override { return 0; }

    std::string galleryTag() override { return name; }
    bool Allowed3D() override { return true; }
    std::vector<std::string> GetFactsIdentifiers() override { return {}; }
    std::optional<std::string> GetFiguresKind() override { return "star"; }
    std::optional<std::string> GetInfographicsKind() override { return std::nullopt; }
    // A key that is not in `figures` has no value. A value of "---" is returned as it stands, and
    // the provider must still treat it as nothing to show.
    std::optional<std::string> GetValueForKey(const std::string& key, double, SkyObject&,
                                              Sky::INavigator&) override {
        const auto value = figures.find(key);
        return value == figures.end() ? std::nullopt : std::optional(value->second);
    }
    bool AtlasAvailability() override { return true; }
    std::optional<std::vector<std::string>> Missions() override { return std::nullopt; }

    std::map<std::string, std::string> figures;
};

class SomePictures : public Service::Gallery::PictureProvider {
public:
    SomePictures() : PictureProvider(Service::Gallery::GalleryProvider::Instance()) {}
    std::string imageAttachment(const Service::Gallery::MediaItem&, bool) const override {
        return "";
    }
    // Keeps the answer instead of giving it, so a test decides when the pictures "arrive" by
    // calling `completion`.
    void MediaListByObjectTag(const std::string&,
                              std::function<void(const MediaIds&)> answer) override {
        completion = std::move(answer);
    }
    // The list that is known at once, without waiting. The provider can offer the Gallery from
    // this one during UpdateData.
    MediaIds MediaListByObjectTag(const std::string&) const override { return known; }

    std::function<void(const MediaIds&)> completion;
    MediaIds known;
};

struct InfoProviderTest : testing::Test {
    // The members exist before this body runs, so nodes can already be created in the runtime and
    // the lambdas may use `texts` and `heard`.
    InfoProviderTest() {
        InfoPanelParts::Current().Gallery = nullptr;
        Sky::Objects::Instance().FillSolarObjects();
        SkyCore::navigator = std::make_shared<Navigator>();
        SkyCore::selection = Engine::Node::Create("Selection")->Add<SelectionScript>();
        // A key without a text comes back unchanged, and the provider must take that as no
        // content, just like an empty text. Otherwise an object without texts would offer every
        // text section.
        LaterServices::Current().Localize = [this](const std::string& key, const std::string&) {
            const auto text = texts.find(key);
            return text == texts.end() ? key : text->second;
        };
        // The Wiki section needs a network, so there is one unless a test takes it away.
        Engine::Network::SetAnswers({Engine::NetworkReachability::LocalNetwork, {}});
        modes = SceneLinks::Current().InfoModeChanged.Add(
            [this](const std::string& mode, Sky::IInfoObject* object) {
                heard.push_back(mode + " of " + (object ? object->tag() : "nothing"));
            });
    }
    // Runs before the members are destroyed, so selection and navigator are let go while the
    // runtime still exists.
    ~InfoProviderTest() override {
        SkyCore::selection = nullptr;
        SkyCore::navigator = nullptr;
    }

    // Takes a plain pointer to an object on the test's stack, and null for no selection. The
    // provider learns of it at its next UpdateData or AddInfoObject.
    static void Select(SomeObject* object) { SkyCore::selection->SetSelectedObject(object); }

    // Declared first, so it is destroyed last, after the subscription and the containers its
    // handler uses.
    Engine::Runtime runtime{Engine::Options{}};
    std::map<std::string, std::string> texts;
    std::vector<std::string> heard;
    // Declared after `heard`, so it goes before the vector that its handler writes to.
    Engine::Subscription modes;
    InfoProvider& provider = InfoProvider::Instance();
};

// Tries every combination of the eight sections, 256 in all, to show that none depends on another
// and that the order stays the same.
TEST_F(InfoProviderTest, OffersSectionsThatHaveContent) {
    const auto pictures = std::make_shared<SomePictures>();
    InfoPanelParts::Current().Gallery = pictures;
    // Read at each call, so the table below can switch it. The one event is a null pointer, as the
    // length of the list is what counts here.
    bool hasEvents = false;
    InfoPanelParts::Current().CalendarEvents = [&](Sky::IInfoObject&) {
        return std::vector<std::shared_ptr<CalendarEvent>>(hasEvents ? 1 : 0);
    };
    SomeObject object("Thing");
    Select(&object);
    // In the order in which they are offered.
    const std::pair<const char*, std::function<void(bool)>> sections[] = {
        {"Figures", [&](bool on) { object.figures["RA"] = on ? "1h" : "---"; }},
        {"GenInfo", [&](bool on) { texts["info_Thing"] = on ? "It is." : ""; }},
        {"Myth", [&](bool on) { texts["legend_Thing"] = on ? "It was." : ""; }},
        {"Missions", [&](bool on) { object.id = on ? WithMissions : WithoutMissions; }},
        {"Interior", [&](bool on) { texts["interior_Thing"] = on ? "Rock." : ""; }},
        {"Calendar", [&](bool on) { hasEvents = on; }},
        {"Gallery", [&](bool on) { pictures->known.resize(on ? 2 : 0); }},
        {"Wiki", [&](bool on) { texts["wiki_Thing"] = on ? "https://example.org" : ""; }}};
    // Bit i of `choice` stands for section i: 5 is binary 101, which switches on Figures and Myth
    // and switches the other six off. Each section is set in every round, so nothing is left over
    // from the round before.
    for (unsigned choice = 0; choice < 1u << std::size(sections); ++choice) {
        std::vector<std::string> expected;
        for (size_t i = 0; i < std::size(sections); ++i) {
            const bool on = choice >> i & 1;
            sections[i].second(on);
            if (on)
                expected.emplace_back(sections[i].first);
        }
        // Stops at the first wrong combination, as the following ones would mostly repeat the same
        // failure.
        provider.UpdateData(true);
        ASSERT_THAT(provider.availableItems, ElementsAreArray(expected));
    }

    // The last round left all sections on, so the Wiki has its text and can be missing here for
    // want of a network alone.
    Engine::Network::SetAnswers({Engine::NetworkReachability::None, {}});
    provider.UpdateData(false);
    EXPECT_FALSE(provider.IsInfoItemAvailable("Wiki")) << "without a network";
    // The network is back before the lock is set, which leaves the lock as the one reason for the
    // missing Wiki.
    Engine::Network::SetAnswers({Engine::NetworkReachability::Carrier, {}});
    LockObjectManager::SetLockOrganization("Brennick");
    provider.UpdateData(false);
    EXPECT_FALSE(provider.IsInfoItemAvailable("Wiki")) << "in an exhibition";
    Select(nullptr);
    provider.UpdateData(true);
    EXPECT_THAT(provider.availableItems, IsEmpty());
}

TEST_F(InfoProviderTest, OffersPicturesWhenTheyHaveCome) {
    const auto pictures = std::make_shared<SomePictures>();
    InfoPanelParts::Current().Gallery = pictures;
    SomeObject object("Thing");
    Select(&object);
    // Asks for the pictures as well, which stores the provider's callback in `completion`. As
    // `known` is still empty, there is no Gallery yet.
    provider.UpdateData(true);
    EXPECT_THAT(provider.availableItems, IsEmpty());
    int told = 0;
    const Engine::Subscription populate = provider.PopulateGallery.Add([&] { ++told; });
    pictures->known = {"a"};
    // The late answer must add the section by itself, without another UpdateData, and tell its
    // listeners once.
    pictures->completion(pictures->known);
    EXPECT_EQ(told, 1);
    EXPECT_THAT(provider.availableItems, ElementsAre("Gallery"));
}

// There is no "info_Thing", so the provider goes on to the text of the object's type,
// "info_Planet".
TEST_F(InfoProviderTest, TellsOfAnObjectWithoutTextsWhatItsKindIs) {
    texts["info_Planet"] = "Planets go round stars.";
    SomeObject object("Thing");
    Select(&object);
    provider.UpdateData(true);
    EXPECT_EQ(provider.generalInfoBody, "Planets go round stars.");
}

/// Whoever follows the modes closes what was opened at the old object, so it must still be there.
TEST_F(InfoProviderTest, EndsTheOldModeBeforeItChangesTheObject) {
    SomeObject mars("Mars"), phobos("Phobos");
    Select(&mars);
    provider.UpdateData(true);
    // The identifier carries the prefix "Menu", while the announcement names the mode without it.
    provider.OnInfoItemOpen("MenuInterior");
    EXPECT_THAT(heard, ElementsAre("Interior of Mars"));
    // The selection is Phobos now but the provider still tells of Mars. This difference is what
    // makes the button appear, with the new object's full title as its caption.
    Select(&phobos);
    EXPECT_TRUE(provider.ShowInfoButton());
    EXPECT_EQ(provider.InfoButtonCaption(), "the Phobos");
    // The empty mode is announced with Mars, not Phobos, which shows that the old mode ends before
    // the object is replaced.
    provider.UpdateData(true);
    EXPECT_THAT(heard, ElementsAre("Interior of Mars", " of Mars"));
    EXPECT_EQ(provider.Title(), "Phobos");
    EXPECT_FALSE(provider.ShowInfoButton());
    provider.OnInfoItemOpen("");
    EXPECT_EQ(heard.back(), " of Phobos");
}

// AddInfoObject puts Phobos on top of Mars and keeps the mode of Mars. The first removal returns
// true and announces that mode again; the second finds nothing below, returns false and ends the
// mode while still naming Mars.
TEST_F(InfoProviderTest, ComesBackToTheObjectBelow) {
    SomeObject mars("Mars"), phobos("Phobos");
    Select(&mars);
    provider.UpdateData(true);
    provider.OnInfoItemOpen("MenuMissions");
    Select(&phobos);
    provider.AddInfoObject();
    provider.OnInfoItemOpen("MenuMyth");
    EXPECT_TRUE(provider.RemoveInfoObject());
    EXPECT_EQ(provider.InfoObject(), &mars);
    EXPECT_EQ(provider.InfoMode(), "MenuMissions");
    EXPECT_FALSE(provider.RemoveInfoObject());
    EXPECT_EQ(provider.InfoObject(), nullptr);
    EXPECT_THAT(heard,
                ElementsAre("Missions of Mars", "Myth of Phobos", "Missions of Mars", " of Mars"));
}

}  // namespace
}  // namespace Corvane::Kelvara2
