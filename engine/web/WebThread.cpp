/*
 * Runs web transfers on one background thread with a libcurl multi handle. `Send` puts a transfer
 * into `arrived_` under the lock and wakes the thread, which sorts it into the queue of its host,
 * starts it when the host has a free place and ends it through `WebTransfer::End`. Transfers that
 * are given up before they start end through `Fail`. What the network thread alone uses, `hosts_`
 * and `active_`, needs no lock. `Stop` joins the thread, and a later `Send` starts a new one.
 */
#include "engine/web/WebThread.h"

#include <thread>
#include <utility>

#include "engine/runtime/Application.h"
#include "engine/web/Network.h"

namespace Engine {

WebThread& WebThread::Shared() {
    static WebThread thread;
    return thread;
}

WebThread::WebThread() {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    multi_ = curl_multi_init();
    Application::OnReset([this] { Stop(); });
}

WebThread::~WebThread() {
    // The thread uses the multi handle, so it has to end first.
    Stop();
    curl_multi_cleanup(multi_);
}

void WebThread::Send(Transfer transfer) {
    if (Network::IsOffline()) {
        transfer->Fail("offline");
        return;
    }
    // As with a server that isn't set: libcurl would take its first folder for a machine.
    if (transfer->Host().empty()) {
        transfer->Fail("no web address");
        return;
    }
    transfer->Prepare();
    {
        const std::scoped_lock lock(mutex_);
        arrived_.push_back(std::move(transfer));
        // Checked under the lock, so that two callers can't both start a thread.
        if (!thread_.joinable())
            thread_ = std::thread([this] { Work(); });
    }
    Wake();
}

void WebThread::Wake() {
    curl_multi_wakeup(multi_);
}

void WebThread::SetHostConnections(const std::string& host, int count) {
    const std::scoped_lock lock(mutex_);
    limits_[host] = count;
}

void WebThread::Stop() {
    if (!thread_.joinable())
        return;
    {
        const std::scoped_lock lock(mutex_);
        stopping_ = true;
    }
    // After the flag, so that the woken thread sees it, and outside the lock, which `TakeNew`
    // needs before the thread can end.
    Wake();
    thread_.join();
    thread_ = {};
    const std::scoped_lock lock(mutex_);
    limits_.clear();
    stopping_ = false;
}

void WebThread::Work() {
    while (TakeNew()) {
        // Before `StartWaiting`, so that the places this frees are filled in the same round.
        DropAborted();
        StartWaiting();
        int running = 0;
        curl_multi_perform(multi_, &running);
        EndFinished();
        // Short, because time-outs are looked at in `perform`.
        constexpr int LongestWait = 200;  // ms
        // A wake-up that comes before this call isn't lost: libcurl then returns from it at once.
        curl_multi_poll(multi_, nullptr, 0, active_.empty() ? 60000 : LongestWait, nullptr);
    }
    while (!active_.empty())
        End(active_.begin()->first, CURLE_ABORTED_BY_CALLBACK);
    // After the active ones, because `End` still counts down in `hosts_`.
    for (auto& [name, host] : std::exchange(hosts_, {})) {
        for (const Transfer& transfer : host.waiting)
            transfer->Fail("the program ends");
    }
}

bool WebThread::TakeNew() {
    const std::scoped_lock lock(mutex_);
    for (Transfer& transfer : std::exchange(arrived_, {})) {
        Host& host = hosts_[transfer->Host()];
        host.waiting.push_back(std::move(transfer));
    }
    for (const auto& [name, limit] : limits_)
        hosts_[name].limit = limit;
    // Read after the arrivals are moved over, so that these, too, are told of the end.
    return !stopping_;
}

void WebThread::StartWaiting() {
    for (auto& [name, host] : hosts_) {
        while (!host.waiting.empty() && host.active < host.limit) {
            const Transfer transfer = std::move(host.waiting.front());
            host.waiting.pop_front();
            ++host.active;
            active_[transfer.get()] = {transfer, name};
            curl_multi_add_handle(multi_, transfer->handle);
        }
    }
}

void WebThread::EndFinished() {
    int left = 0;
    bool ended = false;
    while (const CURLMsg* message = curl_multi_info_read(multi_, &left)) {
        if (message->msg != CURLMSG_DONE)
            continue;
        char* transfer = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
        // The result is read before `End` removes the handle, which makes the message invalid.
        End(reinterpret_cast<WebTransfer*>(transfer), message->data.result);
        ended = true;
    }
    if (ended)
        Wake();  // Others may begin now.
}

void WebThread::DropAborted() {
    for (auto next = active_.begin(); next != active_.end();) {
        // Moves on first, because `End` erases the entry.
        WebTransfer* transfer = (next++)->first;
        if (transfer->Aborted())
            End(transfer, CURLE_ABORTED_BY_CALLBACK);
    }
    for (auto& [name, host] : hosts_) {
        std::erase_if(host.waiting, [](const Transfer& transfer) {
            // Asked once: it may change at any moment, and whoever leaves has to be told.
            const bool aborted = transfer->Aborted();
            if (aborted)
                transfer->Fail("aborted");
            return aborted;
        });
    }
}

void WebThread::End(WebTransfer* transfer, CURLcode result) {
    curl_multi_remove_handle(multi_, transfer->handle);
    transfer->End(result);
    const auto place = active_.find(transfer);
    --hosts_[place->second.second].active;
    // Last, since this may free the transfer and its handle.
    active_.erase(place);
}

}  // namespace Engine
