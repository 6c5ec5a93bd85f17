/*
 * Splits a shader's text into a JSON head, taken from its first comment, and the code behind it.
 * `ShaderFile::Parse` cuts the head out, `ReadHead` reads its members, and `PassReader` turns each
 * pass into state values. Such a value is a number, often a place in one of the word tables, or
 * the index of a property. `BlendFactor` and `StencilOperation` later turn places into OpenGL's
 * constants. Whatever goes wrong in the head leaves `Parse` as a `FormatError` that names the
 * file.
 */
#include "engine/render/ShaderFile.h"

#include <epoxy/gl.h>
#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <span>
#include <sstream>

#include "engine/core/Errors.h"
#include "engine/core/Json.h"

namespace Engine {

namespace {

// A state stores the word's place in its table, not `value`, so changing the order of a table
// changes what stored numbers mean.
struct Word {
    std::string_view name;
    uint32_t value;  // OpenGL's, where it has one
};

// Only the places count here, so the values stay 0: "lessEqual" is read as 4.
constexpr Word Comparisons[] = {{"off", 0},      {"never", 0},        {"less", 0},
                                {"equal", 0},    {"lessEqual", 0},    {"greater", 0},
                                {"notEqual", 0}, {"greaterEqual", 0}, {"always", 0}};
constexpr Word Culls[] = {{"off", 0}, {"front", 0}, {"back", 0}};
// Four separate factors have no word here; `ReadBlend` sets that mode when it meets an array.
constexpr Word Blends[] = {{"off", 0}, {"alpha", 0}, {"premultiplied", 0}, {"additive", 0}};
// The first entry also serves for places outside the table, see `ValueAt`. The same goes for the
// stencil operations.
constexpr Word Factors[] = {{"zero", GL_ZERO},
                            {"one", GL_ONE},
                            {"srcColor", GL_SRC_COLOR},
                            {"oneMinusSrcColor", GL_ONE_MINUS_SRC_COLOR},
                            {"dstColor", GL_DST_COLOR},
                            {"oneMinusDstColor", GL_ONE_MINUS_DST_COLOR},
                            {"srcAlpha", GL_SRC_ALPHA},
                            {"oneMinusSrcAlpha", GL_ONE_MINUS_SRC_ALPHA},
                            {"dstAlpha", GL_DST_ALPHA},
                            {"oneMinusDstAlpha", GL_ONE_MINUS_DST_ALPHA},
                            {"srcAlphaSaturate", GL_SRC_ALPHA_SATURATE}};
constexpr Word StencilOperations[] = {{"keep", GL_KEEP},
                                      {"zero", GL_ZERO},
                                      {"replace", GL_REPLACE},
                                      {"increment", GL_INCR},
                                      {"decrement", GL_DECR},
                                      {"invert", GL_INVERT},
                                      {"incrementWrap", GL_INCR_WRAP},
                                      {"decrementWrap", GL_DECR_WRAP}};

constexpr std::pair<std::string_view, PropertyType> Types[] = {
    {"float", PropertyType::Float},   {"int", PropertyType::Int},
    {"vector", PropertyType::Vector}, {"color", PropertyType::Color},
    {"matrix", PropertyType::Matrix}, {"texture", PropertyType::Texture},
    {"cube", PropertyType::Cube}};

constexpr std::string_view DefaultTextures[] = {"white", "black", "grey", "clear", "flat"};

std::vector<std::string_view> Names(std::span<const Word> words) {
    std::vector<std::string_view> names;
    for (const Word& word : words)
        names.push_back(word.name);
    return names;
}

// "color 1 1 1 1" → type and default
ShaderProperty ReadProperty(const std::string& name, const Json& json) {
    ShaderProperty property;
    property.name = name;
    std::istringstream words(json.get<std::string>());
    std::string type;
    words >> type;
    const auto* found = std::find_if(std::begin(Types), std::end(Types),
                                     [&](const auto& entry) { return entry.first == type; });
    if (found == std::end(Types))
        throw FormatError(fmt::format("{}: unknown type \"{}\"", name, type));
    property.type = found->second;

    if (property.IsTexture()) {
        property.value = PropertyValue::Picture(nullptr);
        property.defaultTexture = "white";
        // With nothing left to read, the string keeps its content: "texture" alone means white,
        // "texture black" means black.
        words >> property.defaultTexture;
        if (std::ranges::find(DefaultTextures, property.defaultTexture) ==
            std::end(DefaultTextures))
            throw FormatError(fmt::format("{}: expected {}, got \"{}\"", name,
                                          fmt::join(DefaultTextures, ", "),
                                          property.defaultTexture));
        return property;
    }
    std::vector<float> numbers;
    // Stops at the first word that isn't a number. The test for the end of the text below then
    // tells "color 1 0 x", which is refused, from a list that was read whole.
    for (float number; words >> number;)
        numbers.push_back(number);
    if (!words.eof() || numbers.size() > (property.type == PropertyType::Matrix ? 16 : 4))
        throw FormatError(fmt::format("{}: can't read \"{}\"", name, words.str()));
    if (property.type == PropertyType::Matrix)
        property.value = PropertyValue::Matrix(Matrix4x4::Identity);
    else if (property.type == PropertyType::Color)
        property.value = PropertyValue::Vector({1, 1, 1, 1});
    // Overwrites only as many numbers as were given; the rest keep the default. "color 0.5 0.5
    // 0.5" thus has an alpha of 1, and a matrix without numbers is the identity.
    std::ranges::copy(numbers, property.value.numbers.begin());
    // The integer is cut off, not rounded: "int 2.7" gives 2.
    if (!numbers.empty())
        property.value.integer = static_cast<int>(numbers[0]);
    return property;
}

/// Reads one pass; the messages name the member.
class PassReader {
public:
    // Holds references only, so the file and the JSON must outlive the reader. The file's
    // properties must be complete, since states look them up.
    PassReader(const ShaderFile& file, const Json& json) : file_(file), json_(json) {}

