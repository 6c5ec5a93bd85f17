/*
 * Tells whether the device has a way out by reading the kernel's route tables, unless it is
 * switched offline or given answers to repeat. The switch and the answers are state for the whole
 * program, which a reset of the application clears.
 */
#include "engine/web/Network.h"

#include <net/route.h>

#include <atomic>
#include <fstream>
#include <sstream>
#include <string>

#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"

namespace Engine::Network {

namespace {

// Atomic because `WebThread::Send`, which may run on any thread, reads it.
std::atomic<bool> offline = false;
Answers answers;

const bool Registered = [] {
    Application::OnReset([] {
        offline = false;
        answers = {};
    });
    return Runtime::AtStart([](const Options& options) { SetOffline(options.offline); });
}();

/// The kernel's tables: one route a line, with the flags in hexadecimal digits.
bool HasDefaultRoute(const char* table, size_t destinationColumn, size_t flagsColumn) {
    // A table that can't be opened gives no lines, so the result is false.
    std::ifstream file(table);
    for (std::string line; std::getline(file, line);) {
        std::istringstream columns(line);
        std::string column, destination;
        unsigned long flags = 0;
        for (size_t i = 0; columns >> column; ++i) {
            if (i == destinationColumn)
                destination = column;
            if (i == flagsColumn)
                flags = std::strtoul(column.c_str(), nullptr, 16);
        }
        // "00000000" is a default route, "0000A8C0" is not; the word "Destination" in a heading
        // fails, too.
        const bool isDefault = destination.find_first_not_of('0') == std::string::npos;
        if (isDefault && (flags & RTF_UP))
            return true;
    }
    return false;
}

}  // namespace

NetworkReachability Reachability() {
    // A given answer wins even over the offline switch.
    if (answers.reachability)
        return *answers.reachability;
    const bool reachable = !offline && (HasDefaultRoute("/proc/net/route", 1, 3) ||
                                        HasDefaultRoute("/proc/net/ipv6_route", 0, 8));
    return reachable ? NetworkReachability::LocalNetwork : NetworkReachability::None;
}

void SetOffline(bool value) {
    offline = value;
}

bool IsOffline() {
    return offline;
}

void SetAnswers(const Answers& wanted) {
    answers = wanted;
}

std::optional<bool> PingAnswer() {
    return answers.ping;
}

}  // namespace Engine::Network
