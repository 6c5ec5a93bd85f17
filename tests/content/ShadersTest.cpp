/*
 * Walks the shader folder and draws a small sphere with each shader that has a head, once with no
 * keywords set and once with all of them, so that both variants get compiled.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/core/Log.h"
#include "engine/render/Shader.h"
#include "engine/runtime/Files.h"
#include "tests/support/PictureTest.h"

using namespace Engine;

namespace fs = std::filesystem;

using ShadersTest = PictureTest;

/// Files that others include have no head of properties.
static bool HasHead(const fs::path& file) {
    return Files::Read(file).starts_with("/*{");
}

// The harness fails for each error line, and a shader that doesn't compile logs one.
TEST_F(ShadersTest, EachCompilesWithAndWithoutItsKeywords) {
    AddCamera().GetNode()->SetLocalPosition({0, 0, -4});
    int count = 0;
    for (const auto& entry : fs::recursive_directory_iterator("content/shaders")) {
        // The path below the folder, without extension, is the name that Shader::Find expects.
        const fs::path path = fs::relative(entry.path(), "content/shaders").replace_extension();
        if (entry.path().extension() != ".glsl" || !HasHead(entry.path()))
            continue;
        Shader* shader = Shader::Find(path.string());
        ASSERT_TRUE(shader) << path;
        const auto plain = Make<Material>(shader), all = Make<Material>(shader);
        all->SetKeywords(shader->Keywords());
        for (const auto& material : {plain, all}) {
            auto& globe = AddMesh(path.string(), Mesh::Sphere(4), material);
            // The frame has to run while the mesh exists, or the material would never be drawn.
            RunFrames(1);
            DestroyNow(globe.GetNode());
        }
        ++count;
    }
    // Guards against a search that finds nothing and so passes.
    EXPECT_GT(count, 15);
}
