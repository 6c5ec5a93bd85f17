/*
 * Runs the loader against small bundles, raw files and a local server, and checks what arrives,
 * what is called back and when memory is released. The fixture points the application at a
 * temporary folder, packs assets below content/data and moves time on frame by frame, so a test
 * has to step the runtime until a pending load completes. Requests go through the shared main
 * loader, the extension functions or a loader object on a node. The results are then compared with
 * the handles and with LodResourceCache, which knows a resource by name, level and kind.
 */
#include "resources/loader/LodResourceLoader.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <set>

#include "engine/assets/AssetBundle.h"
#include "engine/core/Log.h"
#include "engine/math/Random.h"
#include "engine/render/MeshFile.h"
#include "engine/render/Shader.h"
#include "engine/render/Texture2D.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Runtime.h"
#include "foundation/threads/Dispatcher.h"
#include "resources/loader/LodResourceCache.h"
#include "resources/loader/LodResourceLoaderExtensions.h"
#include "resources/loader/LodResourceLoaderObject.h"
#include "resources/loader/TemplateResourceLoaderObject.h"
#include "tests/support/HttpTestServer.h"
#include "tests/support/StepUntil.h"
#include "tests/support/TemporaryFolder.h"

using namespace Corvane;
using Engine::Mesh;
using Engine::Ref;

namespace {

constexpr auto Packaged = ResourceSourceType::StreamingAssetsAssetBundle;

class LodResourceLoaderTest : public testing::Test {
protected:
    // The members are initialised before this body runs, so the temporary folder already exists
    // when the application's folders are set below it.
    LodResourceLoaderTest() {
        Engine::Application::SetFolders({.content = folder_ / "content",
                                         .data = folder_ / "data",
                                         .cache = folder_ / "cache",
                                         .config = folder_ / "config"});
        Dispatcher::Instance()->Ensure();
        // The shader has a slot for a main and a night texture but none for a bump texture. The
        // material test relies on exactly this difference.
        Engine::Shader::Add("Test/Globe", R"(/*{
            "properties": { "_MainTex": "texture white", "_NightTex": "texture white" } }*/
#include "Engine.glsl"
void main() {})");
    }

    // One triangle is enough: tests recognise the mesh by its three vertices.
    void PackMesh(const std::string& place) {
        Mesh mesh;
        mesh.SetVertices({{0, 0, 0}, {1, 0, 0}, {0, 1, 0}});
        mesh.SetTriangles({0, 1, 2});
        Pack(place, ".mesh", Engine::MeshFile::Write(mesh));
    }
    void PackTexture(const std::string& place) {
        Engine::Texture2D texture(4, 4, Engine::TextureFormat::RGBA32, false);
        Pack(place, ".png", texture.EncodePng());
    }

    // Puts one asset into a bundle where the loader looks for packaged data. The asset is named
    // after the last part of the place: "Planets/Mesh/Ball03" with ".mesh" gives Ball03.mesh
    // inside content/data/Planets/Mesh/Ball03.bundle. The fresh folder for each call keeps other
    // assets out of the bundle.
    void Pack(const std::string& place, const std::string& extension, const std::string& bytes) {
        const TemporaryFolder files;
        const auto name = std::filesystem::path(place).filename().string();
        Engine::Files::WriteAtomically(files / (name + extension), bytes);
        Engine::Files::WriteAtomically(folder_ / ("content/data/" + place + ".bundle"),
                                       Engine::AssetBundle::Pack(files.Path()));
    }

    void Step(int frames) {
        while (frames-- > 0)
            runtime_.Step();
    }

    LodResourceLoader& Loader() { return LodResourceLoader::MainLoader(); }
    MeshHandle LoadMesh(int lod) {
        const MeshWork work = Loader().LoadMeshAsync("Planets/Ball", lod, {}, Packaged);
        StepUntil([&] { return work->IsCompleted(); });
        return work->LoadedResource();
    }
    /// A node that shows "Planets/Ball".
    static LodResourceLoaderObject* AddBall(bool separately) {
        Engine::Node* node = Engine::Node::Create("Ball");
        auto* shown = node->Add<LodResourceLoaderObject>();
        shown->meshFilter = node->Add<Engine::MeshFilter>();
        shown->meshRenderer = node->Add<Engine::MeshRenderer>();
        shown->shaders = {"Test/Globe"};
        // Mesh and textures can share one path because the kind's folder tells them apart:
        // Planets/Mesh/Ball03 and Planets/Main/Ball03.
        shown->meshPath = shown->texturesPath = "Planets/Ball";
        shown->meshType = shown->texturesType = Packaged;
        shown->meshAndMaterialAreNotSynced = separately;
        return shown;
    }

