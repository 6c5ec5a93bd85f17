/*
 * Turns the 36 tables of the lunar theory ELP 2000-82B, read from the text of a C source, into a
 * compact program of bytes and coefficients. ReadElpFile cuts a table into rows, and AddElpRow
 * adds each row to one of nine series: longitude, latitude and distance for each of three powers
 * of time. Rows with the same multiples merge there, so all must be added before EncodeElp
 * arranges the terms as a tree, in which terms share their leading factors. MakeElpProgram runs
 * these steps and compares the outcome with known numbers.
 */
#include "tools/ephemerides/tables/Elp82bTables.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <numbers>
#include <stdexcept>

namespace Corvane::EphemerisTables {
namespace {

constexpr double Degree = std::numbers::pi / 180;
constexpr double ArcSecond = Degree / 3600;

// Constant parts of the theory's arguments: M. Chapront-Touzé and J. Chapront, "ELP 2000-82B",
// Bureau des Longitudes. W1 to W3: mean longitudes of the Moon, its perigee and its node;
// T and Perihelion: mean longitude of the Earth and of its perihelion.
constexpr double W1 = 785939.95571 * ArcSecond;
constexpr double W2 = 300071.67475 * ArcSecond;
constexpr double W3 = 450160.39816 * ArcSecond;
constexpr double T = 361679.22059 * ArcSecond;
constexpr double Perihelion = 370574.42753 * ArcSecond;

// The Sun's mean longitude is the Earth's plus π. Taking that π away or adding it gives the same
// angle.
constexpr double D = W1 - T + std::numbers::pi, SunAnomaly = T - Perihelion, MoonAnomaly = W1 - W2,
                 F = W1 - W3;
// The index here is the argument's place in ElpMultiples, which ArgumentsOf refers to. Places 0 to
// 3 and 5 to 8 have equal constants but move differently with time, so their terms must not merge.
constexpr std::array<double, ElpArguments> ConstantParts = {
    D,
    SunAnomaly,
    MoonAnomaly,
    F,   // all powers of time
    W1,  // ζ
    D,
    SunAnomaly,
    MoonAnomaly,
    F,                         // linear part
    908103.25986 * ArcSecond,  // Mercury
    655127.28305 * ArcSecond,  // Venus
    T,
    1279559.78866 * ArcSecond,  // Mars
    123665.34212 * ArcSecond,   // Jupiter
    180278.89694 * ArcSecond,   // Saturn
    1130598.01841 * ArcSecond,  // Uranus
    1095655.19575 * ArcSecond,  // Neptune
};

// Corrections of the main problem's constants, in the theory's letters.
constexpr double am = 0.074801329518, alpha = 0.002571881335, dtasm = 2 * alpha / (3 * am);
constexpr double delnu = 0.55604 / 1732559343.73604, delnp = -0.06424 / 1732559343.73604;
constexpr double dele = 0.01789 * ArcSecond, delg = -0.08066 * ArcSecond,
                 delep = -0.12879 * ArcSecond;

/// Which argument each leading number of a row multiplies.
std::vector<int> ArgumentsOf(int file) {
    // Files 1 to 3 are the main problem, with four multiples in each row.
    if (file <= 3)
        return {0, 1, 2, 3};
    if (file <= 9 || file >= 22)
        return {4, 5, 6, 7, 8};
    // Files 10 to 15 use all eight planets but not the Sun's anomaly, place 6; files 16 to 21 use
    // that and leave out Neptune, place 16. Both have eleven multiples.
    if (file <= 15)
        return {9, 10, 11, 12, 13, 14, 15, 16, 5, 7, 8};
    return {9, 10, 11, 12, 13, 14, 15, 5, 6, 7, 8};
}

int PowerOfTime(int file) {
    if (file >= 34)
        return 2;
    // File 8 is in group (8 − 1) / 3 = 2 and goes with the first power. So do files 7 to 9, 13 to
    // 15, 19 to 21 and 25 to 27.
    const int group = (file - 1) / 3;  // three files each: longitude, latitude, distance
    return group == 2 || group == 4 || group == 6 || group == 8 ? 1 : 0;
}

/// All numbers between two places of a C source.
std::vector<double> ReadNumbers(const char* at, const char* end) {
    std::vector<double> numbers;
    // Braces, commas and blanks are skipped. A digit in a comment would be read as a number too,
    // which the count in ReadElpFile then reveals.
    while ((at = std::find_if(at, end,
                              [](char c) { return c == '-' || (c >= '0' && c <= '9'); })) != end) {
        double value;
        const auto [next, error] = std::from_chars(at, end, value);
        if (error != std::errc())
            throw std::runtime_error(
                fmt::format("ELP source: no number: {}", std::string(at, std::min(at + 20, end))));
        numbers.push_back(value);
        at = next;
    }
    return numbers;
}

// Works entirely in its constructor: Add builds the tree, then the pairs are numbered, then Write
// turns the tree into bytes. Take moves the program out, so it can be called once.
class Encoder {
public:
    explicit Encoder(const ElpSeries& series) {
        for (size_t accumulator = 0; accumulator < series.size(); ++accumulator)
            for (const auto& [multiples, term] : series[accumulator])
                Add(static_cast<int>(accumulator), multiples, term);
        // Only now are the highest multiples known. Each argument gets two pairs for every
        // multiple up to its highest, one for each sign, behind those of the arguments before it.
        int pairs = 0;
        for (int argument = 0; argument < ElpArguments; ++argument) {
            firstPair_[argument] = pairs;
            pairs += 2 * program_.highestMultiples[argument];
        }
        // The root has no factor and no terms of its own, as Add puts those among the constants,
        // so the stream begins with its children.
        for (const auto& [factor, child] : root_.children)
            Write(factor, child, 1);
        // 255 ends the program and 254 a node. Neither can be taken for the start of a node: with
        // at most nine terms, one for each series, that byte is at most 9 · 16 + 15 = 159.
        program_.instructions.push_back(255);
    }

