#pragma once

#include <filesystem>
#include <string>
#include <vector>

// The commands of the program `gallery`. `content` is the project's folder; all need a running
// layer and answer the program's exit code.
namespace Corvane::GalleryTool {

/// Takes what is missing, then writes all lists and documents.
int Build(const std::filesystem::path& content);
/// Tells what the packaged gallery lacks, and how large it is.
int Check(const std::filesystem::path& content);
/// What `Check` would say; empty when all is well.
std::vector<std::string> FindMistakes(const std::filesystem::path& content);
int Sheet(const std::filesystem::path& content, const std::filesystem::path& folder);

}  // namespace Corvane::GalleryTool
