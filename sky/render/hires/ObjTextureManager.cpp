#include "sky/render/hires/ObjTextureManager.h"

#include <algorithm>

#include "sky/render/hires/ObjTile.h"

namespace Corvane::Sky::HiRes {

void ObjTextureManager::Load(ObjTile& tile, int texType) {
    const std::string path = tile.GetTexturePath(texType);
    // One that is still being loaded for a tile that went may have come back with a new tile.
    if (!_requests.insert_or_assign(path, ObjTextureRequest{&tile, texType}).second)
        return;
    _queue.push_back(path);
    if (_queue.size() == 1)
        NextRequest();
}

void ObjTextureManager::Skip(ObjTile& tile, int texType) {
    const std::string path = tile.GetTexturePath(texType);
    if (!_queue.empty() && _queue.front() == path)
        return;
    _requests.erase(path);
    std::erase(_queue, path);
}

void ObjTextureManager::NextRequest() {
    if (!_queue.empty())
        _imageLoader->Load(_queue.front(),
                           [this](const auto& texture) { onTextureLoadedCallback(texture); });
}

void ObjTextureManager::onTextureLoadedCallback(const Engine::Ref<Engine::Texture2D>& texture) {
    const std::string path = _queue.front();
    const auto [owner, texType] = _requests.at(path);
    const auto free = [loader = _imageLoader](const Engine::Ref<Engine::Texture2D>& old) {
        loader->FreeTextureMemory(old);
    };
    const bool taken = owner->SetLoadedTextureIfNeeded(path, texType, texture, free);
    if (!taken && texture)
        free(texture);
    // The request of a tile that is there stays: nobody asks twice.
    if (!taken && owner->GetTexturePath(texType) != path)
        _requests.erase(path);
    _queue.pop_front();
    NextRequest();
}

}  // namespace Corvane::Sky::HiRes