    /// Then what local files bring arrives in the next frame, however busy the machine is.
    static Engine::Options FixedFrameTime() {
        Engine::Options options;
        options.frameTime = 0.02;
        return options;
    }

    // Declared before the runtime and therefore destroyed after it, so the files outlive whatever
    // the runtime still does while it shuts down.
    TemporaryFolder folder_;
    Engine::Runtime runtime_{FixedFrameTime()};
};

// Only level 3 is packed, so a request for level 5 goes past 5 and 4 and ends at 3. The first
// handle reports the level that was found. A later request for 5 is answered from what is already
// loaded: it completes inside the call, skips the callback and reports level 5, but shares the
// same mesh.
TEST_F(LodResourceLoaderTest, ALowerLevelStandsForAMissingOneAndIsShared) {
    PackMesh("Planets/Mesh/Ball03");
    int calls = 0;
    MeshHandle first;
    const MeshWork work = Loader().LoadMeshAsync(
        "Planets/Ball", 5,
        [&](const MeshHandle& mesh) {
            ++calls;
            first = mesh;
        },
        Packaged);
    EXPECT_FALSE(work->IsCompleted());
    ASSERT_TRUE(StepUntil([&] { return work->IsCompleted(); }));
    ASSERT_TRUE(first);
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(first->Lod(), 3);
    EXPECT_EQ(first->Asset()->VertexCount(), 3);

    const MeshWork again = Loader().LoadMeshAsync(
        "Planets/Ball", 5, [&](const MeshHandle&) { ++calls; }, Packaged);
    ASSERT_TRUE(again->IsCompleted());
    MeshHandle second = again->LoadedResource();
    EXPECT_EQ(calls, 1) << "what is known at once must not be called back";
    EXPECT_EQ(second->Lod(), 5);
    EXPECT_EQ(second->Asset(), first->Asset());

    // A disposed handle no longer gives out its asset, so this reference is taken beforehand to
    // watch the mesh. It doesn't keep the mesh alive; it turns false when the mesh is gone.
    const Ref<Mesh> mesh = first->Asset();
    first->Dispose();
    // Giving back twice must count once. If it counted twice, it would also use up the second
    // handle's share and the mesh would vanish during the next five frames.
    first->Dispose();
    EXPECT_FALSE(first->Asset());
    Step(5);
    EXPECT_TRUE(mesh) << "the second handle holds it";
    // With the last handle gone, release takes three frames: the mesh is still there after two and
    // gone after the third. Other tests wait at least that long before they look.
    second->Dispose();
    Step(2);
    EXPECT_TRUE(mesh) << "released one layer a frame";
    Step(1);
    EXPECT_FALSE(mesh) << "the bundle must be closed with all its objects";
}

TEST_F(LodResourceLoaderTest, WhatIsMissingIsNone) {
    for (const bool queued : {false, true}) {
        int calls = 0;
        // A found mesh adds 100 and an empty handle 1, so a total of 1 proves both that there was
        // a single callback and that it brought nothing.
        const auto count = [&](const MeshHandle& mesh) { calls += mesh ? 100 : 1; };
        const MeshWork work =
            queued ? Loader().EnqueueLoadMeshAsync("Planets/None", 2, count, Packaged)
                   : Loader().LoadMeshAsync("Planets/None", 2, count, Packaged);
        ASSERT_TRUE(StepUntil([&] { return work->IsCompleted(); }));
        EXPECT_EQ(calls, 1) << "queued: " << queued;
    }
    EXPECT_TRUE(Loader().LoadSceneObjectAsync("Planets/None", 1)->IsCompleted())
        << "templates need a source";
}

