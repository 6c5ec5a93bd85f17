/*
 * Assembles the GLSL text of a shader variant and translates the driver's messages back to file
 * names. The constructor builds one body for both stages: keywords, the pass, property
 * declarations, then the code with its includes expanded by Append. Stage only puts the version
 * and the stage's own switch in front. The list of files links both directions: a file's index
 * goes into the #line directives, and NameFiles looks it up again.
 */
#include "engine/render/ShaderSource.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <sstream>

#include "engine/core/Errors.h"
#include "engine/render/Graphics.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"

namespace Engine {

namespace {

const char* GlslType(PropertyType type) {
    switch (type) {
        case PropertyType::Float:
            return "float";
        case PropertyType::Int:
            return "int";
        case PropertyType::Matrix:
            return "mat4";
        case PropertyType::Texture:
            return "sampler2D";
        case PropertyType::Cube:
            return "samplerCube";
        default:
            return "vec4";
    }
}

// Code can test whether a property is declared: both "_Tint" and "Tint" define HAS_Tint. A texture
// also gets the two vectors that ShaderProgram looks up by the same endings.
std::string Declare(const ShaderProperty& property) {
    const std::string_view separator = property.name.starts_with("_") ? "" : "_";
    std::string text = fmt::format("#define HAS{}{}\nuniform {} {};\n", separator, property.name,
                                   GlslType(property.type), property.name);
    if (property.IsTexture())
        text += fmt::format("uniform vec4 {0}_ST;\nuniform vec4 {0}_TexelSize;\n", property.name);
    return text;
}

// The name in a line such as #include "Engine.glsl"; empty for any other line.
std::string_view IncludedFile(std::string_view line) {
    const size_t word = line.find_first_not_of(" \t");
    const size_t begin = line.find('"'), end = line.rfind('"');
    // Equal positions mean no quote at all or a single one.
    if (word == line.npos || !line.substr(word).starts_with("#include") || begin == end)
        return {};
    return line.substr(begin + 1, end - begin - 1);
}

// Takes a number off the front of the text; -1 when there is none.
int TakeNumber(std::string_view& text) {
    int number = -1;
    // Without digits nothing is removed. Digits too large for an int are removed, yet the result
    // stays -1.
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    text.remove_prefix(end - text.data());
    return number;
}

// Leaves out the character that separates the parts of a place.
bool TakeOneOf(std::string_view& text, std::string_view characters) {
    if (text.empty() || characters.find(text.front()) == characters.npos)
        return false;
    text.remove_prefix(1);
    return true;
}

}  // namespace

ShaderSource::ShaderSource(const std::string& name, const ShaderFile& file,
                           const std::vector<std::string>& keywords, int pass) {
    // Kept apart from the body because GLSL wants #version before any other directive, and Stage
    // has to add its switch after it.
    head_ = "#version 450 core\n";
    if (Graphics::Facts().isProcessor)
        head_ += "#define ON_PROCESSOR\n";
    for (const std::string& keyword : keywords)
        body_ += fmt::format("#define {}\n", keyword);
    body_ += fmt::format("#define PASS {}\n", pass);
    for (const ShaderProperty& property : file.properties)
        body_ += Declare(property);
    // The shader itself is file 0, so this must come before Append.
    files_.push_back(name + ".glsl");
    Append(file.code, 0, file.firstLine);
}

std::string ShaderSource::Stage(const char* stage) const {
    return fmt::format("{}#define {}\n{}", head_, stage, body_);
}

void ShaderSource::Append(const std::string& text, int file, int firstLine) {
    const auto place = [&](int line) { return fmt::format("#line {} {}\n", line, file); };
    // Makes the driver count as the file does, though the head and the definitions above shift the
    // text.
    body_ += place(firstLine);
    std::istringstream lines(text);
    int number = firstLine;
    for (std::string line; std::getline(lines, line); ++number) {
        const std::string name(IncludedFile(line));
        if (name.empty()) {
            body_ += line + "\n";
            continue;
        }
        // Each file once: several may need the same one.
        if (std::ranges::find(files_, name) == files_.end()) {
            const auto included = Files::TryRead(Application::DataPath() / "shaders" / name);
            if (!included)
                throw FormatError(
                    fmt::format("{}:{}: there is no file \"{}\"", files_[file], number, name));
            // Listed before its own includes are expanded, so files that include each other end
            // instead of recursing forever.
            files_.push_back(name);
            Append(*included, static_cast<int>(files_.size()) - 1, 1);
        }
        body_ += place(number + 1);
    }
}

std::string ShaderSource::NameFiles(const std::string& log) const {
    std::istringstream lines(log);
    std::string named;
    for (std::string line; std::getline(lines, line);) {
        // Drivers write "0:12(5): error" or "0(12) : error".
        std::string_view rest = line;
        const int file = TakeNumber(rest);
        const bool known = file >= 0 && file < static_cast<int>(files_.size());
        // "0:12(5): error" becomes "Name.glsl:12(5): error", and "0(12) : error" becomes
        // "Name.glsl:12 : error". Lines that don't begin with a known file's number stay as they
        // are.
        if (known && TakeOneOf(rest, ":(")) {
            const int number = TakeNumber(rest);
            TakeOneOf(rest, ")");
            line = fmt::format("{}:{}{}", files_[file], number, rest);
        }
        // Joined with semicolons, so that all messages fit on one line of the log.
        named += (named.empty() ? "" : "; ") + line;
    }
    return named;
}

}  // namespace Engine
