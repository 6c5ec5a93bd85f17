#pragma once

#include <memory>
#include <optional>
#include <string>

namespace Engine {

enum class NetworkReachability { None = 0, Carrier = 1, LocalNetwork = 2 };

/// What the device knows about its connection. Main thread.
namespace Network {

/// A local network when there is a route out.
NetworkReachability Reachability();

/// Every request fails at once, as on a device without any network. Holds until the layer ends.
void SetOffline(bool offline);
bool IsOffline();

/// What tests want to hear instead of the truth, until the layer ends.
struct Answers {
    std::optional<NetworkReachability> reachability{};
    std::optional<bool> ping{};  // whether pings are answered
};
void SetAnswers(const Answers& answers);
std::optional<bool> PingAnswer();

}  // namespace Network

/// Asks one machine for a sign of life, once.
class Ping {
public:
    /// A numeric address, as in "192.0.2.1". Of anything else no answer comes.
    explicit Ping(const std::string& address);
    ~Ping();
    Ping(const Ping&) = delete;
    Ping& operator=(const Ping&) = delete;

    /// Whether it has answered.
    bool IsDone();

private:
    void Ask(const struct addrinfo& address);

    int socket_ = -1;
    bool connects_ = false;  // a TCP connection instead of an echo
    bool answered_ = false;
};

}  // namespace Engine