    ShaderPass Read() {
        // Members that the JSON leaves out keep the defaults of `ShaderPass`.
        ShaderPass pass;
        for (const auto& [name, value] : json_.items()) {
            if (name == "blend")
                ReadBlend(value, pass);
            else if (name == "depthTest")
                pass.depthTest = State(name, value, Comparisons);
            else if (name == "depthWrite")
                pass.depthWrite = State(name, value, {});
            else if (name == "cull")
                pass.cull = State(name, value, Culls);
            else if (name == "stencil")
                ReadStencil(value, pass);
            else
                throw FormatError(fmt::format("unknown member \"{}\" of a pass", name));
        }
        return pass;
    }

private:
    // Booleans become 0 or 1 and numbers are taken unchecked. A text is looked up in the table
    // first and among the properties second, so a table word hides a property of the same name:
    // "back" for `cull` is 2 in any case. An empty table leaves only properties.
    StateValue State(const std::string& name, const Json& value, std::span<const Word> words) {
        if (value.is_boolean())
            return {value.get<bool>()};
        if (value.is_number())
            return {value.get<int>()};
        const auto text = value.get<std::string>();
        const auto word = std::ranges::find(words, text, &Word::name);
        if (word != words.end())
            return {static_cast<int>(word - words.begin())};
        const int property = file_.FindProperty(text);
        if (property < 0)
            throw FormatError(fmt::format("{}: expected a property{}{}, got \"{}\"", name,
                                          words.empty() ? "" : " or one of ",
                                          fmt::join(Names(words), ", "), text));
        // The index of the property goes into the second member; the number beside it is just a
        // filler.
        return {0, property};
    }

    // One word picks a ready mode, an array gives four factors. For example, ["srcAlpha", "one",
    // "zero", "one"] is stored as the places 6, 1, 0, 1; numbers in the array are places too, not
    // OpenGL's constants.
    void ReadBlend(const Json& value, ShaderPass& pass) {
        if (!value.is_array()) {
            pass.blend = State("blend", value, Blends);
            return;
        }
        if (value.size() != 4)
            throw FormatError(fmt::format("blend: expected 4 factors, got {}", value.size()));
        pass.blend = {static_cast<int>(BlendMode::Factors)};
        for (size_t i = 0; i < 4; ++i)
            pass.factors[i] = State("blend", value[i], Factors);
    }

