#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Template.h"
#include "engine/scene/Node.h"

namespace Engine {
class Material;
enum class RenderFormat;
}  // namespace Engine

/// Small helpers that many areas share, in sections by what they touch.
namespace Utils {

// --- Texts. Any thread, but for LocalizeGreekAndSuperscore. ---

/// Lower-case Greek letters.
bool IsGreek(char32_t c);
bool IsSuperscript(char32_t c);
/// "α¹ Cen" → "Alpha1 Cen", with the letter's name in the user's language.
std::string LocalizeGreekAndSuperscore(const std::string& text);
/// Whether a word of the text begins with `search`, as people type both: see `AsTyped`.
bool SearchFunction(std::string_view text, std::string_view search);

// --- Packaged files: plain paths, and "file:" or "jar:file:" addresses. Any thread. ---

/// The content is there when they return; none when anything fails.
std::optional<std::string> LoadTextFromStreamingAssets(const std::string& path);
std::optional<std::string> LoadBinaryFromStreamingAssets(const std::string& path);
/// Replaces the destination. Throws an ArgumentError when the source can't be loaded.
void CopyFileFromStreamingAssets(const std::string& sourceFilePath,
                                 const std::string& destFilePath);
/// Also looks into archives ("jar:file:"), then on the main thread only.
bool IsFileExists(const std::string& path);
/// None for addresses; otherwise whether the file exists, and when it doesn't, `falseAction` runs.
std::optional<bool> IsFileExists(const std::string& path, const std::function<void()>& falseAction);

// --- Paths and addresses. Any thread. ---

/// Whether it begins with "file:" or "jar:file:".
bool IsFilePath(std::string_view path);
/// Puts "file://" in front of a plain path. Two names for one operation.
std::string AddFileScheme(const std::string& path);
std::string AddAssetBundlePrefix(const std::string& path);
/// "a/b.png", "jpg" → "a/b.jpg". An empty extension changes nothing.
std::string ChangeExtension(const std::string& path, const std::string& extension);
/// "/a/b/c", 2 → "/a". Empty when there is no folder left.
std::string GetParentDirectory(const std::string& path, int parentCount);

// --- Files. The plain operations throw an IoError. Any thread. ---

/// UTF-8, or UTF-16 when its mark stands in front; or in an encoding such as "windows-1252".
std::string ReadAllText(const std::string& path, const char* encoding = nullptr);
std::string ReadAllBytes(const std::string& path);
/// All of the new content or, when that fails, all of the old.
void WriteAllText(const std::string& path, std::string_view contents);
void WriteAllBytes(const std::string& path, std::string_view bytes);

/// These never throw: any error is the answer none or false.
std::optional<std::string> ReadAllTextSafe(const std::string& path, const char* encoding = nullptr);
std::optional<std::string> ReadAllBytesSafe(const std::string& path);
bool WriteAllTextSafe(const std::string& path, std::string_view contents);
bool WriteAllBytesSafe(const std::string& path, std::string_view bytes);
/// True also when there was nothing to delete.
bool DeleteFileSafe(const std::string& path);
/// Puts the file in place of an old one, in a folder that is made when missing. The old one goes
/// only when the new one is there.
bool MoveFileSafe(const std::string& srcPath, const std::string& dstPath);

/// Files with names such as "*.json", by name: first those of the folder itself, then those of each
/// subfolder. Links to folders aren't followed.
std::vector<std::string> GetAllFiles(const std::string& targetDirectory,
                                     const std::string& pattern = "*");
/// Replaces files that are there already.
void DirectoryCopy(const std::string& sourceDirName, const std::string& destDirName,
                   bool copySubDirs);
/// Nothing to do on this platform.
void SetNoBackupFlag(const std::string& dstPath);

/// "1.5 mb", in the current culture.
std::string GetSizeString(int64_t size);

// --- Folders. Main thread. ---

/// For downloaded content and what else belongs to this person.
std::string persistentDataPath();
/// Where an earlier layout kept the same; normally empty.
std::string otherPersistentDataPath();
/// Where the packaged bundles lie, and the file of one.
std::string StreamingAssetBundlePath();
std::string GetAssetBundlesPath(const std::string& name);
/// Of the development environment; two names for one folder.
std::string EditorAssetBundlesPath();
std::string EditorAssetsPath();
/// There are no containers that several programs share: always none.
std::optional<std::string> CombineContainerPath(const std::string& relativePath,
                                                const std::string& containerName);

// --- Pixels per point of the interface. Main thread. ---

enum { SmallScale = 0, BigScale = 1 };

float DeviceDPI();
/// Both kinds by the present screen.
std::array<float, 2> pixelScale();
/// The same, computed once and then kept.
float NotRoundedPixelScale(int type = BigScale);
/// The supported scale nearest to it: 1, 1.5, 2, 3 or 4.
float RoundPixelScale(int type = BigScale);
/// The same, computed once and then kept, also when the window is resized.
float PixelScale(int type = BigScale);
void ResetPixelScale();
/// One log line with all of it.
void PrintPixelScale();
/// The scale of some well-known screens; 0 for others.
float EditorPixelScale();
float EditorPixelScaleSmall();
float EditorPixelScaleBig();
/// Whether the picture turns with the device.
bool autorotateActive();

// --- Trees of nodes. Main thread. ---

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

/// Built-in; null and an error line when it is missing.
Engine::Ref<Engine::Template> LoadTemplate(const std::string& templateName);
/// The component of a new copy of a template; null when the copy has none.
template <class T>
T* CreateComponent(const Engine::Ref<Engine::Template>& prefab) {
    const Engine::Node* node = Engine::Instantiate(prefab);
    return node ? node->Get<T>() : nullptr;
}
template <class T>
T* CreateComponent(const std::string& templateName) {
    return CreateComponent<T>(LoadTemplate(templateName));
}

/// Runs the action on the materials of all renderers of a tree, also the inactive ones. Each
/// renderer gets copies of its own first, so that others don't change with it.
void UpdateMaterialRecursively(Engine::Node* currentTransform,
                               const std::function<void(Engine::Material&)>& materialAction);
/// The same without copies.
void UpdateSharedMaterialRecursively(Engine::Node* currentTransform,
                                     const std::function<void(Engine::Material&)>& materialAction);

/// Whether pictures of this format really hold what is drawn into them, found out once.
bool SupportsRenderTextureFormat(Engine::RenderFormat fmt);

/// Nobody listens on this platform.
void PostNativeNotification(std::string_view name);

}  // namespace Utils