    ElpProgram Take() { return std::move(program_); }

private:
    using Factor = std::pair<int, int>;  // argument, multiple
    // One factor on the way from the root; the terms here have exactly the factors passed so far.
    // The map keeps children sorted, so the same series give the same stream.
    struct Node {
        std::vector<std::pair<int, ElpTerm>> terms;
        std::map<Factor, Node> children;
    };

    // Goes down one step for each multiple that isn't 0, in the order of arguments: 2, 0, −1 leads
    // through (0, 2) to (2, −1).
    void Add(int accumulator, const ElpMultiples& multiples, const ElpTerm& term) {
        Node* node = &root_;
        for (int argument = 0; argument < ElpArguments; ++argument) {
            if (multiples[argument] == 0)
                continue;
            node = &node->children[{argument, multiples[argument]}];
            int& highest = program_.highestMultiples[argument];
            highest = std::max(highest, std::abs(multiples[argument]));
        }
        // Without any argument the cosine is 1 and the sine 0, so only `c` remains.
        if (node == &root_)
            program_.constants[accumulator] = term.c;
        else
            node->terms.emplace_back(accumulator, term);
    }

    void Write(const Factor& factor, const Node& node, int depth) {
        const auto [argument, multiple] = factor;
        // Positive multiples take the even places, negative ones the odd: −3 is 2 · 2 + 1 = 5
        // behind the argument's first pair.
        const int pair = firstPair_[argument] + 2 * (std::abs(multiple) - 1) + (multiple < 0);
        if (node.terms.size() > 15 || pair >= 1 << 12)
            throw std::runtime_error("ELP encoder: a node does not fit into two bytes");
        // Four bits for the number of terms, twelve for the pair: 2 terms and pair 300 give 33 and
        // 44.
        program_.instructions.push_back(node.terms.size() * 16 + pair / 256);
        program_.instructions.push_back(pair % 256);
        for (const auto& [accumulator, term] : node.terms) {
            // The bytes name the series, while the coefficients lie in an array of their own in
            // the same order, `c` before `s`. A reader has to advance in both together.
            program_.instructions.push_back(accumulator);
            program_.coefficients.push_back(term.c);
            program_.coefficients.push_back(term.s);
        }
        ++program_.nodes;
        program_.depth = std::max(program_.depth, depth);
        for (const auto& [childFactor, child] : node.children)
            Write(childFactor, child, depth + 1);
        program_.instructions.push_back(254);
    }

