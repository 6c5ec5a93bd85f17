#pragma once

#include <filesystem>
#include <map>
#include <string>

/// A content folder with these files for the time of one test; the layer looks into nothing else.
class TemporaryContent {
public:
    explicit TemporaryContent(const std::map<std::string, std::string>& files);
    ~TemporaryContent();
    TemporaryContent(const TemporaryContent&) = delete;

    const std::filesystem::path& Folder() const { return folder_; }

private:
    std::filesystem::path folder_;
};
