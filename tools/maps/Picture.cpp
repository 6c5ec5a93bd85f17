#include "tools/maps/Picture.h"

#include <SDL_image.h>
#include <fmt/format.h>
#include <webp/encode.h>

#include <algorithm>
#include <atomic>
#include <cmath>
#include <memory>
#include <numbers>
#include <thread>

#include "engine/core/Errors.h"
#include "engine/runtime/Files.h"

namespace Corvane::Maps {

using Engine::Vector3;

namespace {

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

uint8_t ToByte(float part) {
    return static_cast<uint8_t>(std::lround(std::clamp(part, 0.f, 1.f) * 255));
}

/// How much each old pixel counts for each new one, along one direction.
struct Tap {
    int from;
    std::vector<float> weights;
};

std::vector<Tap> TapsFor(int from, int to) {
    std::vector<Tap> taps(to);
    const double step = double(from) / to;
    const double reach = std::max(step, 1.0);  // A triangle filter
    for (int i = 0; i < to; ++i) {
        const double centre = (i + 0.5) * step - 0.5;
        const int first = static_cast<int>(std::ceil(centre - reach));
        const int last = static_cast<int>(std::floor(centre + reach));
        taps[i].from = first;
        float sum = 0;
        for (int k = first; k <= last; ++k)
            sum += taps[i].weights.emplace_back(
                float(std::max(0.0, 1 - std::abs(k - centre) / reach)));
        for (float& weight : taps[i].weights)
            weight /= sum;
    }
    return taps;
}

void SaveWebP(const SDL_Surface& surface, const std::filesystem::path& file, int quality) {
    uint8_t* bytes = nullptr;
    const auto encode = surface.format->BytesPerPixel == 4 ? WebPEncodeRGBA : WebPEncodeRGB;
    const size_t size = encode(static_cast<const uint8_t*>(surface.pixels), surface.w, surface.h,
                               surface.pitch, float(quality), &bytes);
    const std::unique_ptr<uint8_t, decltype(&WebPFree)> owner(bytes, WebPFree);
    if (!size)
        throw Engine::IoError(file.string() + ": the picture can't be packed");
    Engine::Files::WriteAtomically(file, std::string(reinterpret_cast<char*>(bytes), size));
}

}  // namespace

void ForEachRow(int rows, const std::function<void(int)>& row) {
    std::atomic<int> next = 0;
    std::vector<std::jthread> workers;
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency() / 2); ++i)
        workers.emplace_back([&] {
            for (int y; (y = next++) < rows;)
                row(y);
        });
}

Picture::Picture(int width, int height)
    : width_(width), height_(height), pixels_(size_t(width) * height) {}

Picture Picture::Load(const std::filesystem::path& file) {
    const Surface loaded(IMG_Load(file.c_str()), SDL_FreeSurface);
    if (!loaded)
        throw Engine::IoError(fmt::format("{}: {}", file.string(), IMG_GetError()));
    const Surface surface(SDL_ConvertSurfaceFormat(loaded.get(), SDL_PIXELFORMAT_RGBA32, 0),
                          SDL_FreeSurface);
    Picture picture(surface->w, surface->h);
    for (int y = 0; y < surface->h; ++y) {
        const auto* row = static_cast<const uint8_t*>(surface->pixels) + size_t(y) * surface->pitch;
        for (int x = 0; x < surface->w; ++x, row += 4) {
            // Transparent means dark: the only picture with alpha shows clouds.
            const float scale = row[3] / 255.f / 255.f;
            picture.At(x, y) = {row[0] * scale, row[1] * scale, row[2] * scale};
        }
    }
    return picture;
}

