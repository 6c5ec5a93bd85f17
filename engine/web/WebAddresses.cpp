/*
 * Fetches http: and https: addresses for `UrlLoad` with one `WebTransfer` each on the shared
 * `WebThread`.
 */
#include "engine/assets/UrlLoad.h"
#include "engine/web/WebThread.h"

// Makes addresses on the web known to `UrlLoad`.

namespace Engine {

namespace {

void Open(const std::string& address, UrlLoad::Done done) {
    const auto transfer = std::make_shared<WebTransfer>(address);
    transfer->encodings = "gzip";
    // A plain pointer, because a shared one in the transfer's own callback would keep it alive for
    // good.
    transfer->ended = [done = std::move(done), transfer = transfer.get()](bool loaded) {
        done(transfer->error, loaded ? std::move(transfer->content) : "");
    };
    WebThread::Shared().Send(transfer);
}

const bool Registered =
    UrlLoad::RegisterScheme("http:", Open) && UrlLoad::RegisterScheme("https:", Open);

}  // namespace

}  // namespace Engine
