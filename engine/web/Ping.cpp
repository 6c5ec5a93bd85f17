#include <netdb.h>
#include <netinet/in.h>
#include <netinet/ip_icmp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>

#include "engine/web/Network.h"

namespace Engine {

namespace {

constexpr std::uint8_t EchoRequest6 = 128;
// Name servers, which people use as the machine that is always there, take connections here.
constexpr const char* TcpPort = "53";

}  // namespace

Ping::Ping(const std::string& address) {
    addrinfo wanted{};
    wanted.ai_flags = AI_NUMERICHOST | AI_NUMERICSERV;
    wanted.ai_socktype = SOCK_STREAM;
    addrinfo* found = nullptr;
    if (Network::IsOffline() || getaddrinfo(address.c_str(), TcpPort, &wanted, &found) != 0)
        return;
    Ask(*found);
    freeaddrinfo(found);
}

/// An echo, where programs without rights may send one, or else a connection.
void Ping::Ask(const addrinfo& address) {
    const bool v6 = address.ai_family == AF_INET6;
    constexpr int Flags = SOCK_NONBLOCK | SOCK_CLOEXEC;
    socket_ =
        socket(address.ai_family, SOCK_DGRAM | Flags, v6 ? int(IPPROTO_ICMPV6) : int(IPPROTO_ICMP));
    if (socket_ >= 0) {
        icmphdr echo{};  // The kernel fills in the identifier and the checksum.
        echo.type = v6 ? EchoRequest6 : ICMP_ECHO;
        if (sendto(socket_, &echo, sizeof echo, 0, address.ai_addr, address.ai_addrlen) > 0)
            return;
        close(socket_);
    }
    connects_ = true;
    socket_ = socket(address.ai_family, SOCK_STREAM | Flags, 0);
    connect(socket_, address.ai_addr, address.ai_addrlen);
}

Ping::~Ping() {
    if (socket_ >= 0)
        close(socket_);
}

bool Ping::IsDone() {
    if (const auto answer = Network::PingAnswer())
        return *answer;
    pollfd wanted{socket_, static_cast<short>(connects_ ? POLLOUT : POLLIN), 0};
    if (answered_ || socket_ < 0 || poll(&wanted, 1, 0) <= 0)
        return answered_;
    int error = 0;
    socklen_t size = sizeof error;
    getsockopt(socket_, SOL_SOCKET, SO_ERROR, &error, &size);
    // A machine that refuses the connection is there, too.
    answered_ = error == 0 || (connects_ && error == ECONNREFUSED);
    return answered_;
}

}  // namespace Engine
