#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/culture/DateTime.h"

namespace Engine::Desktop {

/// What the person is to be told at a set time.
struct Notice {
    int id = 0;
    DateTime time;  // UTC
    std::string title;
    std::string text;
    std::string payload;  // for whoever opens it
    std::string sound;    // a name of the desktop's sound theme; empty: none
    bool isShown = false;
};

/// The notices to come, in a file, since most are due while the program isn't running. Several
/// programs may use it at once: each notice is taken by one of them, and once. One thread.
class ScheduledNotices {
public:
    explicit ScheduledNotices(std::filesystem::path file) : file_(std::move(file)) {}

    /// By id; none takes the notice away.
    using Changes = std::map<int, std::optional<Notice>>;
    /// Also names damaged entries in the log and leaves them out. A file that can't be written
    /// stays as it is, with a log line.
    void Apply(const Changes& changes);

    /// What is due, to be shown now. It is remembered for a while: when the clock is set back, the
    /// same may be planned again.
    std::vector<Notice> TakeDue(const DateTime& now);
    /// They couldn't be shown.
    void PutBack(const std::vector<Notice>& taken);

    /// Of those to come.
    std::vector<DateTime> Times() const;

private:
    bool Edit(const std::function<void(std::vector<Notice>&)>& edit);

    std::filesystem::path file_;
    bool isWritable_ = true;
};

}  // namespace Engine::Desktop
