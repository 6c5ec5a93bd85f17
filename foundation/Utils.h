#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/scene/Node.h"

/// Small helpers that many areas share, in sections by what they touch.
namespace Utils {

// Texts. Any thread, but for LocalizeGreekAndSuperscore.

/// Lower-case Greek letters.
bool IsGreek(char32_t c);
bool IsSuperscript(char32_t c);
/// "α¹ Cen" → "Alpha1 Cen", with the letter's name in the user's language.
std::string LocalizeGreekAndSuperscore(const std::string& text);
/// Whether a word of the text begins with `search`, whatever the case.
bool SearchFunction(std::string_view text, std::string_view search);

// Files. "Safe" functions never throw: any error is the answer false. Any thread.

/// True also when there was nothing to delete.
bool DeleteFileSafe(const std::string& path);
/// Puts the file in place of an old one, in a folder that is made when missing. The old one goes
/// only when the new one is there.
bool MoveFileSafe(const std::string& srcPath, const std::string& dstPath);
/// Nothing to do on this platform.
void SetNoBackupFlag(const std::string& dstPath);

// Trees of nodes. Main thread.

void SetLayerRecursively(Engine::Node* obj, int newLayer);
/// Depth first, each child before its own descendants, inactive ones too. Null when none has the
/// name.
Engine::Node* FindChildRecursively(const Engine::Node* tr, std::string_view name);
/// The node first, then each child's tree.
void UpdateTransformRecursively(Engine::Node* currentTransform,
                                const std::function<void(Engine::Node&)>& transformAction);
/// "/Root/Child/Name"
std::string GetSceneObjectPath(const Engine::Node& node);
/// On the first node of that name; null when there is none.
template <class T>
T* FindComponent(std::string_view name) {
    const Engine::Node* node = Engine::Node::FindGlobal(name);
    return node ? node->Get<T>() : nullptr;
}

/// Nobody listens on this platform.
void PostNativeNotification(std::string_view name);

}  // namespace Utils
