#pragma once

#include <string>
#include <vector>

#include "engine/core/Ref.h"

namespace Engine {
class Texture2D;
}

namespace Corvane::Kelvara2 {

/// What one slide of the tutorial says and shows. Texts are keys of the table "tutorial".
struct TutorialSlideInfo {
    std::string titleStringTag;
    std::vector<std::string> mainTextStringTags;  // paragraphs
    std::string imagePath;                        // built-in
    std::string iconPath;                         // beside the title; empty: none

    std::string MainText() const;
    std::string Title() const;
    /// Null when there is none.
    Engine::Ref<Engine::Texture2D> Image() const;
    Engine::Ref<Engine::Texture2D> TitleIcon() const;
};

}  // namespace Corvane::Kelvara2
