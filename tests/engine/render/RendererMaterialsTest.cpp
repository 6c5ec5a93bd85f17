/*
 * Checks when a renderer goes on using a material it was given and when it makes a copy. Materials
 * marked as shared stand for those from a file: asking for the own material replaces such a one in
 * its slot, while others are handed out as they are. Reading through SharedMaterial copies
 * nothing, so the tests use it to look at the slots.
 */
#include <gtest/gtest.h>

#include "engine/assets/Template.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"

using namespace Engine;

namespace {

Ref<Material> MakeMaterial(bool fromFile) {
    const auto material = Make<Material>(Shader::Find("Engine/Lit"));
    material->SetName("Globe");
    material->SetShared(fromFile);
    return material;
}

}  // namespace

TEST(RendererMaterials, TheFirstOwnReadReplacesWhatCameFromAFile) {
    const Runtime runtime;
    // Without the mark, the own material is the very one that was set, and changing it changes the
    // original.
    for (const bool fromFile : {true, false}) {
        const Ref<Material> material = MakeMaterial(fromFile);
        MeshRenderer& first = *Node::Create("First")->Add<MeshRenderer>();
        MeshRenderer& second = *Node::Create("Second")->Add<MeshRenderer>();
        first.SetSharedMaterials({material, material});
        second.SetSharedMaterials({material});
        EXPECT_EQ(first.SharedMaterial(), material);

        const Ref<Material> own = first.OwnMaterial();
        EXPECT_EQ(own == material, !fromFile);
        EXPECT_TRUE(own->Name().starts_with("Globe"));
        EXPECT_EQ(first.SharedMaterial(), own);
        EXPECT_EQ(first.OwnMaterial(), own);
        EXPECT_EQ(first.SharedMaterials()[1], material) << "the other slot wasn't asked for";
        EXPECT_EQ(second.SharedMaterial(), material);

        own->SetMainColor({1, 0, 0, 1});
        // White is the untouched colour. It survives only where a copy took the red.
        EXPECT_EQ(material->MainColor() == Color::White, fromFile);
    }
}

TEST(RendererMaterials, SettingTheOwnOneLeavesTheOtherSlots) {
    const Runtime runtime;
    const Ref<Material> globe = MakeMaterial(true), atmosphere = MakeMaterial(false);
    MeshRenderer& renderer = *Node::Create("Body")->Add<MeshRenderer>();
    renderer.SetSharedMaterials({globe, atmosphere});
    const Ref<Material> detailed = MakeMaterial(false);
    // Replaces the first slot. Neither material is marked as shared, so reading the own ones gives
    // back the same objects.
    renderer.SetOwnMaterial(detailed);
    EXPECT_EQ(renderer.OwnMaterials(), (MeshRenderer::Materials{detailed, atmosphere}));
}

TEST(RendererMaterials, ACopiedNodeGetsMaterialsOfItsOwn) {
    const Runtime runtime;
    Node& node = *Node::Create("Body");
    MeshRenderer& original = *node.Add<MeshRenderer>();
    original.SetSharedMaterials({MakeMaterial(true), MakeMaterial(false)});
    original.OwnMaterial()->SetMainColor({1, 0, 0, 1});

    MeshRenderer& copy = *Instantiate(&node)->Get<MeshRenderer>();
    // Both nodes list the same materials until the copy asks for its own ones. Then even the
    // unmarked ones are copied, or blue would reach the original.
    EXPECT_EQ(copy.SharedMaterials(), original.SharedMaterials());
    for (const Ref<Material>& material : copy.OwnMaterials())
        material->SetMainColor({0, 0, 1, 1});
    EXPECT_EQ(original.SharedMaterials()[0]->MainColor(), (Color{1, 0, 0, 1}));
    EXPECT_EQ(original.SharedMaterials()[1]->MainColor(), Color::White);
    EXPECT_EQ(copy.OwnMaterial(), copy.SharedMaterial()) << "copied once";
}
