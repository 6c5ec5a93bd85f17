/*
 * Parses a text table of places into an Atlas and moves an Atlas to and from binary files. Each
 * line is a view that the field readers shorten from the front, so their calls must follow the
 * order of the columns. Rows that pass the filter become features whose kind is a position in the
 * category list, and a final sort renumbers these positions. Both binary files share one layout, a
 * count and then the records, so writing and reading must change together.
 */
#include "sky/render/atlas/LocationConverter.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <optional>

#include "engine/core/Errors.h"
#include "engine/culture/Culture.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"
#include "foundation/Utils.h"
#include "foundation/numbers/MathEx.h"
#include "sky/render/atlas/BinaryFile.h"

namespace Corvane::Sky::LocationConverter {

namespace {

namespace fs = std::filesystem;
using Engine::FormatError;

constexpr float TowardsSouth = 0.4f;  // degrees, from a place to its `loc`

// The shortest records: empty texts
constexpr size_t SmallestFeature = 29, SmallestCategory = 2;

struct Row {
    std::string name, kind, code, status;
    float size, latitude, longitude;
};

// The results of the last two calls are dropped, but a quotation mark that opens there and is
// never closed still throws.
Row ReadRow(std::string_view line) {
    Row row;
    row.name = GetQuotedString(line);
    row.size = GetFloat(line);
    row.latitude = GetFloat(line);
    row.longitude = GetFloat(line);
    row.kind = GetQuotedString(line);
    row.code = GetUnquotedString(line);
    row.status = GetQuotedString(line);
    GetQuotedString(line);
    GetQuotedString(line);
    return row;
}

/// "Mare, maria" → "Maria"
std::string TitleOf(const std::string& kind) {
    const size_t comma = kind.find(", ");
    const std::string plural = comma == kind.npos ? "" : kind.substr(comma + 2);
    // "Crater" has no plural and "a, b, c" has one comma too many, so both come back unchanged. In
    // "Mare, maria" the comma is at 4 and the plural starts at 6.
    if (comma == 0 || plural.empty() || plural.find(", ") != plural.npos)
        return kind;
    return Engine::Culture::Invariant().ToUpper(plural.substr(0, 1)) + plural.substr(1);
}

/// "Copernicus A" after "Copernicus".
bool IsLettered(const std::string& name, const std::string& before) {
    return name.size() == before.size() + 2 && name.starts_with(before) &&
           name[name.size() - 2] == ' ';
}

// The title comes from the first row that has the code; later rows with the same code don't change
// it.
int FindCategory(std::vector<Category>& categories, const Row& row) {
    const auto found = std::ranges::find(categories, row.code, &Category::code);
    // Worked out before push_back, which may invalidate the iterator. For a new code it equals the
    // old size, the place that the category is about to get.
    const auto index = int32_t(found - categories.begin());
    if (found == categories.end())
        categories.push_back({TitleOf(row.kind), index, row.code, {}});
    return index;
}

FeatureData MakeFeature(const Row& row, int kind) {
    FeatureData feature;
    feature.loc = Engine::Vector3(
        MathLib::MathEx::LonLatDegToDecart(row.longitude, row.latitude - TowardsSouth));
    feature.name = row.name;
    feature.lat = row.latitude;
    feature.lon = row.longitude;
    // A position in the unsorted categories, which Sort replaces.
    feature.kind = kind;
    feature.realSize = row.size;
    return feature;
}

void Sort(Atlas& atlas) {
    std::ranges::stable_sort(atlas.categories, CategoryComparer);
    std::vector<int32_t> places(atlas.categories.size());
    // The index still tells the position before the sort. If the categories 0, 1, 2 now stand as
    // 2, 0, 1, places becomes {1, 2, 0}, and a feature of kind 0 gets kind 1.
    for (size_t i = 0; i < places.size(); ++i)
        places[size_t(atlas.categories[i].index)] = int32_t(i);
    for (FeatureData& feature : atlas.features)
        feature.kind = places[size_t(feature.kind)];
    std::ranges::stable_sort(atlas.features, FeatureComparer);
}

// The views point into the caller's text, which must outlive them. "a\r\nb\n" gives "a" and "b";
// the final line break adds no empty line.
std::vector<std::string_view> LinesOf(std::string_view text) {
    std::vector<std::string_view> lines;
    while (!text.empty()) {
        const size_t end = std::min(text.find('\n'), text.size());
        const std::string_view line = text.substr(0, end);
        lines.push_back(line.ends_with('\r') ? line.substr(0, end - 1) : line);
        text.remove_prefix(std::min(end + 1, text.size()));
    }
    return lines;
}

template <class Record>
void WriteRecords(const fs::path& file, const std::vector<Record>& records) {
    BinaryWriter writer;
    writer.Write(int32_t(records.size()));
    for (const Record& record : records)
        record.Save(writer);
    Engine::Files::WriteAtomically(file, writer.Bytes());
}

template <class Record>
std::vector<Record> ReadRecords(const std::string& name, size_t smallest) {
    const fs::path file = Engine::Application::PackagedDataPath() / "Atlas" / name;
    const auto bytes = Utils::LoadBinaryFromStreamingAssets(file);
    if (!bytes)
        throw Engine::IoError(file.string() + " can't be read");
    try {
        BinaryReader reader(*bytes);
        std::vector<Record> records(size_t(reader.ReadCount(smallest)));
        std::ranges::generate(records, [&] { return Record::Load(reader); });
        return records;
    } catch (const FormatError& error) {
        throw FormatError(file.string() + ": " + error.what());
    }
}

fs::path WithEnding(const fs::path& base, const char* ending) {
    return base.string() + ending;
}

}  // namespace

void ConvertDataTextToBinary(const fs::path& basePath) {
    // The whole table is read before the first write, so a malformed row leaves all three files as
    // they were.
    const Atlas atlas = LoadDataText(WithEnding(basePath, ".csv"));
    std::string titles;
    for (const Category& category : atlas.categories)
        titles += category.name + "\n";
    WriteFeaturesBinary(WithEnding(basePath, "_features.bin"), atlas.features);
    WriteCategoriesBinary(WithEnding(basePath, "_categories.bin"), atlas.categories);
    Engine::Files::WriteAtomically(WithEnding(basePath, "_cat.txt"), titles);
}

Atlas LoadDataText(const fs::path& file) {
    const std::string text = Engine::Files::Read(file);
    const std::vector<std::string_view> lines = LinesOf(text);
    Atlas atlas;
    std::optional<float> smallest;
    for (size_t i = 0; i < lines.size(); ++i) {
        try {
            std::string_view line = lines[i];
            if (!smallest) {
                smallest = GetFloat(line);
                continue;
            }
            const Row row = ReadRow(line);
            const bool isWanted =
                row.size >= *smallest && row.status == "Approved" && row.code != "SF";
            // Compares with the last feature kept, not with the row before: after "Copernicus",
            // both "Copernicus A" and "Copernicus B" are left out.
            if (!isWanted ||
                (!atlas.features.empty() && IsLettered(row.name, atlas.features.back().name)))
                continue;
            atlas.features.push_back(MakeFeature(row, FindCategory(atlas.categories, row)));
        } catch (const FormatError& error) {
            throw FormatError(fmt::format("{}:{}: {}", file.string(), i + 1, error.what()));
        }
    }
    Sort(atlas);
    return atlas;
}

void WriteFeaturesBinary(const fs::path& file, const std::vector<FeatureData>& features) {
    WriteRecords(file, features);
}

void WriteCategoriesBinary(const fs::path& file, const std::vector<Category>& categories) {
    WriteRecords(file, categories);
}

// The kinds in the first file are positions in the second, so both must come from the same
// conversion.
Atlas LoadDataBinary(const std::string& planetName) {
    return {ReadRecords<FeatureData>(planetName + "_features.bin", SmallestFeature),
            ReadRecords<Category>(planetName + "_categories.bin", SmallestCategory)};
}

// --- Fields ---

std::string GetQuotedString(std::string_view& src) {
    if (!src.starts_with('"'))
        return "";
    const size_t end = src.find('"', 1);
    // Even the last quoted field needs a character behind it, because the closing mark and the
    // comma are both dropped. With "Abc",12 the end is 4, six characters go and 12 remains.
    if (end == src.npos || end + 1 == src.size())
        throw FormatError("expected a quotation mark and a comma at the end of: " +
                          std::string(src));
    const std::string field(src.substr(1, end - 1));
    src.remove_prefix(end + 2);
    return field;
}

std::string GetUnquotedString(std::string_view& src) {
    const size_t comma = src.find(',');
    if (comma == src.npos)
        throw FormatError("expected a comma behind: " + std::string(src));
    const std::string field(src.substr(0, comma));
    src.remove_prefix(comma + 1);
    return field;
}

/// With a decimal point, whatever the culture.
float GetFloat(std::string_view& src) {
    const size_t end = std::min(src.find(','), src.size());
    float number = 0;
    const auto [last, error] = std::from_chars(src.data(), src.data() + end, number);
    // The second test refuses a number with something behind it, such as "12 km".
    if (error != std::errc() || last != src.data() + end)
        throw FormatError("expected a number, got: " + std::string(src.substr(0, end)));
    src.remove_prefix(std::min(end + 1, src.size()));
    return number;
}

}  // namespace Corvane::Sky::LocationConverter
