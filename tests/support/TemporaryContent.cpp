#include "tests/support/TemporaryContent.h"

#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"

using namespace Engine;

TemporaryContent::TemporaryContent(
    std::initializer_list<std::pair<std::string, std::string>> files) {
    // The names of the layers belong to the program rather than to a test.
    Files::WriteAtomically(folder_ / "layers.json",
                           Files::Read(Application::DataPath() / "layers.json"));
    for (const auto& [name, bytes] : files)
        Files::WriteAtomically(folder_ / name, bytes);
    Application::RunResetActions();
    Application::SetFolders({.content = folder_.Path(), .data = {}, .cache = {}, .config = {}});
}

TemporaryContent::~TemporaryContent() {
    Application::RunResetActions();
}