// A is cancelled as the first in the queue and B while it waits; neither may call back. C throws
// from its callback, which must not stop the queue, so D still arrives and the order reads "CD".
TEST_F(LodResourceLoaderTest, TheQueueSurvivesCancelledLoadsAndThrowingCallbacks) {
    for (const char* name : {"A", "B", "C", "D"})
        PackMesh(std::string("Planets/Mesh/") + name + "00");
    const Engine::Log::Capture log;
    std::string order;
    const auto load = [&](const std::string& name) {
        return Loader().EnqueueLoadMeshAsync(
            "Planets/" + name, 0,
            [&order, name](const MeshHandle& mesh) {
                order += name;
                EXPECT_TRUE(mesh);
                if (name == "C")
                    throw std::runtime_error("a fault in a callback");
            },
            Packaged);
    };
    const MeshWork running = load("A");
    const MeshWork waiting = load("B");
    load("C");
    const MeshWork last = load("D");
    running->Cancel();
    waiting->Cancel();
    // D was put in last, so once it has completed the three before it have had their turn.
    ASSERT_TRUE(StepUntil([&] { return last->IsCompleted(); }));
    EXPECT_EQ(order, "CD");
    EXPECT_FALSE(running->LoadedResource());
}

TEST_F(LodResourceLoaderTest, PersistentResourcesStayUntilTheyAreGivenUp) {
    PackMesh("Planets/Mesh/Ball00");
    using namespace LodResourceLoaderExtensions;
    int calls = 0;
    const auto count = [&](const auto&) { ++calls; };
    // The last argument asks for a persistent resource. The test keeps no handle, so nothing but
    // that request holds the mesh or the material in the cache.
    EnqueueLoadMeshAsync(Loader(), "Planets/Ball", 0, count, Packaged, nullptr, true);
    LoadMaterialAsync(Loader(), "Test/Globe", "Planets/Ball", 0, count, Packaged, nullptr, true);
    ASSERT_TRUE(StepUntil([&] { return calls == 2; }));
    // Six frames are twice what the release of an ordinary mesh takes in the sharing test, so a
    // resource that is still cached now was really kept.
    Step(6);
    const LodResourceCache::CacheId ids[] = {{"Planets/Ball", 0, ResourceKind::Mesh},
                                             {"Planets/Ball", 0, ResourceKind::Material}};
    for (const auto& id : ids)
        EXPECT_TRUE(LodResourceCache::HasResource(id)) << LodResourceCache::TextOf(id);
    LodResourceCache::RemoveAndDisposeUnusedPersistentResources();
    Step(2);
    for (const auto& id : ids)
        EXPECT_FALSE(LodResourceCache::HasResource(id)) << LodResourceCache::TextOf(id);
}

// Main and Bump textures are packed, but the shader has slots for main and night. The main texture
// is set, the night slot stays empty because it has no file, and the missing file doesn't make the
// material fail.
TEST_F(LodResourceLoaderTest, AMaterialTakesTheTexturesThatItsShaderHasSlotsFor) {
    PackTexture("Planets/Main/Ball01");
    PackTexture("Planets/Bump/Ball01");
    const MaterialWork work =
        Loader().EnqueueLoadMaterialAsync("Test/Globe", "Planets/Ball", 1, {}, Packaged);
    ASSERT_TRUE(StepUntil([&] { return work->IsCompleted(); }));
    MaterialHandle material = work->LoadedResource();
    ASSERT_TRUE(material);
    EXPECT_TRUE(material->Asset()->GetTexture("_MainTex"));
    EXPECT_FALSE(material->Asset()->GetTexture("_NightTex"));
    // In the cache a texture's name includes its folder, while the level is kept apart from it:
    // "Planets/Main/Ball" with 1, not "Planets/Main/Ball01".
    const LodResourceCache::CacheId main{"Planets/Main/Ball", 1, ResourceKind::Texture};
    EXPECT_TRUE(LodResourceCache::HasResource(main));

    // The loader can also fill a material that the caller made. Its handle then holds the textures
    // but not the material: after disposal the texture leaves the cache and the material stays.
    // The texture has two users here, so both handles must be given back before it can go.
    const auto own = Engine::Make<Engine::Material>(Engine::Shader::Find("Test/Globe"));
    const MaterialWork filled = Loader().LoadMaterialAsync(own, "Planets/Ball", 1, {}, Packaged);
    ASSERT_TRUE(StepUntil([&] { return filled->IsCompleted(); }));
    filled->LoadedResource()->Dispose();
    material->Dispose();
    Step(4);
    EXPECT_TRUE(own) << "the caller's material stays";
    EXPECT_FALSE(LodResourceCache::HasResource(main));

    // Without a shader there is nothing to wait for, so the work is complete as soon as the call
    // returns.
    EXPECT_TRUE(Loader().LoadMaterialAsync("Test/None", "Planets/Ball", 1)->IsCompleted());
}

