#pragma once

#include <filesystem>
#include <map>
#include <string>

#include "tools/figures/Figures.h"

namespace Corvane::Infographics {

/// Photographs of bodies and of models, taken by the program's own camera and kept in a folder of
/// the build until the next complete run.
class Portraits {
public:
    explicit Portraits(std::filesystem::path folder) : folder_(std::move(folder)) {}

    /// Takes those that are missing; no layer may run meanwhile.
    void TakeBodies(const std::vector<std::string>& tags);
    void TakeCraft(const std::vector<Figures::Craft>& craft);
    /// The next ones will be new.
    void Forget() { std::filesystem::remove_all(folder_); }

    struct Body {
        std::string png;
        double fill;      // share of the picture that the disc takes
        bool isRound;     // a disc; others lie on black
        double flatness;  // its height by its width
    };
    const Body& Of(const std::string& tag);

    /// A model without anything around it; its sides are metres.
    struct Craft {
        std::string png;
        double width, height;
    };
    const Craft& OfCraft(const std::string& tag);

private:
    std::filesystem::path FileOf(const std::string& tag) const { return folder_ / (tag + ".png"); }

    std::filesystem::path folder_;
    std::map<std::string, Body> bodies_;
    std::map<std::string, Craft> craft_;
};

}  // namespace Corvane::Infographics
