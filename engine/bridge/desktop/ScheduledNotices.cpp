#include "engine/bridge/desktop/ScheduledNotices.h"

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/runtime/Files.h"

namespace Engine::Desktop {

namespace {

struct Content {
    std::string text = "[]";
    std::vector<Notice> notices;
    std::vector<std::string> faults;
};

Notice FromJson(const Json& entry) {
    const auto time = DateTime::Parse(entry.at("time").get<std::string>());
    if (!time)
        throw FormatError("expected a time such as 2026-03-01T10:00:00Z");
    const auto text = [&](const char* name) { return entry.at(name).get<std::string>(); };
    return {entry.at("id").get<int>(),
            time->ToUtc(),
            text("title"),
            text("text"),
            text("payload"),
            text("sound"),
            entry.value("shown", false)};
}

Json ToJson(const Notice& notice) {
    return {{"id", notice.id},        {"time", notice.time.Iso8601()}, {"title", notice.title},
            {"text", notice.text},    {"payload", notice.payload},     {"sound", notice.sound},
            {"shown", notice.isShown}};
}

bool IsSame(const Notice& a, const Notice& b) {
    return a.payload == b.payload && a.time.Iso8601() == b.time.Iso8601();
}

Content Read(const std::filesystem::path& file) {
    Content content;
    std::error_code error;
    if (!std::filesystem::exists(file, error))
        return content;
    try {
        content.text = Files::Read(file);
        const Json list = ParseJson(content.text);
        if (!list.is_array())
            throw FormatError("expected a list");
        for (size_t i = 0; i < list.size(); ++i) {
            try {
                content.notices.push_back(FromJson(list[i]));
            } catch (const std::exception& fault) {
                content.faults.push_back(fmt::format("entry {}: {}", i + 1, fault.what()));
            }
        }
    } catch (const std::exception& fault) {
        content.faults.push_back(fault.what());
    }
    return content;
}

}  // namespace

bool ScheduledNotices::Edit(const std::function<void(std::vector<Notice>&)>& edit) {
    const Files::Lock lock(file_.string() + ".lock");
    Content content = Read(file_);
    for (const std::string& fault : content.faults)
        Log::Warning(fmt::format("{}: {}", file_.string(), fault));
    edit(content.notices);
    Json list = Json::array();
    for (const Notice& notice : content.notices)
        list.push_back(ToJson(notice));
    const std::string text = list.dump(1, ' ', false, Json::error_handler_t::replace);
    try {
        if (text != content.text)
            Files::WriteAtomically(file_, text);
        return true;
    } catch (const IoError& error) {
        Log::Warning(error.what());
        return false;
    }
}

void ScheduledNotices::Apply(const Changes& changes) {
    isWritable_ = Edit([&](std::vector<Notice>& notices) {
        // Whoever plans them may have lost their ids.
        const auto isPlannedAnew = [&](const Notice& notice) {
            return std::ranges::any_of(changes, [&](const auto& change) {
                return change.second && IsSame(*change.second, notice);
            });
        };
        std::erase_if(notices, [&](const Notice& notice) {
            return !notice.isShown && (changes.contains(notice.id) || isPlannedAnew(notice));
        });
        for (const auto& [_, added] : changes)
            if (added && std::ranges::none_of(notices, [&](const Notice& notice) {
                    return notice.isShown && IsSame(notice, *added);
                }))
                notices.push_back(*added);
    });
}

std::vector<Notice> ScheduledNotices::TakeDue(const DateTime& now) {
    const auto isDue = [&](const Notice& notice) { return !notice.isShown && notice.time <= now; };
    // Mostly there is nothing to do, and nobody has to wait for a lock.
    if (!isWritable_ || std::ranges::none_of(Read(file_).notices, isDue))
        return {};
    std::vector<Notice> due;
    isWritable_ = Edit([&](std::vector<Notice>& notices) {
        constexpr std::chrono::days Remembered{7};
        std::erase_if(notices, [&](const Notice& notice) {
            return notice.isShown && now - notice.time > Remembered;
        });
        for (Notice& notice : notices) {
            if (!isDue(notice))
                continue;
            due.push_back(notice);
            notice.isShown = true;
        }
    });
    return isWritable_ ? due : std::vector<Notice>();  // They would come again and again.
}

void ScheduledNotices::PutBack(const std::vector<Notice>& taken) {
    isWritable_ = Edit([&](std::vector<Notice>& notices) {
        for (Notice& notice : notices)
            if (std::ranges::any_of(taken, [&](const Notice& n) { return IsSame(n, notice); }))
                notice.isShown = false;
    });
}

std::vector<DateTime> ScheduledNotices::Times() const {
    std::vector<DateTime> times;
    for (const Notice& notice : Read(file_).notices)
        if (!notice.isShown)
            times.push_back(notice.time);
    return times;
}

}  // namespace Engine::Desktop
