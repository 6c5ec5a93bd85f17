#pragma once

#include <string>
#include <vector>

#include "engine/render/ShaderFile.h"

namespace Engine {

/// The whole text of one stage as OpenGL gets it: version, switches, declarations of the properties
/// and the file's code with everything that it includes.
class ShaderSource {
public:
    /// Throws a FormatError when an included file is missing.
    ShaderSource(const std::string& name, const ShaderFile& file,
                 const std::vector<std::string>& keywords, int pass);

    std::string Stage(const char* stage) const;

    /// Puts the names of files in place of the numbers that drivers give them.
    std::string NameFiles(const std::string& log) const;

private:
    void Append(const std::string& text, int file, int firstLine);

    std::string head_;
    std::string body_;
    std::vector<std::string> files_;
};

}  // namespace Engine
