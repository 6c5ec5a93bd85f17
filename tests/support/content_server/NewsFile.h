#pragma once

#include <filesystem>
#include <map>
#include <string>

/// The packaged news, made of `online/news.json` and `texts/news.txt` in the content folder: the
/// files' names with what stands in them. Throws Engine::FormatError when something is missing.
std::map<std::string, std::string> MakeNewsFiles(const std::filesystem::path& content);
