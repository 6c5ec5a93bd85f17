/*
 * Checks how loadable surfaces get their resources: one test reads which source and path a small
 * body's loader is given for mesh and maps, the other loads a packed model from disk and reads its
 * materials. Both hang a layer under the fixture's node, add the loader first, then the surface,
 * and call Init with the shared body. The first reads the loader right after Init; the second also
 * needs LoadResources and some runtime steps before it can check the result.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/assets/AssetBundle.h"
#include "engine/runtime/Files.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "foundation/threads/Dispatcher.h"
#include "sky/model/PathManager.h"
#include "sky/model/database/ObjectsDB.h"
#include "sky/render/bodies/SolarBody.h"
#include "sky/render/bodies/SolarBodyProvider.h"
#include "sky/render/surfaces/SmallSurface.h"
#include "sky/render/surfaces/TemplateSurface.h"
#include "sky/studio/BodyViewer.h"
#include "tests/sky/model/SkyInTest.h"
#include "tests/support/TemporaryFolder.h"

using namespace Corvane;
using namespace Corvane::Sky;
using Source = ResourceSourceType;

namespace {

/// A small body without templates: layers are put on its node by hand.
class ModelSurfaces : public testing::Test {
protected:
    ModelSurfaces() {
        Dispatcher::Instance();
        viewer_.Show(2451545);
        viewer_.Stand({0, 0, -1}, {});
        node_ = Engine::Node::Create("Body");
        body_ = node_->Add<SolarBody>();
        body_->Init(&object_, std::make_shared<SolarBodyProvider>(object_), nullptr);
    }

    // Members are built in this order: sky_ stands before object_ is looked up and viewer_ takes
    // object_. Destruction runs the other way, so sky_ goes last.
    SkyInTest sky_{1 / 60.0};
    SolarObject& object_ = SkyInTest::Body("Vesta");
    BodyViewer viewer_{object_};
    Engine::Node* node_;
    SolarBody* body_;
};

}  // namespace

TEST_F(ModelSurfaces, SmallBodiesTakeTheirOwnContentFromWhereItIsInstalled) {
    ObjectsDB::CloseDB();
    ObjectsDB::KeepCopy(true);  // The catalogue is changed below.
    PathManager::Current().SmallSurfacePathPrefix = [] { return std::string("Installed/ExtSS"); };
    // Mesh and maps are decided apart. In the second row only hasTexture is set, so the maps move
    // to the installed folder while the mesh stays at Planets/Default. The last row has the same
    // paths as the third; packaged changes just the source.
    const struct {
        bool hasTexture, customMesh, packaged;
        Source meshes, maps;
        std::string mesh, map;
    } cases[] = {
        {false, false, false, Source::StreamingAssetsAssetBundle,
         Source::StreamingAssetsAssetBundle, "Planets/Default", "Planets/Default"},
        {true, false, false, Source::StreamingAssetsAssetBundle, Source::LocalAssetBundle,
         "Planets/Default", "Installed/ExtSS/Asteroids/Vesta"},
        {true, true, false, Source::LocalAssetBundle, Source::LocalAssetBundle,
         "Installed/ExtSS/Asteroids/Vesta", "Installed/ExtSS/Asteroids/Vesta"},
        {true, true, true, Source::StreamingAssetsAssetBundle, Source::StreamingAssetsAssetBundle,
         "Installed/ExtSS/Asteroids/Vesta", "Installed/ExtSS/Asteroids/Vesta"}};
    for (const auto& c : cases) {
        ObjectsDB::Database().Execute("UPDATE EllipticalObject SET hasTexture = ? WHERE id = ?",
                                      {int(c.hasTexture), object_.id});
        object_.ObjectModelType = c.customMesh ? ModelType::Custom : ModelType::Default;
        PathManager::SetUseStreamingAssets(c.packaged);
        Engine::Node* layer = Engine::Node::Create("Small", node_);
        auto* loader = layer->Add<LodResourceLoaderObject>();
        // Rows two and three expect LocalAssetBundle for the maps, so this start value shows that
        // Init replaces it.
        loader->texturesType = Source::StreamingAssetsAssetBundle;
        layer->Add<SmallSurface>()->Init(body_);
        EXPECT_EQ(loader->meshType, c.meshes);
        EXPECT_EQ(loader->texturesType, c.maps);
        EXPECT_EQ(loader->meshPath, c.mesh);
        EXPECT_EQ(loader->texturesPath, c.map);
        Engine::DestroyNow(layer);
    }
}

TEST_F(ModelSurfaces, AllMaterialsOfAModelFollowItsBody) {
    const TemporaryFolder files;
    // Root and child name the same material file, so there are two renderers at different depths
    // and both have to be reached.
    Engine::Files::WriteAtomically(files / "Vesta.template.json", R"({ "components": [
        { "class": "MeshRenderer", "materials": ["./Rock"] } ], "children": [
        { "name": "Boulder", "components": [
          { "class": "MeshRenderer", "materials": ["./Rock"] } ] } ] })");
    Engine::Files::WriteAtomically(files / "Rock.material.json", R"({ "shader": "Sky/Globe" })");
    // The loader below is told just "Models"; the Template folder and the file name have to match
    // what is asked for when Vesta loads.
    const std::filesystem::path bundle =
        std::filesystem::path(Utils::persistentDataPath()) / "Models/Template/Vesta.bundle";
    std::filesystem::create_directories(bundle.parent_path());
    Engine::Files::WriteAtomically(bundle, Engine::AssetBundle::Pack(files.Path()));

    Engine::Node* layer = Engine::Node::Create("Model", node_);
    layer->SetLayer(5);
    auto* loader = layer->Add<TemplateResourceLoaderObject>();
    loader->sourceType = Source::LocalAssetBundle;
    loader->sourcePath = "Models";
    auto* surface = layer->Add<TemplateSurface>();
    surface->templateLoader = loader;
    // Colour, opacity and keyword are given before loading, the fade colour after it. Either way
    // they must reach both renderers.
    surface->mainColor = {0.5f, 1, 1, 1};
    surface->opacity = 0.5f;
    surface->Init(body_);
    surface->EnableKeyword("COLOR_POST_EFFECT_ON");
    EXPECT_FALSE(surface->IsReady());
    surface->LoadResources();
    // Loading may take several steps; the limit of 100 keeps a failed load from looping for ever,
    // and the assertion then ends the test.
    for (int i = 0; i < 100 && !surface->IsReady(); ++i)
        sky_.runtime.Step();
    ASSERT_TRUE(surface->IsReady());

    surface->UpdateFadeColor({0, 1, 0, 1});
    surface->OnTransparentSorted({2});  // it has no renderer of its own
    const auto renderers = layer->GetAllInChildren<Engine::MeshRenderer>(true);
    ASSERT_EQ(renderers.size(), 2u);
    for (Engine::MeshRenderer* renderer : renderers) {
        const auto material = renderer->SharedMaterial();
        EXPECT_EQ(renderer->GetNode()->Layer(), 5);
        EXPECT_EQ(material->GetColor("_Color").r, 0.5f);
        // The main colour's alpha 1 times the opacity 0.5; red stays at its own 0.5.
        EXPECT_EQ(material->GetColor("_Color").a, 0.5f);
        EXPECT_EQ(material->GetColor("_FadeColor").g, 1);
        EXPECT_TRUE(material->IsKeywordEnabled("COLOR_POST_EFFECT_ON"));
        EXPECT_NEAR(material->GetVector("_LightDir").XYZ().Length(), 1, 1e-4f);
    }
    surface->UnloadResources();
}
