#include "tests/support/TemporaryContent.h"

#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"

using namespace Engine;

TemporaryContent::TemporaryContent(
    std::initializer_list<std::pair<std::string, std::string>> files) {
    for (const auto& [name, bytes] : files)
        Files::WriteAtomically(folder_ / name, bytes);
    Application::RunResetActions();
    Application::SetFolders({.content = folder_.Path(), .data = {}, .cache = {}, .config = {}});
}

TemporaryContent::~TemporaryContent() {
    Application::RunResetActions();
}
