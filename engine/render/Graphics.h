#pragma once

#include <cstdint>
#include <string>

/// The graphics card and what it was made to do. Everything in engine/render/ can be made, filled
/// and read without a card; only drawing, copying between targets and reading back need one, and
/// do nothing without it.
namespace Engine::Graphics {

bool HasContext();

struct Card {
    std::string name;
    std::string vendor;
    std::string version;
    int memory = 0;  // MB, 0: unknown
    int maxTextureSize = 16384;
    float maxAnisotropy = 1;
    bool compressedTextures = false;  // DXT1 to DXT5
    bool isProcessor = false;         // There is no card: the processor draws.
};
/// Of the running context; nothing but defaults without one.
const Card& Facts();

/// Called when the context is there; fills the device profile too.
void ReadFacts();

/// Counted from the frame's start.
struct Work {
    int cameras = 0;
    int draws = 0;
    int64_t triangles = 0;
    int variants = 0;      // Shader variants that were compiled
    int64_t uploaded = 0;  // Bytes sent to the card
};
Work& FrameWork();

}  // namespace Engine::Graphics
