#pragma once

#include <curl/curl.h>

#include <deque>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "engine/web/WebTransfer.h"

namespace Engine {

/// The one thread that talks to web servers. It starts with the first request and ends with the
/// layer.
class WebThread {
public:
    static WebThread& Shared();

    /// Any thread. Offline, and without an address, it ends inside the call.
    void Send(std::shared_ptr<WebTransfer> transfer);
    /// An aborted transfer leaves at once instead of at its next sign of life.
    void Wake();
    /// Connections at a time to a host, as `WebTransfer::Host` names it.
    void SetHostConnections(const std::string& host, int count);
    void Stop();

private:
    using Transfer = std::shared_ptr<WebTransfer>;

    /// Requests beyond the limit wait here in order.
    struct Host {
        int limit = 4;
        int active = 0;
        std::deque<Transfer> waiting;
    };

    WebThread();
    ~WebThread();

    void Work();
    /// False when the thread shall end.
    bool TakeNew();
    void StartWaiting();
    void EndFinished();
    void DropAborted();
    void End(WebTransfer* transfer, CURLcode result);

    CURLM* multi_;
    std::thread thread_;

    std::mutex mutex_;  // guards the next four
    std::vector<Transfer> arrived_;
    std::map<std::string, int> limits_;
    bool stopping_ = false;

    // The network thread's own.
    std::map<std::string, Host> hosts_;
    std::map<WebTransfer*, std::pair<Transfer, std::string>> active_;  // with their hosts
};

}  // namespace Engine
