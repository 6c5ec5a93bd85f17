/*
 * Puts texts into a small scene and checks them as drawn pictures, by the bounds, colors and
 * vertices of the mesh in the node's MeshFilter, or by the material they are drawn with. A text is
 * set up first, and its mesh is read after TextMesh::UpdateAll() or Draw() has brought it up to
 * date. The fixture's camera makes font sizes, positions and bounds comparable as plain numbers.
 */
#include "engine/text/TextMesh.h"

#include "engine/assets/Resources.h"
#include "engine/render/MeshFilter.h"
#include "tests/support/PictureTest.h"

namespace Engine {
namespace {

class TextMeshTest : public PictureTest {
protected:
    // The orthographic size is half of the height in view, so 130 fits the 260 pixels: x runs from
    // -200 to 200, y from -130 to 130.
    TextMeshTest() : PictureTest(400, 260) {
        Camera& camera = AddCamera({0.1f, 0.1f, 0.2f, 1});
        camera.SetOrthographic(true);
        camera.SetOrthographicSize(130);  // One unit a pixel.
        camera.SetNear(-10);
        camera.SetFar(10);
    }

    static TextMesh& AddText(const std::string& text, int size, Vector3 position = {}) {
        Node* node = Node::Create(text);
        node->SetLocalPosition(position);
        auto* mesh = node->Add<TextMesh>();
        mesh->SetFont(Resources::Load<Font>("Fonts/Sans"));
        mesh->SetFontSize(size);
        mesh->SetText(text);
        return *mesh;
    }

    // Updates first, so that setters called since the last reading count; tests change a text and
    // measure it again.
    static Bounds BoundsOf(const TextMesh& text) {
        TextMesh::UpdateAll();
        return text.GetNode()->Get<MeshFilter>()->SharedMesh()->Bounds();
    }
};

TEST_F(TextMeshTest, DrawsAllLanguagesAndTags) {
    // The last line stacks two marks on one letter, in the reverse of Unicode's canonical order,
    // and has letters that a font may join.
    const char* const lines[] = {
        "Aa <b>bold</b> <i>italic</i> <b><i>both</i></b> <color=#ff8040>orange</color> "
        "g<size=30>j</size>",
        "Füllő Ångström ção “Ñandú”",
        "Марс, Юпитер",
        "火星と木星の衛星 <b>太字</b> <i>斜体</i>",
        "화성과 목성",
        "e\u0301\u0323 a\u0308 fi ffi",
    };
    // Six lines, 30 apart, go from y = 100 down to -50 and leave room for the block at -90.
    float y = 100;
    for (const char* line : lines) {
        TextMesh& text = AddText(line, 18, {-190, y, 0});
        text.SetAnchor(Alignment::MiddleLeft);
        text.SetRichText(true);
        y -= 30;
    }
    TextMesh& block = AddText("right\naligned", 18, {190, -90, 0});
    block.SetAnchor(Alignment::MiddleRight);
    block.SetAlignment(Alignment::MiddleRight);
    ExpectPicture("text");
}

TEST_F(TextMeshTest, IsAsWideAsItsLayout) {
    TextStyle style;
    style.Font = Resources::Load<Font>("Fonts/Sans");
    style.RichText = true;
    // Each text starts and ends with a plain H, so one bearing holds for both edges: 0.098 * 24 =
    // 2.35 units at size 24.
    for (const char* text : {"HxH", "H<b>Wide</b>H", "H<size=40>i</size>H", "H火星H"}) {
        for (const int size : {11, 24, 53}) {
            style.FontSize = size;
            TextMesh& mesh = AddText(text, size);
            mesh.SetRichText(true);
            mesh.SetAnchor(Alignment::MiddleLeft);
            const Bounds bounds = BoundsOf(mesh);
            const float bearing = 0.098f * static_cast<float>(size);  // Of an H, on both sides.
            // The layout begins at x = 0, but the mesh starts one bearing later and ends one
            // bearing before the layout's width.
            EXPECT_NEAR(bounds.center.x - bounds.extents.x, bearing, 1.5) << text << size;
            EXPECT_NEAR(bounds.center.x + bounds.extents.x,
                        TextLayout(text, style).Size().x - bearing, 2)
                << text << size;
        }
    }
}

TEST_F(TextMeshTest, AnchorAndCharacterSizePlaceIt) {
    TextMesh& text = AddText("H\nH", 20);
    EXPECT_NEAR(BoundsOf(text).center.x, 0, 1);
    EXPECT_NEAR(BoundsOf(text).center.y, 0, 1);
    const float height = BoundsOf(text).extents.y;
    text.SetAnchor(Alignment::MiddleRight);
    // With the right edge at 0, the middle lies half an H's advance to the left.
    EXPECT_NEAR(BoundsOf(text).center.x, -7.4, 1);
    text.SetLineSpacing(2);
    // Extents are half sizes: 13.5 more means that the second line moved down by about 27.
    EXPECT_NEAR(BoundsOf(text).extents.y, height + 13.5, 1);
    text.SetCharacterSize(1);
    EXPECT_NEAR(BoundsOf(text).extents.y, (height + 13.5) / 10, 0.1);
}

TEST_F(TextMeshTest, ColorChangesOnlyColors) {
    TextMesh& text = AddText("a<color=#00ff0080>b</color>", 20);
    text.SetRichText(true);
    TextMesh::UpdateAll();
    const Ref<Mesh> mesh = text.GetNode()->Get<MeshFilter>()->SharedMesh();
    mesh->SetVertices({});  // Would come back if the mesh was built anew.
    text.SetColor({1, 0, 0, 0.5f});
    TextMesh::UpdateAll();
    EXPECT_EQ(mesh->VertexCount(), 0);
    // Half of 255 rounds to 128. The tag replaces red, green and blue, but its alpha 0x80 is
    // halved to 64. Four vertices a glyph put the b at index 4.
    EXPECT_EQ(mesh->Colors32().at(0), (Color32{255, 0, 0, 128}));
    EXPECT_EQ(mesh->Colors32().at(4), (Color32{0, 255, 0, 64}));
}

// The first text's glyphs lose their place while the frame's last text is built.
TEST_F(TextMeshTest, SurvivesANewGlyphTexture) {
    AddText("Mars 火星", 60);
    const std::vector<Color32> before = Draw()->GetPixels();
    const Ref<Font> font = Resources::Load<Font>("Fonts/Sans");
    char32_t next = 0x4E00;
    // Big glyphs fill the texture until its version has risen by two; nothing else ends the loop.
    for (int rebuilt = 0; rebuilt < 2;) {
        const int version = font->TextureVersion();
        font->GetGlyph(next++, 120);
        rebuilt += font->TextureVersion() - version;
    }
    const std::vector<Color32> after = Draw()->GetPixels();
    int different = 0;
    // Red alone is compared, and a difference of up to 2 is let through.
    for (size_t i = 0; i < before.size(); ++i)
        different += std::abs(before[i].r - after[i].r) > 2;
    EXPECT_EQ(different, 0);
}

TEST_F(TextMeshTest, MaterialsWithoutATextureGetTheGlyphs) {
    TextMesh& text = AddText("H", 60);
    const auto material = Make<Material>(Shader::Find("Engine/TextAlpha"));
    material->SetFloat("_Alpha", 0.5f);
    text.GetNode()->Add<MeshRenderer>()->SetSharedMaterial(material);
    text.SetColor({1, 1, 1, 0.5f});
    Draw();
    // The texture is looked for on the shared material itself, not on a copy.
    EXPECT_TRUE(material->MainTexture());
}

}  // namespace
}  // namespace Engine