TEST_F(LodResourceLoaderTest, RawTexturesAreReadInTheSizeOfTheLevel) {
    // 256 pixels a side, type 18: four bytes a pixel.
    std::string file(52, '\0');
    // A 1 in the second byte of a little-endian number stands for 256, which gives the two side
    // lengths.
    file[5] = file[9] = 1;
    file[16] = 18;
    // The pixels of the full size come first, then those of the half size: 4 * (65536 + 16384) =
    // 327680 bytes after the 52 of the header.
    file += std::string(4 * (256 * 256 + 128 * 128), 'x');
    Engine::Files::WriteAtomically(folder_ / "content/data/Raw/Checker.pvr", file);
    const auto load = [&](int lod, const char* name) {
        const auto record = std::make_shared<LodTextureLoadParams>();
        record->TextureFormat = "pvr";
        const TextureWork work = Loader().LoadTextureAsync(
            name, lod, {}, ResourceSourceType::StreamingAssetsFile, record);
        EXPECT_TRUE(StepUntil([&] { return work->IsCompleted(); }));
        return work->LoadedResource();
    };
    // Level 0 gets the 128 pixel image. Level 5 stands for 4096 pixels, as the helper's test
    // shows, which the file doesn't have, so it gets the largest one, 256.
    const TextureHandle small = load(0, "Raw/Checker");
    const TextureHandle large = load(5, "Raw/Checker");
    ASSERT_TRUE(small && large);
    EXPECT_EQ(small->Asset()->Width(), 128);
    EXPECT_EQ(large->Asset()->Width(), 256);
    const Ref<Engine::Texture> texture = small->Asset();
    // Both textures come from one file but are held separately: the small one goes within three
    // frames although the large one is still in use.
    small->Dispose();
    Step(3);
    EXPECT_FALSE(texture);

    const auto address = std::make_shared<LodTextureLoadParams>();
    // No file is called "Own"; the full address in the record decides what is read.
    address->CustomFullName = "file://" + (folder_ / "content/data/Raw/Checker.pvr").string();
    const TextureWork own =
        Loader().LoadTextureAsync("Own", 0, {}, ResourceSourceType::LocalFile, address);
    ASSERT_TRUE(StepUntil([&] { return own->IsCompleted(); }));
    EXPECT_TRUE(own->LoadedResource());

    const Engine::Log::Capture log;
    // Sixty bytes are the whole header and eight bytes of pixels, so the file looks right at first
    // and then ends too early.
    Engine::Files::WriteAtomically(folder_ / "content/data/Raw/Broken.pvr", file.substr(0, 60));
    EXPECT_FALSE(load(0, "Raw/Broken"));
    // Level 1 hasn't been asked for before, so this request has to read the file and can't be met
    // by the handle for level 5.
    EXPECT_TRUE(load(1, "Raw/Checker")) << "the next request works";
}

// The mesh exists in both rounds. With an unknown shader the material is missing, and then the
// mesh isn't handed out alone either; the work still completes, with an empty result.
TEST_F(LodResourceLoaderTest, APairComesWholeOrNotAtAll) {
    PackMesh("Planets/Mesh/Ball00");
    for (const bool whole : {true, false}) {
        const MeshAndMaterialWork work = Loader().LoadMeshAndMaterialAsync(
            whole ? "Test/Globe" : "Test/None", "Planets/Ball", "", 0, {}, Packaged, Packaged);
        ASSERT_TRUE(StepUntil([&] { return work->IsCompleted(); }));
        EXPECT_EQ(work->LoadedResource() != nullptr, whole);
    }
}

