/*
 * Measures web requests against a test server started by the benchmark itself. Small requests are
 * all sent at once and then awaited, which shows the time of the batch and the share that sending
 * takes on the main thread. Large files go straight to disk, with speed and growth of memory. Both
 * wait through Finish, which keeps the runtime stepping.
 */
#include <fmt/format.h>

#include <chrono>
#include <fstream>
#include <thread>
#include <vector>

#include "engine/runtime/Runtime.h"
#include "engine/web/WebRequest.h"
#include "tests/support/HttpTestServer.h"
#include "tests/support/TemporaryFolder.h"
#include "tools/bench/Benchmark.h"

using namespace Engine;

namespace {

using Clock = std::chrono::steady_clock;

double MillisecondsSince(Clock::time_point start) {
    return std::chrono::duration<double, std::milli>(Clock::now() - start).count();
}

// Sleeps 200 µs between looks, so a time may come out that much too long. A failure is only
// printed; the caller goes on and prints its row as usual.
void Finish(Runtime& runtime, const WebRequest& request) {
    while (!request.IsDone()) {
        std::this_thread::sleep_for(std::chrono::microseconds(200));
        runtime.Step();
    }
    if (request.NetworkError())
        fmt::print("failed: {}\n", request.Error());
}

void MeasureSmallRequests(Runtime& runtime, HttpTestServer& server, int count) {
    server.Serve("/small", std::string(1000, 'x'));
    const Clock::time_point start = Clock::now();
    std::vector<WebRequest> requests;
    for (int i = 0; i < count; ++i) {
        requests.emplace_back(WebMethod::Get, server.Url("/small"));
        requests.back().Send();
    }
    // Covers making and sending the requests, before any is waited for.
    const double sent = MillisecondsSince(start);
    // Waits in the order of sending. Requests that finished in the meantime pass through without a
    // sleep.
    for (const WebRequest& request : requests)
        Finish(runtime, request);
    const double all = MillisecondsSince(start);
    // The time for each is the total divided by the count. As the requests overlap, a single one
    // may take longer than that.
    fmt::print("{:>5} requests: {:7.1f} ms, {:.3f} ms each; main thread to send them {:.1f} ms\n",
               count, all, all / count, sent);
}

void MeasureLargeFile(Runtime& runtime, HttpTestServer& server, int megabytes) {
    const TemporaryFolder folder;
    std::ofstream(folder / "large").close();
    // Stretches the empty file made above, which has to exist for this. 20 MB become 20,971,520
    // bytes; the cast comes before the shift, so the size isn't bound to the range of int.
    std::filesystem::resize_file(folder / "large", std::uintmax_t(megabytes) << 20);
    server.ServeFolder("/folder", folder.Path());
    const double before = Benchmark::PeakMemory(true);
    const Clock::time_point start = Clock::now();
    WebRequest request(WebMethod::Get, server.Url("/folder/large"));
    // Set before sending, so that the answer goes into the file from its first byte.
    request.DownloadTo(folder / "copy");
    request.Send();
    Finish(runtime, request);
    const double time = MillisecondsSince(start);
    // 200 MB in 500 ms give 200 / 500 * 1000 = 400 MB/s.
    fmt::print("{:>5} MB to disk: {:7.1f} ms, {:.0f} MB/s; memory rose by {:.1f} MB\n", megabytes,
               time, megabytes / time * 1000, Benchmark::PeakMemory() - before);
}

const Benchmark::Group Web("web", "small requests and a large file from a server on this machine",
                           [] {
                               Runtime runtime;
                               HttpTestServer server;
                               for (const int count : {20, 200, 2000})
                                   MeasureSmallRequests(runtime, server, count);
                               for (const int megabytes : {20, 200, 1000})
                                   MeasureLargeFile(runtime, server, megabytes);
                           });

}  // namespace
