#include <fmt/format.h>

#include <thread>

#include "engine/bridge/StartProgram.h"
#include "engine/bridge/desktop/DesktopNotices.h"
#include "engine/render/Window.h"
#include "engine/runtime/Application.h"

// kelvara2-notify FILE: shows the notices of a list that are due, while the program that plans them
// isn't running. It stays until the last one is closed, since many desktops close those whose
// sender has gone, and a click starts the program. Ends with 1 when something is left to show.

using namespace Engine;
using namespace std::chrono_literals;

int main(int argc, char** argv) {
    if (argc != 2) {
        fmt::print(stderr, "usage: kelvara2-notify FILE\n");
        return 2;
    }
    const auto bus = std::make_shared<Desktop::DesktopBus>(Desktop::DesktopBus::Which::Session);
    const auto program = bus->Watch(Application::BundleId());
    Desktop::DesktopNotices notices(bus, argv[1]);
    // Just after a login there may be no display yet, and a click would open nothing.
    if (!Window::HasDisplayServer())
        return notices.HasDue() ? 1 : 0;
    // The bus says who is there a moment later.
    for (int i = 0; i < 200 && bus->Connected() && !notices.board.Here(); ++i)
        std::this_thread::sleep_for(10ms);
    do {
        if (!program->Here())
            notices.ShowDue();
        // The program that runs meanwhile takes over what this one is started with.
        while (const auto payload = notices.board.AwaitClick({}, 1s))
            StartProgram({ProgramBeside("kelvara2"), "--notification=" + *payload});
    } while (notices.board.IsBusy() && bus->Connected());
    return notices.HasDue() ? 1 : 0;
}
