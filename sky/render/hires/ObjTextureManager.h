#pragma once

#include <deque>
#include <memory>
#include <string>
#include <unordered_map>

#include "sky/render/hires/ImageLoader.h"

namespace Corvane::Sky::HiRes {

class ObjTile;

/// Loads the pictures of a layer's tiles, one after another in the order in which they are asked
/// for. Whoever is missing or broken leaves its tile with the picture of an ancestor, and is asked
/// for again only when the tile is made anew.
class ObjTextureManager {
public:
    ObjTextureManager() : _imageLoader(std::make_shared<ImageLoader>()) {}

    void Load(ObjTile& tile, int texType);
    /// The tile goes. A picture that is just being loaded is freed when it comes.
    void Skip(ObjTile& tile, int texType);
    void Destroy() { _imageLoader->Destroy(); }
    bool IsIdle() const { return _queue.empty(); }

private:
    struct ObjTextureRequest {
        ObjTile* _owner;
        int _texType;
    };

    void NextRequest();
    void onTextureLoadedCallback(const Engine::Ref<Engine::Texture2D>& texture);

    std::unordered_map<std::string, ObjTextureRequest> _requests;  // also delivered ones
    std::deque<std::string> _queue;                                // the first is being loaded
    std::shared_ptr<ImageLoader> _imageLoader;                     // with the textures it made
};

}  // namespace Corvane::Sky::HiRes
