/*
 * Saves copies of pictures where people look for them. Path chooses between the desktop's folder
 * for pictures and the program's data folder; Save checks and, if need be, converts the bytes,
 * makes file names out of title and album, and writes under a name that is still free.
 */
#include "services/engagement/PicturesFolder.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdlib>
#include <optional>
#include <sstream>

#include "engine/core/Errors.h"
#include "engine/render/ImageCodec.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Clock.h"
#include "engine/runtime/DesktopFolder.h"
#include "engine/runtime/Files.h"

namespace Corvane::PicturesFolder {

namespace fs = std::filesystem;

namespace {

/// The value of a line such as XDG_PICTURES_DIR="$HOME/Bilder".
std::optional<fs::path> ReadUserFolder(const std::string& line, const fs::path& home) {
    constexpr std::string_view Begin = "XDG_PICTURES_DIR=\"", Home = "$HOME";
    if (!line.starts_with(Begin))
        return std::nullopt;
    std::string value;
    for (size_t i = Begin.size(); i < line.size() && line[i] != '"'; ++i) {
        // A backslash makes the next character part of the value, so an escaped quote doesn't end
        // it.
        if (line[i] == '\\' && i + 1 < line.size())
            ++i;
        value += line[i];
    }
    // With the home /home/me, "$HOME/Bilder" becomes /home/me/Bilder.
    if (value.starts_with(Home))
        value.replace(0, Home.size(), home.string());
    return value.starts_with('/') ? std::optional<fs::path>(value) : std::nullopt;
}

fs::path PersonsFolder(const fs::path& home) {
    const fs::path config = Engine::DesktopFolder("XDG_CONFIG_HOME", ".config");
    std::istringstream lines(Engine::Files::TryRead(config / "user-dirs.dirs").value_or(""));
    // The first line with an absolute path wins. A file that can't be read gives no lines, which
    // leads to "Pictures" in the home folder.
    for (std::string line; std::getline(lines, line);)
        if (const auto folder = ReadUserFolder(line, home))
            return *folder;
    return home / "Pictures";
}

/// Titles come from outside: they name one file, and show it.
std::string OneName(std::string name) {
    constexpr size_t Longest = 150;  // bytes
    std::ranges::replace_if(
        name, [](unsigned char c) { return c < ' ' || c == 0x7F || c == '/' || c == '\\'; }, '-');
    // Without leading dots the file isn't hidden, and an album ".." becomes empty instead of
    // leading to the folder above.
    name.erase(0, name.find_first_not_of(" ."));
    size_t length = std::min(name.size(), Longest);
    // Bytes of the form 10xxxxxx continue a UTF-8 letter. If a letter takes bytes 149 and 150, the
    // cut moves from 150 to 149 and drops it whole.
    while (length < name.size() && length > 0 && (name[length] & 0xC0) == 0x80)
        --length;  // not through a letter
    name.resize(length);
    return name;
}

std::string DateName() {
    const Engine::DateTime now = Engine::Clock::LocalNow();
    return fmt::format("Kelvara 2 {}-{:02}-{:02} {:02}-{:02}-{:02}", now.Year(), now.Month(),
                       now.Day(), now.Hour(), now.Minute(), now.Second());
}

fs::path FreeName(const fs::path& folder, const std::string& name, const std::string& extension) {
    fs::path path = folder / (name + extension);
    // "Cat.jpg" is followed by "Cat (2).jpg", then "Cat (3).jpg".
    for (int i = 2; fs::exists(path); ++i)
        path = folder / fmt::format("{} ({}){}", name, i, extension);
    return path;
}

}  // namespace

fs::path Path() {
    const char* home = std::getenv("HOME");
    const fs::path data = Engine::Application::PersistentDataPath();
    // Only a run with the usual data folder writes into the person's own folder; without HOME that
    // can't be found either.
    if (!home || data != Engine::DesktopFolder("XDG_DATA_HOME", ".local/share") / "kelvara2")
        return data / "Pictures";
    return PersonsFolder(home) / Engine::Application::ProductName();
}

fs::path Save(const fs::path& picture, const std::string& title, const std::string& album) {
    constexpr int Quality = 92;
    std::string bytes = Engine::Files::Read(picture);
    if (!Engine::ImageCodec::ReadSize(bytes))
        throw Engine::FormatError(picture.string() + ": expected a picture");
    // WebP files begin with "RIFF". Other pictures are copied byte for byte.
    if (bytes.starts_with("RIFF"))
        bytes = Engine::ImageCodec::EncodeJpg(Engine::ImageCodec::Decode(bytes), Quality);
    const std::string name = OneName(title);
    const fs::path folder = Path() / OneName(album);
    // The extension follows the bytes, not the old file name: JPEG data begins with FF D8, as does
    // a WebP picture after its conversion.
    const fs::path file = FreeName(folder, name.empty() ? DateName() : name,
                                   bytes.starts_with("\xFF\xD8") ? ".jpg" : ".png");
    Engine::Files::WriteAtomically(file, bytes);
    return file;
}

}  // namespace Corvane::PicturesFolder
