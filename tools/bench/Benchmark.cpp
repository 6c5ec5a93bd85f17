/*
 * Runs one named group of measurements and gives the groups their shared tools for time, heap and
 * memory. Static Group objects in other files enter themselves in a map before main starts; main
 * then looks up its argument there and calls the group's function. The replaced global new and
 * delete feed one atomic counter, so a group reads Allocations before and after some work and
 * takes the difference.
 */
#include "tools/bench/Benchmark.h"

#include <fmt/format.h>

#include <atomic>
#include <chrono>
#include <cstdlib>
#include <fstream>
#include <new>

namespace {

std::atomic<size_t> allocations = 0;

// A static inside the function exists at the first call, so static groups of other files can
// register in whatever order they are constructed.
std::map<std::string, const Benchmark::Group*>& MutableGroups() {
    static std::map<std::string, const Benchmark::Group*> groups;
    return groups;
}

}  // namespace

// They count for the whole program. The other forms of new and delete call these two.
void* operator new(size_t size) {
    ++allocations;
    // malloc may return null for a size of 0, which would look like a lack of memory, so at least
    // one byte is asked for.
    if (void* memory = std::malloc(size ? size : 1))
        return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept {
    std::free(memory);
}
void operator delete(void* memory, size_t) noexcept {
    std::free(memory);
}

namespace Benchmark {

Group::Group(std::string name, std::string description, std::function<void()> run)
    : description(std::move(description)), run(std::move(run)) {
    // The map keeps only the address, so a group must live as long as the program looks it up. A
    // second group of the same name replaces the first.
    MutableGroups()[std::move(name)] = this;
}

const std::map<std::string, const Group*>& Groups() {
    return MutableGroups();
}

// Doubles the batch until the time is reached, so that the clock is read seldom beside quick
// calls. With calls of 50 ms and 0.2 s the batches 1, 2 and 4 end at 50, 150 and 350 ms; 350 / 7
// gives 50 ms again.
double MicrosecondsPerCall(const std::function<void(int i)>& call, double seconds) {
    using Clock = std::chrono::steady_clock;
    const auto elapsed = [start = Clock::now()] {
        return std::chrono::duration<double>(Clock::now() - start).count();
    };
    call(0);  // What is made at first use doesn't count.
    const double begin = elapsed();
    int calls = 0;
    double end = begin;
    for (int batch = 1; end - begin < seconds; batch *= 2) {
        for (int i = 0; i < batch; ++i)
            call(++calls);
        end = elapsed();
    }
    return (end - begin) / calls * 1e6;
}

double Milliseconds(const std::function<void()>& action) {
    const auto start = std::chrono::steady_clock::now();
    action();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start)
        .count();
}

size_t Allocations() {
    return allocations;
}

void Keep(double value) {
    // The empty instruction claims to read the value from an SSE register, so the optimizer can't
    // drop the computation that leads to it.
    asm volatile("" : : "x"(value));
}

double PeakMemory(bool forget) {
    // On Linux, writing 5 there resets the peak, VmHWM, to what is resident now. The temporary
    // stream closes at the end of the statement, before status is read.
    if (forget)
        std::ofstream("/proc/self/clear_refs") << 5;
    std::ifstream status("/proc/self/status");
    for (std::string word; status >> word;) {
        double kilobytes = 0;
        // The figure is in kB, so 204800 becomes 200 MB. Without such a line the result is 0.
        if (word == "VmHWM:" && status >> kilobytes)
            return kilobytes / 1024;
    }
    return 0;
}

}  // namespace Benchmark

int main(int count, char** arguments) {
    const std::string name = count == 2 ? arguments[1] : "";
    const auto group = Benchmark::Groups().find(name);
    // An unknown name prints the groups, sorted by the map, to stderr and ends with 2.
    if (group == Benchmark::Groups().end()) {
        fmt::print(stderr, "usage: kelvara2-bench GROUP\n");
        for (const auto& [known, entry] : Benchmark::Groups())
            fmt::print(stderr, "  {:<14} {}\n", known, entry->description);
        return 2;
    }
    group->second->run();
    return 0;
}
