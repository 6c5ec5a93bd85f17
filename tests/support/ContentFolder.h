#pragma once

#include <filesystem>
#include <initializer_list>
#include <string>
#include <string_view>

#include "tests/support/TemporaryFolder.h"

/// The program's content with some folders of the test's own in place of the real ones:
///
///     ContentFolder content({"scenes"});
///     content.Write("scenes/Test.json", R"({"nodes": […]})");
///
/// Make it before the runtime. It holds until the layer ends.
class ContentFolder {
public:
    explicit ContentFolder(std::initializer_list<std::string_view> ownFolders);

    /// In a folder that isn't the test's own the file stands among the real ones.
    void Write(const std::string& path, std::string_view text) const;
    /// As if the program came without this file or folder.
    void Remove(const std::string& path) const;

private:
    std::filesystem::path Own(const std::string& path) const;

    TemporaryFolder folder_;
};
