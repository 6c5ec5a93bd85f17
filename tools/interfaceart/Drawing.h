#pragma once

#include <filesystem>
#include <string>

/// An SVG file of the interface's artwork and the textures that are made from it.
class Drawing {
public:
    explicit Drawing(std::filesystem::path file);

    /// One picture for each pixel scale, "NAME@SCALE.png". Leaves those alone whose pixels are the
    /// same. Returns how many were written; throws when the drawing can't be converted.
    int WriteTextures(const std::filesystem::path& folder) const;

private:
    std::string name_;
    std::filesystem::path file_;
    bool hasColours_;  // "NAME.colour.svg". All others are white and coloured by the styles.
};