// Levels 1 and 3 are packed. Wanting 2 would find level 1, but the node already shows 3 and must
// keep it. First the wanted level changes between loads, then at random while they run, both with
// mesh and material loaded separately and together.
TEST_F(LodResourceLoaderTest, WhatANodeShowsNeverGetsPoorer) {
    for (const char* name : {"Ball01", "Ball03"}) {
        PackMesh(std::string("Planets/Mesh/") + name);
        PackTexture(std::string("Planets/Main/") + name);
    }
    for (const bool separately : {true, false}) {
        LodResourceLoaderObject* shown = AddBall(separately);
        int wanted = 0;
        std::vector<int> completed;
        shown->NeededLOD = [&] { return wanted; };
        shown->LoadingComplete = [&](int lod) { completed.push_back(lod); };
        shown->isAutoLoad = true;
        for (const int lod : {3, 5, 2, 4}) {
            wanted = lod;
            // The node reads the wanted level during a frame. Without this step IsLoading could
            // still be false from the previous round and the wait would end before the load began.
            Step(1);
            ASSERT_TRUE(StepUntil([&] { return !shown->IsLoading(); }));
            ASSERT_TRUE(shown->IsReady());
            EXPECT_GE(shown->LodMesh()->Lod(), 3) << "wanted: " << lod;
            EXPECT_TRUE(shown->meshFilter->SharedMesh());
            EXPECT_TRUE(shown->meshRenderer->SharedMaterial());
        }
        // Completion is reported with the level that was wanted, not the one that was found: 5 is
        // reported although level 3 is shown.
        EXPECT_EQ(completed, (std::vector{3, 5, 2, 4})) << "separately: " << separately;

        // The wanted level changes while loads run.
        Engine::SeededRandom random(3);
        completed.clear();
        std::vector<int> asked;
        for (int i = 0; i < 300; ++i) {
            if (random.Next(8) == 0)
                wanted = 1 + random.Next(5);
            // What was asked for before may still arrive in this frame.
            const std::set<int> accepted{shown->Lod().value(), wanted};
            // Two different values mean that the node is about to ask for another level, so the
            // request is noted in order.
            if (accepted.size() > 1)
                asked.push_back(wanted);
            const int before = shown->LodMesh()->Lod().value();
            Step(1);
            const int after = shown->LodMesh()->Lod().value();
            // A handle may carry the level that was asked for instead of the file's, so a change
            // from 5 to 4 is no loss if 4 is wanted. Any other drop is a failure.
            EXPECT_TRUE(after >= before || accepted.contains(after)) << before << " to " << after;
        }
        ASSERT_TRUE(StepUntil([&] { return !shown->IsLoading(); }));
        EXPECT_GT(completed.size(), 10u);
        // Requests may be overtaken and never complete, but their order has to hold. With 4, 2, 5
        // asked for, a completed 2 strikes out 4 and 2; a further 4 then needs a later request of
        // its own.
        for (const int lod : completed) {
            const auto request = std::ranges::find(asked, lod);
            ASSERT_NE(request, asked.end()) << "completed more often than asked: " << lod;
            asked.erase(asked.begin(), request + 1);
        }
        shown->isAutoLoad = false;
        shown->UnloadResources();
        EXPECT_FALSE(shown->IsReady());
        Engine::DestroyNow(shown->GetNode());
        // Lets the release run through its frames, so that the second round starts without the
        // mesh of the first.
        Step(6);
        EXPECT_FALSE(LodResourceCache::HasResource({"Planets/Ball", 3, ResourceKind::Mesh}));
    }
}

