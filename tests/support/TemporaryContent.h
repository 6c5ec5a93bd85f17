#pragma once

#include <initializer_list>
#include <string>
#include <utility>

#include "tests/support/TemporaryFolder.h"

/// A content folder with these files, which the layer uses instead of the project's until a
/// Runtime ends or this object does.
class TemporaryContent {
public:
    /// Names such as "resources/Names.txt" with their bytes.
    TemporaryContent(std::initializer_list<std::pair<std::string, std::string>> files);
    ~TemporaryContent();

    const std::filesystem::path& Path() const { return folder_.Path(); }

private:
    TemporaryFolder folder_;
};
