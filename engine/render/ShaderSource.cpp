#include "engine/render/ShaderSource.h"

#include <fmt/format.h>

#include <algorithm>
#include <regex>
#include <sstream>

#include "engine/core/Errors.h"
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

std::string Declare(const ShaderProperty& property) {
    const std::string_view separator = property.name.starts_with("_") ? "" : "_";
    std::string text = fmt::format("#define HAS{}{}\nuniform {} {};\n", separator, property.name,
                                   GlslType(property.type), property.name);
    if (property.IsTexture())
        text += fmt::format("uniform vec4 {0}_ST;\nuniform vec4 {0}_TexelSize;\n", property.name);
    return text;
}

}  // namespace

ShaderSource::ShaderSource(const std::string& name, const ShaderFile& file,
                           const std::vector<std::string>& keywords, int pass) {
    head_ = "#version 450 core\n";
    for (const std::string& keyword : keywords)
        body_ += fmt::format("#define {}\n", keyword);
    body_ += fmt::format("#define PASS {}\n", pass);
    for (const ShaderProperty& property : file.properties)
        body_ += Declare(property);
    files_.push_back(name + ".glsl");
    Append(file.code, 0, file.firstLine);
}

std::string ShaderSource::Stage(const char* stage) const {
    return fmt::format("{}#define {}\n{}", head_, stage, body_);
}

void ShaderSource::Append(const std::string& text, int file, int firstLine) {
    static const std::regex include(R"re(^\s*#\s*include\s*"([^"]+)"\s*$)re");
    const auto place = [&](int line) { return fmt::format("#line {} {}\n", line, file); };
    body_ += place(firstLine);
    std::istringstream lines(text);
    int number = firstLine;
    for (std::string line; std::getline(lines, line); ++number) {
        std::smatch match;
        if (line.find("include") == std::string::npos || !std::regex_match(line, match, include)) {
            body_ += line + "\n";
            continue;
        }
        const std::string name = match[1];
        // Each file once: several may need the same one.
        if (std::ranges::find(files_, name) == files_.end()) {
            const auto included = Files::TryRead(Application::DataPath() / "shaders" / name);
            if (!included)
                throw FormatError(
                    fmt::format("{}:{}: there is no file \"{}\"", files_[file], number, name));
            files_.push_back(name);
            Append(*included, static_cast<int>(files_.size()) - 1, 1);
        }
        body_ += place(number + 1);
    }
}

std::string ShaderSource::NameFiles(const std::string& log) const {
    // Drivers write "0:12(5): error" or "0(12) : error".
    static const std::regex number(R"re(^(\d+)[:(](\d+)\)?)re");
    std::istringstream lines(log);
    std::string named;
    for (std::string line; std::getline(lines, line);) {
        std::smatch match;
        if (std::regex_search(line, match, number) && std::stoul(match[1]) < files_.size())
            line = files_[std::stoul(match[1])] + ":" + match[2].str() + match.suffix().str();
        named += (named.empty() ? "" : "; ") + line;
    }
    return named;
}

}  // namespace Engine