// At ten frames a second each file of the queue takes half a second.
TEST_F(LodResourceLoaderTest, WhatSomebodyFliesToOvertakesTheQueue) {
    PackMesh("Planets/Mesh/Ball00");
    PackTexture("Planets/Main/Ball00");
    constexpr int Others = 15;
    // Half of the figures belong to each round, so the second round can't find its files already
    // loaded by the first.
    for (int i = 0; i < 2 * Others; ++i)
        PackMesh(fmt::format("Sky/Mesh/Figure{}", i));
    for (const bool separately : {true, false}) {
        int loaded = 0;
        for (int i = 0; i < Others; ++i)
            Loader().EnqueueLoadMeshAsync(
                fmt::format("Sky/Figure{}", separately ? i : Others + i), {},
                [&](const MeshHandle&) { ++loaded; }, Packaged);
        LodResourceLoaderObject* shown = AddBall(separately);
        shown->NeededLOD = [] { return 0; };
        // Has to be set before the load starts: it lets this node's files go ahead of the fifteen
        // already in the queue.
        shown->isAwaited = true;
        shown->LoadResources();
        ASSERT_TRUE(StepUntil([&] { return shown->IsReady(); }));
        EXPECT_LT(loaded, Others) << "separately: " << separately;
        // The callbacks write to a counter that lives in this round, so the round must not end
        // before the last of them has run.
        ASSERT_TRUE(StepUntil([&] { return loaded == Others; }));
        Engine::DestroyNow(shown->GetNode());
    }
}

TEST_F(LodResourceLoaderTest, ANodeShowsOneCopyOfATemplate) {
    Pack("Craft/Template/Probe00", ".template.json",
         R"({ "name": "Probe", "position": [1, 2, 3] })");
    Engine::Node* node = Engine::Node::Create("Craft");
    auto* shown = node->Add<TemplateResourceLoaderObject>();
    shown->sourcePath = "Craft/Probe";
    shown->sourceType = Packaged;
    int wanted = 2;
    // Only level 0 is packed, so wanting 2 and later 3 both lead to the same template; the change
    // of level is what makes the node load again.
    shown->NeededLOD = [&] { return wanted; };
    Step(1);  // its start
    const auto load = [&] {
        shown->LoadResources();
        return StepUntil([&] { return !shown->IsLoading(); });
    };
    ASSERT_TRUE(load());
    ASSERT_TRUE(shown->IsReady());
    // The template's own position of 1, 2, 3 isn't taken over: the copy sits at the default
    // position below its node.
    EXPECT_EQ(shown->LodSceneObject()->LocalPosition(), Engine::Vector3());

    wanted = 3;
    shown->LoadResources();
    ASSERT_TRUE(shown->IsLoading());
    // Unloading during a load leaves the copy that is shown in place, whereas the unload further
    // down, with no load running, removes it by the next frame.
    shown->UnloadResources();
    EXPECT_TRUE(shown->LodSceneObject()) << "it stays until another takes its place";
    ASSERT_TRUE(load()) << "a load after an unload counts";
    EXPECT_TRUE(shown->IsReady());
    // The new copy has replaced the old one; two children would mean that the old one was left
    // behind.
    EXPECT_EQ(node->ChildCount(), 1);

    shown->UnloadResources();
    Step(1);
    EXPECT_EQ(node->ChildCount(), 0);
    shown->sourcePath = "Craft/None";
    ASSERT_TRUE(load());
    EXPECT_FALSE(shown->IsReady());
    shown->LoadResources();
    EXPECT_TRUE(shown->IsLoading()) << "a missing template is asked for again";
}

TEST_F(LodResourceLoaderTest, ResourcesOfAServerAreKept) {
    PackMesh("Planets/Mesh/Ball01");
    HttpTestServer server;
    server.ServeFolder("/AssetBundles/Planets/Mesh", folder_ / "content/data/Planets/Mesh");
    // The loader asks for bundles without the ".bundle" ending, so the same bytes are also served
    // under the bare name.
    server.Serve("/AssetBundles/Planets/Mesh/Ball01",
                 Engine::Files::Read(folder_ / "content/data/Planets/Mesh/Ball01.bundle"));
    Loader().Helper.DefaultServerPrefix = server.Url("");
    const auto load = [&](ResourceSourceType source) {
        const MeshWork work = Loader().LoadMeshAsync("Planets/Ball", 1, {}, source);
        EXPECT_TRUE(StepUntil([&] { return work->IsCompleted(); }));
        return work->LoadedResource();
    };
    // The packaged mesh doesn't count for this source. Finding nothing here proves that the
    // success at the end comes from the download.
    EXPECT_FALSE(load(ResourceSourceType::LocalAssetBundle));
    const MeshHandle fetched = load(ResourceSourceType::DownloadableAssetBundle);
    ASSERT_TRUE(fetched);
    EXPECT_EQ(fetched->Asset()->VertexCount(), 3);
    fetched->Dispose();
    // Four frames let the mesh leave memory, so the last load has to open the kept bundle.
    Step(4);
    EXPECT_TRUE(load(ResourceSourceType::LocalAssetBundle)) << "the server isn't needed any more";
}

