#pragma once

#include <exception>
#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

enum class LogLevel { Info, Warning, Error };

/// Lines for people who look after the program. All of it may be called from any thread.
/// The text goes out unchanged, with level and time in front of it.
namespace Log {

void Info(std::string_view text);
void Warning(std::string_view text);
void Error(std::string_view text);

/// An error line "WHERE: MESSAGE".
void Exception(std::string_view where, const std::exception& exception);
/// The same for the exception that is being handled, whatever its type.
void CurrentException(std::string_view where);

/// Lines go to this file too; the file of the previous run is kept as NAME-1. An empty path ends
/// it.
void WriteTo(const std::filesystem::path& file);

struct Line {
    LogLevel level;
    std::string text;
};

/// Collects every line of its lifetime, also those of other threads. Error lines that no capture
/// sees make a test fail.
class Capture {
public:
    Capture();
    ~Capture();
    Capture(const Capture&) = delete;
    Capture& operator=(const Capture&) = delete;

    bool Has(LogLevel level, std::string_view text) const;
    /// Whether a line of this level has `part` in it.
    bool Contains(LogLevel level, std::string_view part) const;
    std::vector<Line> Lines() const;
    /// The same, and forgets them.
    std::vector<Line> Take();
    std::vector<std::string> Texts(LogLevel level) const;
    void Clear();

    struct Store;

private:
    std::shared_ptr<Store> store_;
};

/// Error lines that no capture saw since the last call.
std::vector<std::string> TakeUnclaimedErrors();

}  // namespace Log

}  // namespace Engine
