/*
 * Measures the small building blocks below the app: vectors, splines, caches, animations, string
 * tables, and the two ways of handing work between threads. Print makes most rows, and its
 * returned time serves as the reference for the rows that follow. The last two measurements need
 * frames, so the group creates a runtime for them at the end and steps it until all posted work
 * has run.
 */
#include <fmt/format.h>

#include <atomic>
#include <chrono>
#include <cmath>
#include <random>
#include <thread>

#include "engine/runtime/Runtime.h"
#include "foundation/motion/AnimatedEntity.h"
#include "foundation/motion/SplineD.h"
#include "foundation/numbers/CacheEx.h"
#include "foundation/numbers/QuaternionD.h"
#include "foundation/texts/StringList.h"
#include "foundation/threads/BackgroundWorkQueue.h"
#include "foundation/threads/Dispatcher.h"
#include "tools/bench/Benchmark.h"

using namespace Corvane;
using namespace Corvane::MathLib;

namespace {

using Clock = std::chrono::steady_clock;

double SecondsSince(Clock::time_point start) {
    return std::chrono::duration<double>(Clock::now() - start).count();
}

/// One line: time, how it compares with another way, allocations.
double Print(const std::string& name, const std::function<void(int)>& call, double reference = 0) {
    // Allocations are counted in a second pass of 1000 calls, numbered from 0 again, after the
    // timing has warmed up whatever the call keeps. So the call runs more often than the timing
    // alone needs, and anything it counts includes both passes.
    const double microseconds = Benchmark::MicrosecondsPerCall(call);
    constexpr int Calls = 1000;
    const size_t before = Benchmark::Allocations();
    for (int i = 0; i < Calls; ++i)
        call(i);
    const double allocations =
        static_cast<double>(Benchmark::Allocations() - before) / static_cast<double>(Calls);
    // The ratio is this time divided by the reference: 2.5 µs against 10 µs print 0.250, so less
    // than 1 is faster. Without a reference it stays blank.
    fmt::print("{:<44} {:>11.4f} {:>9} {:>12.3f}\n", name, microseconds,
               reference > 0 ? fmt::format("{:.3f}", microseconds / reference) : "", allocations);
    return microseconds;
}

/// A body's position as an expensive theory gives it, about 10 µs.
Vector3D SlowCircle(double t) {
    // Spins instead of sleeping, since a sleep gives up the thread and usually lasts much longer
    // than 10 µs.
    const Clock::time_point start = Clock::now();
    while (Clock::now() - start < std::chrono::microseconds(10)) {
    }
    return {std::cos(t), 0.1, std::sin(t)};
}

void MeasureVectors() {
    const QuaternionD q = QuaternionD::EulerRad(0.1, 0.2, 0.3);
    const double m[9] = {0.9, 0.1, 0.2, 0.3, 0.8, 0.1, 0.2, 0.1, 0.9};
    Vector3D v{1, 2, 3};
    // Many at a time, since one takes less than the call that is measured.
    constexpr int Turns = 1000;
    const double matrix = Print("1,000 vectors times nine numbers", [&](int) {
        for (int i = 0; i < Turns; ++i)
            v = {m[0] * v.x + m[1] * v.y + m[2] * v.z, m[3] * v.x + m[4] * v.y + m[5] * v.z,
                 m[6] * v.x + m[7] * v.y + m[8] * v.z};
        // The nine numbers are no rotation: each row sums to 1.2, so a vector grows by about that
        // factor each turn. 1000 turns give about 1.5e79, and without this line the fourth call
        // would go beyond what a double holds.
        v = v.normalized();
        Benchmark::Keep(v.x);
    });
    // Goes on with the same vector and needs no normalizing, as a rotation keeps the length. The
    // ratio compares it with the nine numbers above.
    Print(
        "1,000 vectors turned by a quaternion",
        [&](int) {
            for (int i = 0; i < Turns; ++i)
                v = q * v;
            Benchmark::Keep(v.x);
        },
        matrix);
}

void MeasureSplines() {
    const double direct =
        Print("position, asked directly", [](int i) { Benchmark::Keep(SlowCircle(i * 0.01).x); });
    // The fixed seed gives the same dates in each run.
    std::mt19937 random(1);
    // The dates fit the step of 0.1 set below: 0.001 a call is a hundredth of it, 0.1 a call
    // enters a new interval each time, and 0 to 10 spans 100 intervals.
    const std::pair<const char*, std::function<double(int)>> dates[] = {
        {"SplineD, the same date", [](int) { return 5.3; }},
        {"SplineD, a hundredth of a step on", [](int i) { return i * 0.001; }},
        {"SplineD, the next interval", [](int i) { return i * 0.1; }},
        {"SplineD, any date in 100 intervals",
         [&](int) { return std::uniform_real_distribution<>(0, 10)(random); }}};
    for (const auto& [name, date] : dates) {
        // Both count over the timing and the allocation pass, so their quotient shows how much the
        // spline saves: 50 calls for 10,000 queries print 0.0050. Each kind of date gets a new
        // spline, so none profits from the one before.
        int calls = 0, queries = 0;
        SplineD spline;
        spline.CalcVal = [&](double t) {
            ++calls;
            return SlowCircle(t);
        };
        spline.SetRegular(true);
        spline.SetStep(0.1);
        spline.SetHashLimit(1000);
        // `date` is a structured binding, which lambdas can't capture by plain name before C++20,
        // so the capture gives it a reference of its own.
        Print(
            name,
            [&, &date = date](int i) {
                ++queries;
                Benchmark::Keep(spline.GetValue(date(i)).x);
            },
            direct);
        fmt::print("{:>44} {:.4f} calls a query\n", "", static_cast<double>(calls) / queries);
    }
}

void MeasureCaches() {
    const std::vector<double> objects(100, 2.5);
    // Twenty sines stand for a value that is worth keeping. It depends on object and frame alone,
    // so a kept result equals a new one.
    const std::function<double(const double*, int)> function = [](const double* object, int frame) {
        double value = *object + frame;
        for (int i = 0; i < 20; ++i)
            value = std::sin(value);
        return value;
    };
    const auto object = [&](int i) { return &objects[static_cast<size_t>(i) % objects.size()]; };
    // Going through 100 objects, 500 calls make a frame and ask each object five times: i = 499 is
    // still frame 0, i = 500 begins frame 1. A cache thus has to compute at least one value in
    // five.
    const double direct = Print("a value of an object, computed",
                                [&](int i) { Benchmark::Keep(function(object(i), i / 500)); });
    CacheEx<const double*, int, double> cache(function);
    Print(
        "CacheEx, five questions a frame",
        [&](int i) { Benchmark::Keep(cache.CachedData(object(i), i / 500)); }, direct);
}

void MeasureAnimations() {
    std::vector<AnimatedFloat> values(10000);
    for (AnimatedFloat& value : values)
        value.StartAnimation(1, 0, Curve::InOutCubic, 1e6f);
    // One call updates all 10,000 values, so 50 µs in this row would be 5 ns for one of them.
    Print("a step of 10,000 animated floats", [&](int) {
        for (AnimatedFloat& value : values)
            Benchmark::Keep(value.Update(0.016f));
    });
}

/// Posts from some threads while frames run whose actions are slow.
void MeasureDispatcher(Engine::Runtime& runtime, int threadCount) {
    constexpr int Posts = 20000;
    // The posted actions and the threads refer to these locals, so the function may return only
    // after all actions have run and all threads are joined.
    std::atomic<int> ran = 0;
    std::atomic<double> longest = 0, posting = 0;
    std::vector<std::thread> threads;
    for (int t = 0; t < threadCount; ++t)
        threads.emplace_back([&] {
            double slowest = 0;
            const Clock::time_point start = Clock::now();
            for (int i = 0; i < Posts; ++i) {
                const Clock::time_point post = Clock::now();
                // Every thousandth action sleeps for 2 ms, 20 of them for each thread, so that the
                // queue is often busy while others post. The row shows whether posting then has to
                // wait.
                Dispatcher::Add([&ran, i] {
                    if (i % 1000 == 0)
                        std::this_thread::sleep_for(std::chrono::milliseconds(2));
                    ++ran;
                });
                // Kept in a local while posting, so that the threads don't slow each other through
                // a shared value; it is merged once at the end.
                slowest = std::max(slowest, SecondsSince(post));
            }
            posting = std::max(posting.load(), SecondsSince(start));
            longest = std::max(longest.load(), slowest);
        });
    // The actions run while this thread steps, so it can't simply join: it has to go on stepping
    // until the counter reaches all posts.
    while (ran < threadCount * Posts)
        runtime.Step();
    // The last action may run before its thread has stored its times, so the results are read only
    // after joining.
    for (std::thread& thread : threads)
        thread.join();
    // `posting` is the time of one thread for its own posts, so the number of threads doesn't
    // enter: 0.01 s for 20,000 posts are 0.5 µs.
    fmt::print("{:<44} {:>11.4f} µs a post, longest wait {:.0f} µs\n",
               fmt::format("Dispatcher, {} thread(s) posting", threadCount), posting / Posts * 1e6,
               longest * 1e6);
}

void MeasureBackgroundWorks(Engine::Runtime& runtime, int count) {
    BackgroundWorkQueue queue;
    std::atomic<int> ran = 0;
    const Clock::time_point start = Clock::now();
    for (int i = 0; i < count; ++i)
        queue.EnqueueWork([&] { ++ran; });
    // Frames go on while the works run, and the waiting ends only when each has counted itself, as
    // they hold a reference to `ran`. The time includes the frames, which weighs most in the row
    // with 10 works.
    while (ran < count)
        runtime.Step();
    fmt::print("{:<44} {:>11.4f} µs a work\n", fmt::format("{} background works", count),
               SecondsSince(start) / count * 1e6);
}

void MeasureStringTables() {
    double smallest = 0;
    for (const int entries : {100, 1000, 10000}) {
        StringList table;
        for (int i = 0; i < entries; ++i)
            table.Add(fmt::format("key {}", i),
                      fmt::format("A text with \"quotes\", number {}", i));
        const std::string text = table.ToString();
        // Reads the whole text in each call and divides by the entries, so tables of different
        // sizes can be compared.
        const double each = Benchmark::MicrosecondsPerCall(
                                [&](int) { Benchmark::Keep(StringList::Read(text).Count()); }) /
                            entries;
        // Despite its name it keeps the first table's value. A ratio near 1 in the later rows says
        // that reading grows evenly with the size; 0.2 µs and then 0.3 µs would print 1.500.
        smallest = smallest > 0 ? smallest : each;
        fmt::print("{:<44} {:>11.4f} {:>9.3f}\n",
                   fmt::format("an entry of a string table of {}", entries), each, each / smallest);
    }
}

const Benchmark::Group Foundation("foundation", "vectors, splines, caches, queues, string tables",
                                  [] {
                                      fmt::print("{:<44} {:>11} {:>9} {:>12}\n", "", "µs", "ratio",
                                                 "allocations");
                                      MeasureVectors();
                                      MeasureSplines();
                                      MeasureCaches();
                                      MeasureAnimations();
                                      MeasureStringTables();

                                      Engine::Options options;
                                      options.frameTime = 0.001;
                                      Engine::Runtime runtime(options);
                                      // Done on this thread, before others post, so that the
                                      // dispatcher is in place for the runtime's frames.
                                      Dispatcher::Instance()->Ensure();
                                      for (const int threads : {1, 8})
                                          MeasureDispatcher(runtime, threads);
                                      for (const int works : {10, 1000, 100000})
                                          MeasureBackgroundWorks(runtime, works);
                                  });

}  // namespace
