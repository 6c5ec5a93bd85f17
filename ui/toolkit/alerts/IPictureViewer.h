#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/math/Vector2.h"

namespace Corvane::Interface {

class IPictureProvider;
enum class ScaleMode : int32_t;

/// The viewer that shows pictures on the whole screen, as the panel that opens it sees it. A
/// control implements it; the panel switches that control on before `ShowImage`, it switches itself
/// off when it has closed. Rectangles are those of the small picture: origin and size in the
/// viewer's points.
class IPictureViewer {
public:
    virtual ~IPictureViewer() = default;

    virtual void SetPictureProvider(std::shared_ptr<IPictureProvider> provider) = 0;
    virtual void SetImageScaleMode(ScaleMode mode) = 0;
    /// The media ids of its pages.
    virtual void SetPictures(std::vector<std::string> mediaIds) = 0;
    /// The page in the middle.
    virtual int index() const = 0;

    virtual void ShowImage(int imageIndex, Engine::Vector2 origin, Engine::Vector2 size) = 0;
    virtual void CloseImage(Engine::Vector2 origin, Engine::Vector2 size) = 0;
    /// What a person's wish to close it does; the owner answers with `CloseImage`.
    virtual void SetCloseAction(std::function<void()> close) = 0;
};

}  // namespace Corvane::Interface
