#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>

#include "tools/craft/Solid.h"

namespace Corvane::Craft {

/// A model as its description in content/models/ builds it; README.md tells the language.
struct Model {
    Solid solid;
    /// Of a ball around the place from which it is seen; 1 in the finished mesh.
    float radius = 1;
    Vector3 centre;
    Engine::Quaternion turn;
    float size = 1;               // Of the finished model, which normally fills its ball
    std::optional<float> ground;  // Height at which a landed one stands

    /// In the frame of finished models: inside a ball of radius 1.
    Solid Finished() const;
};

/// Reads descriptions; those that others use are read once.
class ModelFiles {
public:
    explicit ModelFiles(std::filesystem::path folder) : folder_(std::move(folder)) {}

    /// Throws a FormatError with file, line and reason.
    const Model& Get(const std::string& name);

private:
    std::filesystem::path folder_;
    std::map<std::string, Model> models_;
};

}  // namespace Corvane::Craft
