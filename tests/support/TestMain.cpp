#include <dlfcn.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>

#include "engine/core/Log.h"
#include "tests/support/TemporaryFolder.h"

namespace {

/// An error line that no Log::Capture saw is a fault that the test didn't expect.
class UnexpectedErrors : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override { Engine::Log::TakeUnclaimedErrors(); }
    void OnTestEnd(const testing::TestInfo&) override {
        for (const std::string& text : Engine::Log::TakeUnclaimedErrors())
            ADD_FAILURE() << "unexpected error line: " << text;
    }
};

/// No test reads or writes what belongs to the person who runs it.
void UseFoldersIn(const TemporaryFolder& folder) {
    setenv("KELVARA2_DATA", (folder / "data").c_str(), true);
    setenv("KELVARA2_CACHE", (folder / "cache").c_str(), true);
    setenv("KELVARA2_CONFIG", (folder / "config").c_str(), true);
}

/// Memory checks forgive the graphics driver by its name (cmake/lsan.supp), and can only name a
/// library that is still there at the end.
void KeepGraphicsDriver() {
#ifdef __SANITIZE_ADDRESS__
    dlopen("/usr/lib/x86_64-linux-gnu/dri/swrast_dri.so", RTLD_LAZY);
#endif
}

}  // namespace

int main(int argc, char** argv) {
    KeepGraphicsDriver();
    const TemporaryFolder folder;
    UseFoldersIn(folder);
    testing::InitGoogleMock(&argc, argv);
    // In front of the printer, which closes a test when it hears of its end.
    auto& listeners = testing::UnitTest::GetInstance()->listeners();
    testing::TestEventListener* printer = listeners.Release(listeners.default_result_printer());
    listeners.Append(new UnexpectedErrors);
    listeners.Append(printer);
    return RUN_ALL_TESTS();
}