    ElpProgram program_;
    Node root_;
    std::array<int, ElpArguments> firstPair_{};
};

void Expect(bool condition, const std::string& what) {
    if (!condition)
        throw std::runtime_error("ELP tables: unexpected " + what);
}

}  // namespace

std::vector<std::vector<double>> ReadElpFile(const std::string& source, int file) {
    const std::string sizeName = fmt::format("ELP{}_SIZE", file);
    const size_t define = source.find("#define " + sizeName);
    const size_t table = source.find("[" + sizeName + "]");
    if (define == std::string::npos || table == std::string::npos)
        throw std::runtime_error(fmt::format("ELP source: no table {}", file));
    // Behind "#define ", which has 8 characters, and the name; stoul skips the blanks and stops
    // after the digits.
    const size_t rows = std::stoul(source.substr(define + 8 + sizeName.size(), 20));
    const size_t begin = source.find('{', table), end = source.find("};", begin);
    const auto numbers = ReadNumbers(&source[begin], &source[end]);

    // The main problem has an amplitude and five derivatives behind its multiples, the others
    // three numbers, of which AddElpRow uses two. This makes rows of 10, 8 or 14.
    const size_t columns = ArgumentsOf(file).size() + (file <= 3 ? 6 : 3);
    // The loop below steps by whole rows and would run past the end if the numbers didn't fill the
    // last one.
    if (numbers.size() != rows * columns)
        throw std::runtime_error(
            fmt::format("ELP source, table {}: expected {} × {} numbers, got {}", file, rows,
                        columns, numbers.size()));
    std::vector<std::vector<double>> result;
    for (auto row = numbers.begin(); row != numbers.end(); row += columns)
        result.emplace_back(row, row + columns);
    return result;
}

// Expects a row of the length that ReadElpFile gives for the same file; nothing is checked here.
void AddElpRow(int file, const std::vector<double>& row, ElpSeries& series) {
    const std::vector<int> arguments = ArgumentsOf(file);
    const double* figures = &row[arguments.size()];
    double amplitude, phase;
    if (file <= 3) {
        double A = figures[0];
        const double *B = &figures[1], g = B[0] + dtasm * B[4];
        if (file == 3)
            A -= 2 * A * delnu / 3;
        // The derivatives carry the corrected constants into the amplitude, so the result needs no
        // corrections later.
        amplitude = A + g * (delnp - am * delnu) + B[1] * delg + B[2] * dele + B[3] * delep;
        // Distances are sums of cosines, and sin(x + π/2) = cos x.
        phase = file == 3 ? std::numbers::pi / 2 : 0;
    } else {
        phase = figures[0] * Degree;
        amplitude = figures[1];
    }

    ElpMultiples multiples{};
    for (size_t i = 0; i < arguments.size(); ++i) {
        multiples[arguments[i]] = static_cast<int8_t>(row[i]);
        // The constant part of each argument moves into the phase, so that only the part that
        // changes with time is left to the multiples.
        phase += row[i] * ConstantParts[arguments[i]];
    }
    // amplitude · sin(phase + x) = c · cos x + s · sin x, where x is the changing part.
    double c = amplitude * std::sin(phase), s = amplitude * std::cos(phase);
    const auto first = std::ranges::find_if(multiples, [](int8_t k) { return k != 0; });
    // Terms for x and −x are one and the same, so the first multiple is made positive to let them
    // merge: −1, 2 becomes 1, −2. The cosine stays, the sine changes its sign.
    if (first != multiples.end() && *first < 0) {
        for (int8_t& multiple : multiples)
            multiple = -multiple;
        s = -s;
    }
    // File 8 gives 1 · 3 + 7 % 3 = 4, latitude with the first power of time. A new entry starts at
    // zero, and rows with the same multiples add up.
    ElpTerm& term = series[PowerOfTime(file) * 3 + (file - 1) % 3][multiples];
    term.c += c;
    term.s += s;
}

ElpProgram EncodeElp(const ElpSeries& series) {
    return Encoder(series).Take();
}

ElpProgram MakeElpProgram(const std::string& source) {
    ElpSeries series;
    for (int file = 1; file <= 36; ++file)
        for (const auto& row : ReadElpFile(source, file))
            AddElpRow(file, row, series);
    ElpProgram program = EncodeElp(series);

    std::array<size_t, 9> counts;
    // Constants aren't nodes of the tree, so the entry without multiples isn't counted.
    for (size_t i = 0; i < counts.size(); ++i)
        counts[i] = series[i].size() - series[i].count(ElpMultiples{});
    // These numbers hold for one set of tables and one way of merging; whoever changes either has
    // to change them too.
    Expect(counts == std::array<size_t, 9>{15772, 6548, 7618, 4607, 1025, 1881, 28, 13, 19},
           fmt::format("numbers of terms: {}", counts));
    Expect(program.highestMultiples == std::array<int, ElpArguments>{10, 6, 8, 6, 2, 8, 4, 6, 5, 17,
                                                                     61, 65, 71, 14, 12, 4, 4},
           fmt::format("highest multiples: {}", program.highestMultiples));
    const std::array<double, 9> constants = {0, 0, 385000.55844680336, -0.00011, 0, 0.00206};
    for (size_t i = 0; i < constants.size(); ++i)
        Expect(std::abs(program.constants[i] - constants[i]) < 1e-9,
               fmt::format("constant {}: {}", i, program.constants[i]));
    // The parallactic inequality is the first term of the stream.
    const double parallactic[] = {110.5109918175859, -58.38964412590722, 50.800409761314896,
                                  96.14724925120369};
    // Two terms, `c` before `s`. They also guard the order of the stream, which follows from the
    // sorted maps.
    for (size_t i = 0; i < std::size(parallactic); ++i)
        Expect(std::abs(program.coefficients[i] - parallactic[i]) < 1e-9,
               fmt::format("coefficient {}: {}", i, program.coefficients[i]));
    return program;
}

}  // namespace Corvane::EphemerisTables