/// What thousands of people in a hurry would do: ask, change their mind, give back, in any order.
TEST_F(LodResourceLoaderTest, NothingIsLeftWhenAllIsGivenBack) {
    constexpr int Names = 6;
    for (int i = 0; i < Names; ++i) {
        // Each name has one mesh level: 0 has level 0, 1 has level 1, 2 has level 2, 3 has level 0
        // again. Some requests therefore fall back and others find nothing, such as level 0 of
        // name 1.
        PackMesh(fmt::format("Planets/Mesh/{}{:02}", i, i % 3));
        PackTexture(fmt::format("Planets/Main/{}{:02}", i, i % 2));
    }
    Engine::SeededRandom random(7);
    std::vector<std::shared_ptr<LoadWork>> works;
    std::vector<std::shared_ptr<LodResourceBase>> handles;
    std::vector<Ref<Engine::Asset>> assets;
    // Serves both ways in which a resource arrives: as the callback of a pending load, and from
    // ask for a load that was complete at once and so isn't called back.
    const auto take = [&](const auto& handle) {
        if (!handle)
            return;
        handles.push_back(handle);
        assets.push_back(handle->Asset());
    };
    const auto ask = [&](const auto& work) {
        if (work->IsCompleted())
            take(work->LoadedResource());
        else
            works.push_back(work);
    };
    for (int i = 0; i < 2000; ++i) {
        const std::string name =
            fmt::format("Planets/{}", random.Next(Names + 1));  // one is missing
        const int lod = random.Next(4);
        switch (random.Next(7)) {
            case 0:
                ask(Loader().LoadMeshAsync(name, lod, take, Packaged));
                break;
            case 1:
                ask(Loader().EnqueueLoadMeshAsync(name, lod, take, Packaged));
                break;
            case 2:
                ask(Loader().EnqueueLoadMaterialAsync("Test/Globe", name, lod, take, Packaged));
                break;
            case 3:
                // Works stay in the list after they finish, so this also cancels completed and
                // already cancelled ones, which must do no harm.
                if (!works.empty())
                    works[random.Next(static_cast<int>(works.size()))]->Cancel();
                break;
            case 4:
                runtime_.Step();
                break;
            // Two of the seven numbers end here, so giving back is twice as likely as any other
            // action.
            default:
                if (!handles.empty()) {
                    std::swap(handles[random.Next(static_cast<int>(handles.size()))],
                              handles.back());
                    // Half of the handles are disposed and the others just dropped; both ways must
                    // release the asset.
                    if (random.Next(2))
                        handles.back()->Dispose();
                    handles.pop_back();
                }
        }
    }
    while (Loader().IsProcessingEnqueuedLoads())  // for ever if the queue stands still
        runtime_.Step();
    // The queue is empty now, but loads that went past it may still be running; these frames let
    // them finish and hand over their handles.
    Step(20);
    EXPECT_GT(assets.size(), 200u);
    // A finished work still gives access to its resource, so the works have to go as well as the
    // handles before the cache can be empty.
    works.clear();
    handles.clear();
    Step(20);
    for (const ResourceKind kind : {ResourceKind::Mesh, ResourceKind::Texture})
        for (int i = 0; i < Names; ++i)
            for (int lod = 0; lod < 4; ++lod) {
                const std::string folder = kind == ResourceKind::Mesh ? "" : "Main/";
                const LodResourceCache::CacheId id{fmt::format("Planets/{}{}", folder, i), lod,
                                                   kind};
                EXPECT_FALSE(LodResourceCache::HasResource(id)) << LodResourceCache::TextOf(id);
            }
    // These references don't keep assets alive. They also cover the materials, which the cache
    // check above leaves out.
    EXPECT_EQ(std::ranges::count_if(assets, [](const auto& asset) { return bool(asset); }), 0);
}

}  // namespace