void Picture::Save(const std::filesystem::path& file, int quality) const {
    std::filesystem::create_directories(std::filesystem::absolute(file).parent_path());
    const Surface surface(
        SDL_CreateRGBSurfaceWithFormat(0, width_, height_, 24, SDL_PIXELFORMAT_RGB24),
        SDL_FreeSurface);
    for (int y = 0; y < height_; ++y) {
        auto* row = static_cast<uint8_t*>(surface->pixels) + size_t(y) * surface->pitch;
        for (int x = 0; x < width_; ++x) {
            const Vector3& pixel = At(x, y);
            *row++ = ToByte(pixel.x);
            *row++ = ToByte(pixel.y);
            *row++ = ToByte(pixel.z);
        }
    }
    if (file.extension() == ".webp")
        return SaveWebP(*surface, file, quality);
    const int failed = file.extension() == ".jpg"
                           ? IMG_SaveJPG(surface.get(), file.c_str(), quality)
                           : IMG_SavePNG(surface.get(), file.c_str());
    if (failed)
        throw Engine::IoError(fmt::format("{}: {}", file.string(), IMG_GetError()));
}

void Picture::SaveWithAlpha(const std::filesystem::path& file, const Picture& alpha,
                            int quality) const {
    std::filesystem::create_directories(std::filesystem::absolute(file).parent_path());
    const Surface surface(
        SDL_CreateRGBSurfaceWithFormat(0, width_, height_, 32, SDL_PIXELFORMAT_RGBA32),
        SDL_FreeSurface);
    for (int y = 0; y < height_; ++y) {
        auto* row = static_cast<uint8_t*>(surface->pixels) + size_t(y) * surface->pitch;
        for (int x = 0; x < width_; ++x)
            for (const float part : {At(x, y).x, At(x, y).y, At(x, y).z, alpha.At(x, y).x})
                *row++ = ToByte(part);
    }
    if (file.extension() == ".webp")
        return SaveWebP(*surface, file, quality);
    if (IMG_SavePNG(surface.get(), file.c_str()))
        throw Engine::IoError(fmt::format("{}: {}", file.string(), IMG_GetError()));
}

Picture Picture::Scaled(int width, int height) const {
    const std::vector<Tap> columns = TapsFor(width_, width), rows = TapsFor(height_, height);
    Picture narrow(width, height_), result(width, height);
    ForEachRow(height_, [&](int y) {
        for (int x = 0; x < width; ++x)
            for (size_t k = 0; k < columns[x].weights.size(); ++k)  // A map goes on over its edge.
                narrow.At(x, y) +=
                    At((columns[x].from + int(k) + width_) % width_, y) * columns[x].weights[k];
    });
    ForEachRow(height, [&](int y) {
        for (size_t k = 0; k < rows[y].weights.size(); ++k) {
            const int from = std::clamp(rows[y].from + int(k), 0, height_ - 1);
            for (int x = 0; x < width; ++x)
                result.At(x, y) += narrow.At(x, from) * rows[y].weights[k];
        }
    });
    return result;
}

Picture NormalsOf(const HeightMap& map, float strength) {
    Picture normals(map.width, map.height);
    const auto at = [&](int x, int y) {
        return map.values[size_t(std::clamp(y, 0, map.height - 1)) * map.width +
                          (x + map.width) % map.width];
    };
    constexpr float Pi = std::numbers::pi_v<float>;
    ForEachRow(map.height, [&](int y) {
        const float latitude = Pi * (0.5f - (y + 0.5f) / map.height);
        // Towards a pole the pixels get narrow: the step grows, or slopes would become noise.
        const float shrink = std::max(std::cos(latitude), 0.02f);
        const int step = std::clamp(static_cast<int>(std::lround(1 / shrink)), 1, map.width / 8);
        const float east = 2 * step * shrink * 2 * Pi / map.width, north = 2 * Pi / map.height;
        for (int x = 0; x < map.width; ++x) {
            const float dx = (at(x + step, y) - at(x - step, y)) / east * strength;
            const float dy = (at(x, y - 1) - at(x, y + 1)) / north * strength;
            const Vector3 normal = Vector3{-dx, -dy, 1}.Normalized();
            normals.At(x, y) = normal * 0.5f + Vector3{0.5f, 0.5f, 0.5f};
        }
    });
    return normals;
}

}  // namespace Corvane::Maps
