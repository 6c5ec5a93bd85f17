/*
 * Turns the keys and paths of a slide into localized texts and loaded textures. Everything is
 * looked up anew at each call, so changed fields show at the next one.
 */
#include "app/screens/tutorial/TutorialSlideInfo.h"

#include "engine/assets/Resources.h"
#include "engine/render/Texture2D.h"
#include "ui/texts/Localization.h"

namespace Corvane::Kelvara2 {

namespace {

std::string Localized(const std::string& key) {
    return Localization::Localize(key, "tutorial");
}

Engine::Ref<Engine::Texture2D> Load(const std::string& path) {
    // Asking the library first makes an unknown path a plain null.
    if (path.empty() || !Engine::Resources::Library().Contains(path))
        return nullptr;
    return Engine::Resources::Load<Engine::Texture2D>(path);
}

}  // namespace

std::string TutorialSlideInfo::MainText() const {
    std::string text;
    // The break is put before a paragraph, and only once there is text: two keys give "A\nB", none
    // gives an empty string.
    for (const std::string& key : mainTextStringTags)
        text += (text.empty() ? "" : "\n") + Localized(key);
    return text;
}

std::string TutorialSlideInfo::Title() const {
    return Localized(titleStringTag);
}

Engine::Ref<Engine::Texture2D> TutorialSlideInfo::Image() const {
    return Load(imagePath);
}

Engine::Ref<Engine::Texture2D> TutorialSlideInfo::TitleIcon() const {
    return Load(iconPath);
}

}  // namespace Corvane::Kelvara2
