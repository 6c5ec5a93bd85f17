#pragma once

#include <map>
#include <string>
#include <vector>

namespace Corvane::Texts {

/// How one language writes figures with their units, dates and names.
class FigureWriter {
public:
    /// `words` are the language's own for those of content/texts/figure-words.tsv.
    FigureWriter(const std::string& language, std::map<std::string, std::string> words);

    /// Rounded to so many digits in all.
    std::string Number(double value, int digits) const;
    /// "6,371 km", "150 million km"
    std::string Quantity(double value, const char* unit, int digits) const;
    /// "5.97 × 10²⁴ kg"
    std::string LargeQuantity(double value, const char* unit) const;
    /// "58.6 days" or, below two days, "24 hr, 37 min"
    std::string Hours(double hours) const;
    /// "-63 °C"; between two of them stand dots.
    std::string Temperature(double degrees, bool isFahrenheit) const;
    std::string Temperatures(double coldest, double hottest, bool isFahrenheit) const;
    /// "5 July 1997"
    std::string Date(double JD) const;
    std::string Names(const std::vector<std::string>& names) const;
    /// Throws an ArgumentError for a word that the table lacks.
    const std::string& Word(const std::string& key) const;

private:
    std::string language_;
    std::map<std::string, std::string> words_;
};

}  // namespace Corvane::Texts
