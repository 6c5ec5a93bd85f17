#include <fmt/format.h>
#include <unistd.h>

#include "engine/assets/AssetBundle.h"
#include "engine/render/MeshFile.h"
#include "engine/render/Shader.h"
#include "engine/render/Texture2D.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Runtime.h"
#include "resources/loader/LodResourceLoader.h"
#include "tests/resources/demo/Demo.h"

namespace fs = std::filesystem;

namespace {

using namespace Corvane;

void PackFile(const fs::path& bundle, const std::string& extension, const std::string& bytes) {
    const fs::path files = bundle.string() + ".files";
    Engine::Files::WriteAtomically(files / (bundle.stem().string() + extension), bytes);
    Engine::Files::WriteAtomically(bundle, Engine::AssetBundle::Pack(files));
    fs::remove_all(files);
}

const Demo::Fixtures Ball([](const fs::path& folder) {
    Engine::Mesh triangle;
    triangle.SetVertices({{0, 0, 0}, {1, 0, 0}, {0, 1, 0}});
    triangle.SetTriangles({0, 1, 2});
    const fs::path demo = folder / "packaged" / "Demo";
    PackFile(demo / "Mesh/Ball03.bundle", ".mesh", Engine::MeshFile::Write(triangle));
    const std::string picture =
        Engine::Texture2D(4, 4, Engine::TextureFormat::RGBA32, false).EncodePng();
    PackFile(demo / "Main/Ball02.bundle", ".png", picture);
    PackFile(demo / "Bump/Ball01.bundle", ".png", picture);
});

/// Puts another folder in the place of the packaged data; the rest of the content stays.
class Packaged {
public:
    explicit Packaged(const std::optional<std::string>& folder) {
        if (!folder)
            return;
        if (!fs::is_directory(*folder))
            throw Demo::Failure(*folder + " is no folder");
        const fs::path usual = Engine::Application::DataPath();
        fs::create_directories(content_);
        for (const auto& entry : fs::directory_iterator(usual))
            if (entry.path().filename() != "data")
                fs::create_symlink(fs::absolute(entry.path()), content_ / entry.path().filename());
        fs::create_directory_symlink(fs::absolute(*folder), content_ / "data");
        Engine::Application::SetFolders({.content = content_});
    }
    // Removes the links, not what they lead to.
    ~Packaged() { fs::remove_all(content_); }

private:
    fs::path content_ = fs::temp_directory_path() / fmt::format("resources_demo.{}", getpid());
};

std::string Text(const std::optional<int>& lod) {
    return lod ? std::to_string(*lod) : "none";
}

std::optional<int> LodOf(Demo::Arguments& arguments) {
    const auto text = arguments.Value("--lod");
    if (text && (text->empty() || text->size() > 2 ||
                 text->find_first_not_of("0123456789") != std::string::npos))
        throw Demo::UsageError();
    return text ? std::optional(std::stoi(*text)) : std::nullopt;
}

constexpr const char* SourceNames[] = {
    "BuiltInResource",  "StreamingAssetsFile",     "StreamingAssetsAssetBundle",
    "DownloadableFile", "DownloadableAssetBundle", "LocalFile",
    "LocalAssetBundle"};

/// Loads twice, then gives both back. `load` takes the callback and a record, which may be empty.
template <class T, class P>
void LoadTwice(const std::string& name, std::optional<int> lod,
               const std::function<std::shared_ptr<LodResourceLoadWork<LodResource<T>>>(
                   LodResourceLoader::Callback<LodResource<T>>, std::shared_ptr<P>)>& load) {
    const auto record = std::make_shared<P>();
    const auto work = load({}, record);
    const int frames = Demo::StepUntil([&] { return work->IsCompleted(); });
    const auto first = work->LoadedResource();
    if (!first)
        throw Demo::Failure(name + ": nothing found");
    fmt::print("result: {} lod {} (asked {}), source {}, {} frames\n", name, Text(first->Lod()),
               Text(lod), SourceNames[static_cast<int>(record->SourceType.value())], frames);

    bool called = false;
    const auto again = load([&](const auto&) { called = true; }, nullptr);
    const auto second = again->LoadedResource();
    fmt::print("again:  {}, callback {}, {}\n",
               again->IsCompleted() ? "completed at once" : "not completed",
               called ? "called" : "not called",
               second && second->Asset() == first->Asset() ? "the same object" : "another object");

    // A Ref would keep the asset alive.
    Engine::ObjectLink* const link = first->Asset().Link();
    link->AddHolder();
    first->Dispose();
    if (second)
        second->Dispose();
    constexpr int Enough = 10;
    int passes = 0;
    for (; link->object && passes < Enough; ++passes)
        Engine::Runtime::Current()->Step();
    fmt::print("after disposing both: {}\n",
               link->object ? "still loaded" : fmt::format("released after {} passes", passes));
    link->RemoveHolder();
}

const Demo::Command Load(
    "load", "load mesh|texture NAME [--lod N] [--packaged FOLDER]", [](Demo::Arguments& arguments) {
        const auto lod = LodOf(arguments);
        const auto folder = arguments.Value("--packaged");
        const std::string kind = arguments.Next(), name = arguments.Next();
        arguments.End();
        const Packaged packaged(folder);
        LodResourceLoader& loader = LodResourceLoader::MainLoader();
        if (kind == "mesh")
            LoadTwice<Engine::Mesh, LodMeshLoadParams>(name, lod, [&](auto done, auto record) {
                return loader.LoadMeshAsync(name, lod, done, {}, record);
            });
        else if (kind == "texture")
            LoadTwice<Engine::Texture, LodTextureLoadParams>(
                name, lod, [&](auto done, auto record) {
                    return loader.LoadTextureAsync(name, lod, done, {}, record);
                });
        else
            throw Demo::UsageError();
    });

/// A shader with some slots, besides those that the project has.
constexpr const char* DemoLit = R"(/*{ "properties": { "_MainTex": "texture white",
    "_NightTex": "texture black", "_BumpTex": "texture white" } }*/
#include "Engine.glsl"
void main() {}
)";

const Demo::Command LoadMaterial(
    "material", "material NAME --shader SHADER [--lod N] [--packaged FOLDER]",
    [](Demo::Arguments& arguments) {
        const auto lod = LodOf(arguments);
        const auto folder = arguments.Value("--packaged");
        const auto shader = arguments.Value("--shader");
        const std::string name = arguments.Next();
        arguments.End();
        if (!shader)
            throw Demo::UsageError();
        const Packaged packaged(folder);
        Engine::Shader::Add("Demo/Lit", DemoLit);
        LodResourceLoader& loader = LodResourceLoader::MainLoader();
        const auto work = loader.LoadMaterialAsync(*shader, name, lod);
        Demo::StepUntil([&] { return work->IsCompleted(); });
        if (!work->LoadedResource())
            throw Demo::Failure(*shader + ": no such shader");
        const Engine::Ref<Engine::Material> material = work->LoadedResource()->Asset();
        std::string slots;
        for (const std::string& slot : loader.Helper.MaterialTextureNames) {
            const std::string property = LodResourceLoaderHelper::GetShaderTextureName(slot);
            if (material->HasProperty(property))
                slots += fmt::format("{}{} {}", slots.empty() ? "" : ", ", slot,
                                     material->GetTexture(property) ? "found" : "missing");
        }
        fmt::print("slots: {}\n", slots.empty() ? "none" : slots);
    });

}  // namespace
