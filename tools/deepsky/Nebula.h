#pragma once

#include <filesystem>
#include <vector>

#include "tools/deepsky/Cloud.h"
#include "tools/maps/Picture.h"

namespace Corvane::DeepSky {

/// Gas, dust and the stars that light them, out of a file below content/catalog/nebulae/.
///
/// `Light` fills a volume with what the dust lets through. Picture and slices are drawn with it, so
/// that one can fade into the other.
class Nebula {
public:
    static constexpr int Cells = 128;  // on each side of the volume
    static constexpr int Slices = 64;

    /// Throws a FormatError that names file and line.
    explicit Nebula(const std::filesystem::path& file);

    void Light(int cells = Cells);
    /// As seen from the Sun, north up: the light that arrives, without an upper end, and how much
    /// the dust hides of what is behind.
    struct View {
        Maps::Picture light, hiding;
    };
    View Paint(int width) const;
    /// Eight rows of eight pictures, the nearest slice first: the root of the light that each adds,
    /// and what its dust lets through.
    struct Sheet {
        Maps::Picture colours, passing;
    };
    Sheet Slice() const;

    /// What a picture shows of it.
    static Maps::Picture Developed(const Maps::Picture& light);

private:
    struct Star {
        Engine::Vector3 place, colour;
        float size;   // in the picture, as a share of its width
        float light;  // on gas and dust
    };
    struct Sample {
        Engine::Vector3 shine;  // for each unit of length
        float dust;
    };

    float DustAt(const Engine::Vector3& place) const;
    Sample At(const Engine::Vector3& place) const;
    float LightAt(const Engine::Vector3& place) const;
    float Received(const Engine::Vector3& place) const;
    /// False where neither gas nor dust is near.
    bool IsFilled(const Engine::Vector3& place) const;
    void FindFilled();
    float Between(const std::vector<float>& volume, const Engine::Vector3& place) const;
    void AddStars(Maps::Picture& picture) const;
    void AddStars(Sheet& sheet) const;

    std::vector<Cloud> gas_, dust_;
    std::vector<Star> stars_;
    float exposure_ = 1;
    int cells_ = 0;
    std::vector<float> dustVolume_, lightVolume_;
    std::vector<char> filled_;
};

}  // namespace Corvane::DeepSky
