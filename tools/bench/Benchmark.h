#pragma once

#include <cstddef>
#include <functional>
#include <map>
#include <string>

/// Measurements that print figures and never fail. `kelvara2-bench GROUP` runs one group; a group
/// is a file in this folder with a static object:
///
///     static const Benchmark::Group Trees("trees", "how fast trees grow", [] { … });
namespace Benchmark {

struct Group {
    Group(std::string name, std::string description, std::function<void()> run);

    std::string description;
    std::function<void()> run;
};

const std::map<std::string, const Group*>& Groups();

/// Microseconds of one call, as the mean over about `seconds`. `i` counts the calls, so that each
/// can ask something new.
double MicrosecondsPerCall(const std::function<void(int i)>& call, double seconds = 0.2);

/// How long it takes once.
double Milliseconds(const std::function<void()>& action);

/// How often memory was taken from the heap so far, by all threads.
size_t Allocations();

/// The most memory that the program has held, in MB, since the last call with `forget`.
double PeakMemory(bool forget = false);

/// Makes the compiler compute a value that nobody reads.
void Keep(double value);

}  // namespace Benchmark
