/*
 * Reads the inner layers of bodies from interiors.tsv and works out the radii for drawing and
 * labelling them. ReadInteriors takes the bodies' names from planets.tsv, gathers neighbouring
 * rows of a body into one Interior and rejects layers that don't grow outwards. DrawnRadii and
 * LabelRadius build on that order and need at least one layer.
 */
#include "tools/tables/InteriorTable.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <map>

#include "tools/tables/TextTable.h"

namespace Corvane::Catalog {

namespace {

constexpr float Thinnest = 0.013f;  // of the body's radius

Engine::Color ColourOf(const TextTable::Row& row, std::string_view digits) {
    unsigned value = 0;
    const auto [end, error] =
        std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
    // from_chars stops at the first character that isn't a hexadecimal digit, so "ffe0zz" is
    // caught by comparing the end.
    if (digits.size() != 6 || error != std::errc() || end != digits.data() + digits.size())
        row.Fail("expected two colours such as ffe08a-f58a1f");
    // The shift comes before the mask: ffe08a moved by 8 leaves e0, which is 224 of 255 or about
    // 0.88.
    const auto part = [&](int shift) { return float(value >> shift & 255) / 255; };
    return {part(16), part(8), part(0), 1};
}

InteriorLayer ReadLayer(const TextTable::Row& row) {
    const std::string& colours = row.Text("colours");
    // Without a dash the first colour is the whole text and the second is empty, which ColourOf
    // rejects.
    const size_t dash = std::min(colours.find('-'), colours.size());
    const std::string_view text = colours;
    return {row.Text("name"),
            float(row.Number("radius")),
            ColourOf(row, text.substr(0, dash)),
            ColourOf(row, text.substr(std::min(dash + 1, text.size()))),
            row.Text("texture"),
            float(row.Number("glow"))};
}

}  // namespace

std::string InteriorLayer::Key() const {
    std::string key = "INTERIOR_" + name;
    for (char& letter : key)
        letter = letter == ' ' ? '_' : char(std::toupper(static_cast<unsigned char>(letter)));
    return key;
}

std::vector<float> Interior::DrawnRadii() const {
    std::vector<float> radii;
    std::ranges::transform(layers, std::back_inserter(radii), &InteriorLayer::radius);
    // From the outside inwards, so that a layer that is moved can move the next one as well. The
    // outermost keeps its radius: 0.5, 0.995, 1 becomes 0.5, 0.987, 1.
    for (size_t i = radii.size() - 1; i > 0; --i)
        radii[i - 1] = std::min(radii[i - 1], radii[i] - Thinnest);
    return radii;
}

float Interior::LabelRadius(size_t layer) const {
    const std::vector<float> radii = DrawnRadii();
    return layer == 0 ? radii[0] : (radii[layer - 1] + radii[layer]) / 2;
}

std::vector<Interior> ReadInteriors(const std::filesystem::path& catalog) {
    std::map<int, std::string> tags;
    const TextTable planets = TextTable::Read(catalog / "planets.tsv");
    for (size_t i = 0; i < planets.Size(); ++i)
        tags[planets[i].Integer("id")] = planets[i].Text("name");

    std::vector<Interior> interiors;
    const TextTable table = TextTable::Read(catalog / "interiors.tsv");
    for (size_t i = 0; i < table.Size(); ++i) {
        const auto row = table[i];
        const int body = row.Integer("body");
        if (!tags.contains(body))
            row.Fail("planets.tsv has no body with this id");
        // Rows of one body have to stand together, since just the last Interior is compared.
        if (interiors.empty() || interiors.back().body != body)
            interiors.push_back({body, tags[body], {}});
        std::vector<InteriorLayer>& layers = interiors.back().layers;
        layers.push_back(ReadLayer(row));
        // The first radius must be above 0 and each later one above its predecessor; equal ones
        // fail too.
        if (layers.back().radius <= (layers.size() > 1 ? layers.end()[-2].radius : 0))
            row.Fail("expected layers from the middle outwards");
    }
    return interiors;
}

}  // namespace Corvane::Catalog
