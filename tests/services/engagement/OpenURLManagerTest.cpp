/*
 * Follows links from the launch, the system and the program itself to the listeners that may take
 * them. A listener returns true to take a link; one that nobody takes is kept and offered to
 * listeners who come later. The tests record each offer as "name:url" and compare the whole
 * sequence, so missing, repeated and misplaced offers all show.
 */
#include "services/engagement/OpenURLManager.h"

#include "tests/services/ServiceTest.h"

using Corvane::OpenURLManager;

namespace {

class Links : public ServiceTest {
protected:
    /// Writes down what it hears, with `name`, and takes links that hold `wanted`.
    Engine::Subscription Listen(const std::string& name, const std::string& wanted) {
        return OpenURLManager::Instance()->OpenedByURL([=, this](const std::string& url) {
            // Written before the throw, so an offer to a failing listener is recorded too.
            heard_ += name + ":" + url + " ";
            if (wanted == "throw")
                throw std::runtime_error("out of order");
            return url.find(wanted) != std::string::npos;
        });
    }
    std::string Heard() {
        // Links are delivered while the runtime steps, so the record is read, and emptied, after
        // three frames.
        for (int i = 0; i < 3; ++i)
            runtime_->Step();
        return std::exchange(heard_, "");
    }

    std::string heard_;
};

}  // namespace

TEST_F(Links, WaitForWhoUnderstandsThem) {
    const Engine::Log::Capture log;
    device_->activity.SetIntentData("launch");
    const auto none = Listen("broken", "throw"), a = Listen("a", "a-link");
    EXPECT_EQ(Heard(), "broken:launch a:launch ");
    runtime_->Step();
    EXPECT_EQ(Heard(), "") << "offered once, also when somebody throws";

    OpenURLManager::OnOpenedByURL("a-link", "browser");
    EXPECT_EQ(Heard(), "broken:a-link a:a-link ");
    // "launch" was refused by both earlier listeners and is still waiting; only the new listener
    // is offered it, and taking it leaves nothing for "later".
    auto late = Listen("late", "launch");
    EXPECT_EQ(Heard(), "late:launch ");
    const auto later = Listen("later", "launch");
    EXPECT_EQ(Heard(), "") << "taken";
    late.Reset();
    OpenURLManager::OnOpenedByURL("b");
    EXPECT_EQ(Heard(), "broken:b a:b later:b ");
}

TEST_F(Links, OfTwoThatNobodyHeardTheLaterOneStays) {
    OpenURLManager::Instance();
    OpenURLManager::OnOpenedByURL("first");
    // No step runs between the two, so "first" was never offered to anybody when "second" replaces
    // it. In the next test each link is offered before the following one comes, and so they all
    // wait.
    OpenURLManager::OnOpenedByURL("second");
    EXPECT_EQ(Heard(), "");
    const auto a = Listen("a", "second");
    EXPECT_EQ(Heard(), "a:second ");
}

TEST_F(Links, ThatWaitKeepTheirOrder) {
    const auto broken = Listen("broken", "throw");
    const Engine::Log::Capture log;
    // The repeated "mars" isn't kept twice but moves to the end: mars, saturn becomes saturn,
    // mars, and then earth follows.
    for (const char* link : {"mars", "saturn", "mars", "earth"}) {
        OpenURLManager::OnOpenedByURL(link);
        Heard();
    }
    const auto late = Listen("late", "");
    EXPECT_EQ(Heard(), "late:saturn late:mars late:earth ");
}

TEST_F(Links, OfAnyLengthAreOneShortLineInTheLog) {
    const Engine::Log::Capture log;
    OpenURLManager::Instance();
    // The line breaks and the incomplete percent escapes must neither split the log line nor fill
    // it.
    OpenURLManager::OnOpenedByURL("kelvara2://" + std::string(100'000, '\n') + "%%%");
    Heard();
    for (const auto& line : log.Lines())
        EXPECT_LT(line.text.size(), 250u);
}

TEST_F(Links, OpenProgramsThatAreInstalled) {
    EXPECT_TRUE(OpenURLManager::CanOpenURL("kelvara2://news/"));
    EXPECT_FALSE(OpenURLManager::CanOpenURL("tessarin2://news/"));
    EXPECT_FALSE(OpenURLManager::CanOpenURL("kelvara2"));
}

TEST_F(Links, OfServersOpenWhereTheyBelong) {
    const auto own = Listen("here", "");
    // Clears what the start left, so that only the links below are compared.
    Heard();
    device_->TakeCalls();
    // A null call means that the device must not be asked: the program's own scheme goes to its
    // listeners. The last check shows that the other two weren't offered there.
    const std::pair<const char*, const char*> cases[] = {
        {"https://example.org/", "Addresses.Open(https://example.org/)"},
        {"file:///etc/passwd", "Addresses.Open(file:///etc/passwd)"},  // which refuses it
        {"kelvara2://news/", nullptr}};
    for (const auto& [url, call] : cases) {
        OpenURLManager::Open(url);
        EXPECT_EQ(device_->TakeCalls(),
                  call ? std::vector<std::string>{call} : std::vector<std::string>{})
            << url;
    }
    EXPECT_EQ(Heard(), "here:kelvara2://news/ ");
}