    void ReadStencil(const Json& json, ShaderPass& pass) {
        // Naming the member is enough: an empty object switches the stencil on with the defaults.
        pass.stencil = true;
        for (const auto& [name, value] : json.items()) {
            if (name == "reference")
                pass.stencilReference = State(name, value, {});
            else if (name == "compare")
                pass.stencilCompare = State(name, value, Comparisons);
            else if (name == "readMask")
                pass.stencilReadMask = State(name, value, {});
            else if (name == "writeMask")
                pass.stencilWriteMask = State(name, value, {});
            else if (name == "pass")
                pass.stencilPass = State(name, value, StencilOperations);
            else if (name == "fail")
                pass.stencilFail = State(name, value, StencilOperations);
            else if (name == "depthFail")
                pass.stencilDepthFail = State(name, value, StencilOperations);
            else
                throw FormatError(fmt::format("unknown member \"{}\" of a stencil", name));
        }
    }

    const ShaderFile& file_;
    const Json& json_;
};

// Passes are read after the loop, wherever they stand in the head, because their states need the
// finished list of properties. Without the member "passes" there is one pass with default states;
// an empty array gives none.
void ReadHead(const Json& head, ShaderFile& file) {
    for (const auto& [name, value] : head.items()) {
        if (name == "queue") {
            file.queue = value.get<int>();
        } else if (name == "properties") {
            for (const auto& [property, text] : value.items())
                file.properties.push_back(ReadProperty(property, text));
        } else if (name == "keywords") {
            file.keywords = value.get<std::vector<std::string>>();
        } else if (name == "warm") {
            file.warm = value.get<std::vector<std::vector<std::string>>>();
        } else if (name != "passes") {
            // "passes" is let through here and handled below; any other unknown name is an error,
            // so misspellings don't go unnoticed.
            throw FormatError(fmt::format("unknown member \"{}\"", name));
        }
    }
    // `Shader::KeywordMask` has one bit per keyword in 64 bits; a 65th would shift by the full
    // width, which is undefined.
    if (file.keywords.size() > 64)
        throw FormatError(
            fmt::format("expected at most 64 keywords, got {}", file.keywords.size()));
    // States may name any property, so they come last.
    for (const Json& pass : head.value("passes", Json::array({Json::object()})))
        file.passes.push_back(PassReader(file, pass).Read());
}

// Places may come from plain numbers that nobody checked, so one out of range falls back to the
// first word: `GL_ZERO` for factors, `GL_KEEP` for stencil operations.
uint32_t ValueAt(std::span<const Word> words, int place) {
    return words[place >= 0 && place < static_cast<int>(words.size()) ? place : 0].value;
}

}  // namespace

ShaderFile ShaderFile::Parse(const std::string& where, std::string_view text) {
    const size_t begin = text.find("/*");
    const size_t end = text.find("*/");
    if (begin == std::string_view::npos || end == std::string_view::npos || end < begin)
        throw FormatError(where + ": expected a comment with the shader's head, /*{ … }*/");

    ShaderFile file;
    try {
        // Blank lines in front keep the parser's line numbers those of the file.
        const auto linesBefore = std::count(text.begin(), text.begin() + begin, '\n');
        const std::string head =
            std::string(linesBefore, '\n') + std::string(text.substr(begin + 2, end - begin - 2));
        ReadHead(Json::parse(head), file);
    } catch (const std::exception& error) {
        // Catches errors of the JSON library and the `FormatError`s from above alike, which is why
        // those don't name the file themselves.
        throw FormatError(where + ": " + error.what());
    }
    file.code = text.substr(end + 2);
    file.firstLine = 1 + static_cast<int>(std::count(text.begin(), text.begin() + end, '\n'));
    return file;
}

// A plain search, as it is needed while the list is still being used for reading passes. States
// keep the resulting index, so the order of `properties` must not change afterwards.
int ShaderFile::FindProperty(std::string_view name) const {
    const auto found = std::ranges::find(properties, name, &ShaderProperty::name);
    return found == properties.end() ? -1 : static_cast<int>(found - properties.begin());
}

// Expects a place as `State` stores it: 6 gives `GL_SRC_ALPHA`.
uint32_t BlendFactor(int place) {
    return ValueAt(Factors, place);
}

uint32_t StencilOperation(int place) {
    return ValueAt(StencilOperations, place);
}

}  // namespace Engine
