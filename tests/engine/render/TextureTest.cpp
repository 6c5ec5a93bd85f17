/*
 * Follows pixels on their way through textures: out of picture files and raw data, up to the card,
 * onto the screen, and back from render targets. The plain tests work on pixels in memory, while
 * those built on PictureTest draw or read back. Broken input is made by changing single bytes of a
 * good file, and the tests expect a particular message for it, or an exception in the case of mesh
 * files. Mesh files are covered at the end.
 */
#include "engine/render/Texture2D.h"

#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/render/Cubemap.h"
#include "engine/render/Graphics.h"
#include "engine/render/Immediate.h"
#include "engine/render/MeshFile.h"
#include "engine/render/Sprite.h"
#include "engine/runtime/Files.h"
#include "tests/support/PictureTest.h"

using namespace Engine;

namespace {

// Upper half red, lower half blue.
Ref<Texture2D> TwoHalves(TextureFormat format = TextureFormat::RGB24) {
    const auto texture = Make<Texture2D>(8, 4, format, false);
    // Row 0 is the bottom one, so the first two rows are the blue half.
    for (int y = 0; y < 4; ++y) {
        for (int x = 0; x < 8; ++x)
            texture->SetPixel(x, y, y < 2 ? Color{0, 0, 1, 1} : Color{1, 0, 0, 1});
    }
    return texture;
}

}  // namespace

TEST(Texture2D, PictureFilesBeginWithTheTopRowAndTexturesWithTheBottomOne) {
    // The WebP picture is read from disk, so its row order doesn't come from an encoder used here.
    const std::pair<const char*, std::string> files[] = {
        {"PNG", TwoHalves()->EncodePng()},
        {"PNG with alpha", TwoHalves(TextureFormat::RGBA32)->EncodePng()},
        {"JPEG", TwoHalves()->EncodeJpg(100)},
        {"WebP", Files::Read("tests/data/render/halves.webp")}};
    for (const auto& [kind, file] : files) {
        // Loading must replace the size of 1 by 1 and also build the smaller levels.
        const auto texture = Make<Texture2D>(1, 1, TextureFormat::RGBA32, true);
        ASSERT_TRUE(texture->LoadImage(file)) << kind;
        EXPECT_EQ(texture->Width(), 8) << kind;
        EXPECT_EQ(texture->Height(), 4) << kind;
        EXPECT_GT(texture->GetPixel(0, 0).b, 0.9f) << kind;
        EXPECT_GT(texture->GetPixel(7, 3).r, 0.9f) << kind;
        // Level 1 is 4 by 2 pixels, and its first one is made from blue ones alone. The bounds are
        // loose because JPEG doesn't keep exact values.
        EXPECT_GT(texture->GetPixels(1)[0].b, 200) << kind;
    }
}

TEST(Texture2D, BrokenPicturesGiveAnErrorLineAndChangeNothing) {
    std::string oversized = TwoHalves()->EncodePng();
    // A PNG holds its width in bytes 16 to 19, highest first, and its height in the four after
    // that. A 1 in byte 17 adds 65,536 to the 8.
    oversized[17] = 1;  // 65,544 pixels wide
    std::string bomb = TwoHalves()->EncodePng();
    // Each side stays under the limit of 16,384, but together they make 260,305,952 pixels, so the
    // product needs a check of its own.
    bomb[18] = bomb[22] = 0x3f;  // 16,136 x 16,132 pixels
    const std::string png = TwoHalves()->EncodePng(), jpg = TwoHalves()->EncodeJpg(90);
    // Drops the end marker and appends a hundred starts of a scan. The list of cases puts the end
    // marker back.
    std::string scans = jpg.substr(0, jpg.size() - 2);
    for (int i = 0; i < 100; ++i)
        scans += "\xff\xda";
    std::string texts = png;
    // An empty chunk is 12 bytes: length, type and checksum. The length must be given because the
    // text contains zeros. The signature and the first chunk take up 8 + 25 = 33 bytes.
    for (int i = 0; i < 11; ++i)
        texts.insert(33, std::string("\0\0\0\0zTXt\0\0\0\0", 12));  // Behind the first chunk.
    // What stands alone has no length: else the next segment, with the size, is jumped over.
    std::string hidden = "\xff\xd8\xff\x01" + jpg.substr(2);
    // Behind the marker come two bytes of length and one of precision, then the height, so 0x0004
    // becomes 0x7f04.
    hidden[hidden.find("\xff\xc0") + 5] = 0x7f;  // 32,516 pixels high
    // The decoder's library finds an SVG drawing behind the head of any other picture.
    const std::string drawing =
        "RIFF....WEBPVP8L....\x2f\x07\x40\x01\x01"
        "<svg width='9000' height='9000'><path d='M0 0'/></svg>";
    const std::pair<std::string, const char*> cases[] = {
        {drawing, "WebP"},
        {texts, "too many texts"},
        {hidden, "expected 1 to 16384 pixels a side, got 8x32516"},
        {scans + "\xff\xd9", "drawn over and over"},
        {"", "expected a JPEG, PNG or WebP picture"},
        {"no picture", "expected a JPEG, PNG or WebP picture"},
        {png.substr(0, png.size() / 2), "cut short"},
        {jpg.substr(0, jpg.size() - 20), "cut short"},
        {oversized, "expected 1 to 16384 pixels a side, got 65544x4"},
        {bomb, "expected at most 33554432 pixels, got 16136x16132"}};
    // Each case gets a capture of its own, so that exactly one error line can be asked for.
    for (const auto& [file, reason] : cases) {
        Log::Capture log;
        const Ref<Texture2D> texture = TwoHalves();
        EXPECT_FALSE(texture->LoadImage(file)) << reason;
        EXPECT_TRUE(log.Contains(LogLevel::Error, reason)) << file.size();
        EXPECT_EQ(log.Texts(LogLevel::Error).size(), 1u) << reason;
        EXPECT_EQ(texture->Width(), 8);
    }
}

TEST(Texture2D, RawDataMustHaveTheSizeOfItsLevel) {
    // Sides are halved per level but never below 1, and block formats count whole blocks of 4 by
    // 4. DXT1 needs 3 x 2 blocks of 8 bytes for 10 by 6 pixels, and level 3 in DXT5 is a single
    // block of 16.
    const std::tuple<TextureFormat, int, size_t> cases[] = {{TextureFormat::RGB24, 0, 10 * 6 * 3},
                                                            {TextureFormat::Alpha8, 1, 5 * 3},
                                                            {TextureFormat::DXT1, 0, 3 * 2 * 8},
                                                            {TextureFormat::DXT5, 3, 16},
                                                            {TextureFormat::ETC_RGB4, 1, 2 * 8}};
    for (const auto& [format, level, size] : cases) {
        Log::Capture log;
        const auto texture = Make<Texture2D>(10, 6, format, true);
        texture->LoadRaw(std::string(size, 'x'), level);
        EXPECT_TRUE(log.Lines().empty()) << FormatName(format);
        texture->LoadRaw(std::string(size + 1, 'x'), level);
        EXPECT_EQ(log.Texts(LogLevel::Error).size(), 1u) << FormatName(format);
    }
    Log::Capture log;
    // 32 bytes are the right size for 8 by 8 pixels of 4 bits, so the error is about the format
    // and not the length.
    Make<Texture2D>(8, 8, TextureFormat::PVRTC_RGB4, false)->LoadRaw(std::string(32, 'x'));
    EXPECT_TRUE(log.Contains(LogLevel::Error, "PVRTC_RGB4 can't be used here"));
}

TEST(Texture2D, PlainFormatsKeepTheirChannels) {
    using enum TextureFormat;
    // All four channels differ, so swapped ones show. The values are 15, 3, 9 and 6 fifteenths,
    // which even 4 bits per channel hold exactly.
    const Color color{1, 0.2f, 0.6f, 0.4f};
    for (const TextureFormat format :
         {RGBA32, ARGB32, BGRA32, ARGB4444, RGBA4444, RGBAHalf, RGBAFloat}) {
        const auto texture = Make<Texture2D>(1, 1, format, false);
        texture->SetPixel(0, 0, color);
        const Color read = texture->GetPixel(0, 0);
        EXPECT_TRUE(IsColor(read, color)) << FormatName(format);
        EXPECT_NEAR(read.a, 0.4f, 0.01f) << FormatName(format);
    }
}

TEST(Texture2D, ALargePictureComesToTheCardInParts) {
    Options options;
    options.display = DisplayMode::Offscreen;
    Runtime runtime(options);
    // Without smaller levels there are 4096 x 2048 x 4 bytes to send, 32 MiB. At no more than 16
    // MiB a frame that takes two frames.
    const auto texture = Make<Texture2D>(4096, 2048, TextureFormat::RGBA32, false);
    texture->SetPixels(std::vector<Color32>(4096 * 2048, {1, 2, 3, 4}));
    texture->Apply();
    bool ready = false;
    texture->WhenReady([&] { ready = true; });
    int64_t sent = 0;
    int frames = 0;
    // The bound ends the loop even if the texture never becomes ready.
    for (; !ready && frames < 10; ++frames) {
        runtime.Step();
        EXPECT_LE(Graphics::FrameWork().uploaded, 16 << 20);
        sent += Graphics::FrameWork().uploaded;
    }
    EXPECT_EQ(frames, 2);
    EXPECT_EQ(sent, 4096 * 2048 * 4);
}

using DrawnTextureTest = PictureTest;

// Levels of different colours show which one the card uses.
TEST_F(DrawnTextureTest, TheSmallestHandMadeLevelIsTheLastOne) {
    const auto texture = Make<Texture2D>(256, 256, TextureFormat::RGBA32, true);
    texture->SetPixels(std::vector<Color32>(256 * 256, {255, 0, 0, 255}), 0);
    texture->SetPixels(std::vector<Color32>(128 * 128, {0, 255, 0, 255}), 1);
    // Builds no further levels, so just the red and the green one have content.
    texture->Apply(false);
    const Ref<Material> material = Paint(Color::White);
    material->SetMainTexture(texture);
    Camera& camera = AddCamera();
    camera.SetOrthographic(true);
    // The size is half the height of the view: 180 units on 180 pixels, so the quad's scale is its
    // width in pixels.
    camera.SetOrthographicSize(90);
    Node& quad = *AddMesh("Quad", Mesh::Quad({-0.5f, -0.5f, 1, 1}, 1), material).GetNode();
    quad.SetLocalScale({8, 8, 1});
    // At 8 pixels for 256 texels a much smaller level would fit, but the card must stop at level
    // 1, the last one filled.
    EXPECT_TRUE(IsColor(Draw()->GetPixel(160, 90), {0, 1, 0, 1}));
    quad.SetLocalScale({256, 256, 1});
    EXPECT_TRUE(IsColor(Draw()->GetPixel(160, 90), {1, 0, 0, 1}));
}

TEST_F(DrawnTextureTest, EveryFormatReachesTheCardWithItsChannels) {
    using enum TextureFormat;
    Camera& camera = AddCamera();
    camera.SetOrthographic(true);
    const Ref<Material> material = Paint(Color::White);
    AddMesh("Quad", Mesh::Quad({-20, -20, 40, 40}, 1), material);
    for (const TextureFormat format : {RGB24, RGBA32, ARGB32, BGRA32, ARGB4444, RGBA4444, RGB565,
                                       RGBAHalf, RGBAFloat, Alpha8, R16, RHalf, RFloat}) {
        // Three pixels of RGB24 are 9 bytes, not a multiple of four. An upload that expected
        // padded rows would mix up the channels.
        const auto texture = Make<Texture2D>(3, 3, format, false);
        // A format with one channel must come out as grey, that is, with the same value in red,
        // green and blue.
        const bool grey = InfoOf(format).channels == 1;
        texture->SetPixels(std::vector<Color>(9, grey ? Color::White : Color{1, 0.2f, 0.6f, 1}));
        texture->Apply();
        material->SetMainTexture(texture);
        const Color drawn = Draw()->GetPixel(160, 90);
        // The tolerance allows for coarse formats: in 5 bits, 0.6 becomes 19/31, about 0.613.
        EXPECT_TRUE(drawn.r == 1 && std::abs(drawn.g - (grey ? 1 : 0.2f)) < 0.02f &&
                    std::abs(drawn.b - (grey ? 1 : 0.6f)) < 0.02f)
            << FormatName(format) << ": " << drawn.r << " " << drawn.g << " " << drawn.b;
    }
}

// Six boxes around a camera that is turned itself: each direction shows what lies there.
TEST_F(DrawnTextureTest, ACubeMapShowsWhatLiesInEachDirectionOfTheWorld) {
    const std::pair<Vector3, Color> sides[] = {
        {{1, 0, 0}, {1, 0, 0, 1}},  {{-1, 0, 0}, {0, 1, 1, 1}}, {{0, 1, 0}, {0, 1, 0, 1}},
        {{0, -1, 0}, {1, 0, 1, 1}}, {{0, 0, 1}, {0, 0, 1, 1}},  {{0, 0, -1}, {1, 1, 0, 1}}};
    Node* boxes = Node::Create("Boxes");
    for (const auto& [direction, color] : sides) {
        const Ref<Material> material = Paint(color);
        Node& ball = *AddMesh("Ball", Mesh::Sphere(4), material, boxes).GetNode();
        // Off the middle of its face, so that a turned or mirrored face shows.
        ball.SetLocalPosition(direction * 10 + Vector3{2, 3, 4});
    }
    Camera& camera = AddCamera({0.5f, 0.5f, 0.5f, 1});
    // The cube's faces must follow the axes of the world, however the camera is turned.
    camera.GetNode()->SetLocalRotation(Quaternion::Euler(20, 130, 0));
    const auto cube = Make<Cubemap>(64, TextureFormat::RGB24, false);
    camera.RenderToCubemap(*cube);
    // Rendering the faces, 64 pixels wide, must leave the camera with its former size.
    EXPECT_EQ(camera.PixelWidth(), 320);

    Shader::Add("Test/Look", R"(/*{ "properties": { "_Cube": "cube", "_Direction": "vector" } }*/
#include "Engine.glsl"
#ifdef VERTEX
void main() { gl_Position = ObjectToClip(inPosition); }
#else
void main() { outColor = texture(_Cube, _Direction.xyz); }
#endif
)");
    // From here on the spheres are gone, so a colour on the quad can come from the cube map alone.
    boxes->SetActive(false);
    const auto look = Make<Material>(Shader::Find("Test/Look"));
    look->SetTexture("_Cube", cube);
    camera.GetNode()->SetLocalRotation(Quaternion::Identity);
    AddMesh("Quad", Mesh::Quad({-9, -9, 18, 18}, 1), look);
    for (const auto& [direction, color] : sides) {
        // The same point at which the sphere was placed. Its length doesn't matter, as a cube map
        // is read by direction.
        const Vector3 seen = direction * 10 + Vector3{2, 3, 4};
        look->SetVector("_Direction", {seen.x, seen.y, seen.z, 0});
        EXPECT_TRUE(IsColor(Draw()->GetPixel(160, 90), color))
            << direction.x << " " << direction.y << " " << direction.z;
    }
}

using RenderTargetTest = PictureTest;

TEST_F(RenderTargetTest, ThePoolGivesReleasedTargetsOutAgain) {
    // The width of 0 is raised to 1, which is why the requests for 1 by 20 below can match this
    // target.
    const Ref<RenderTarget> first = RenderTarget::Temporary(0, 20, 24);
    EXPECT_EQ(first->Width(), 1) << "no side is empty";
    RenderTarget::Release(first);
    RenderTarget::Release(first);
    // Takes the target out of the pool again, so the next request must get another one in spite of
    // the second release.
    EXPECT_EQ(RenderTarget::Temporary(1, 20, 24), first);
    EXPECT_NE(RenderTarget::Temporary(1, 20, 24), first) << "released twice, given out once";
    RenderTarget::Release(first);
    // Size alone isn't enough for a match: depth and format have to agree as well.
    EXPECT_NE(RenderTarget::Temporary(1, 20, 0), first) << "without depth";
    EXPECT_NE(RenderTarget::Temporary(1, 20, 24, RenderFormat::ARGBHalf), first);
}

// What a program does to find out whether a format works: each channel that its name has must come
// back bright.
TEST_F(RenderTargetTest, EachFormatKeepsTheChannelsOfItsName) {
    for (int i = 0; i <= static_cast<int>(RenderFormat::RG16); ++i) {
        const auto format = static_cast<RenderFormat>(i);
        ASSERT_TRUE(SupportsRenderFormat(format)) << FormatName(format);
        EXPECT_EQ(FindRenderFormat(FormatName(format)), format);
        const Ref<RenderTarget> target = RenderTarget::Temporary(2, 2, 0, format);
        RenderTarget::SetActive(target.Get());
        Immediate::Clear(true, true, {0.5f, 0.5f, 0.5f, 0.5f});
        const auto pixels = Make<Texture2D>(2, 2, TextureFormat::RGBA32, false);
        pixels->ReadPixels({0, 0, 2, 2}, 0, 0);
        RenderTarget::SetActive(nullptr);
        const Color read = pixels->GetPixel(0, 0);
        const std::pair<char, float> channels[] = {
            {'R', read.r}, {'G', read.g}, {'B', read.b}, {'A', read.a}};
        for (const auto& [letter, value] : channels) {
            // Channels missing from the name may hold anything. For RG16 just red and green are
            // compared.
            const bool named = FormatName(format).find(letter) != std::string_view::npos;
            EXPECT_TRUE(!named || std::abs(value - 0.5f) < 0.02f)
                << FormatName(format) << " " << letter << " " << value;
        }
        // Given back after it stopped being the active target, so that a later request can reuse
        // it.
        RenderTarget::Release(target);
    }
}

TEST(MeshFile, IsReadAsItWasWritten) {
    const Ref<Mesh> sphere = Mesh::Sphere(3);
    // Setting the third submesh of a mesh that had one leaves an empty one between them, which has
    // to survive the file too.
    sphere->SetTriangles({0, 1, 2}, 2);
    // One colour for many vertices: the rest count as white. Values below 0 and above 1 must be
    // kept.
    sphere->SetColors(std::vector<Color>{{2, -3, 0.1f, 1}});
    const Ref<Mesh> read = MeshFile::Read(MeshFile::Write(*sphere));
    EXPECT_EQ(read->Vertices(), sphere->Vertices());
    EXPECT_EQ(read->Tangents(), sphere->Tangents());
    EXPECT_EQ(read->SubMeshCount(), 3);
    EXPECT_EQ(read->Triangles(0), sphere->Triangles(0));
    EXPECT_EQ(read->Triangles(2), sphere->Triangles(2));
    EXPECT_EQ(read->Colors()[0], (Color{2, -3, 0.1f, 1}));
    EXPECT_EQ(read->Colors().back(), Color::White) << "filled up";
}

TEST(MeshFile, ChecksEveryCount) {
    const std::string good = MeshFile::Write(*Mesh::Quad({0, 0, 1, 1}));
    // Each case is the place of a byte, its new value and a part of the expected message. The
    // empty text in the last one accepts any message, as long as a FormatError is thrown.
    const std::tuple<size_t, char, const char*> cases[] = {
        {0, 'X', "KMSH"},    {4, 9, "version"},          {11, '\x7f', "more bytes"},
        {12, 64, "streams"}, {19, '\x7f', "more bytes"}, {23, '\x7f', "more bytes"},
        {8, 3, ""}};
    for (const auto& [at, value, reason] : cases) {
        std::string bad = good;
        bad[at] = value;
        try {
            MeshFile::Read(bad);
            // Reached when reading didn't throw. It records the failure and lets the other cases
            // run.
            ADD_FAILURE() << "byte " << at;
        } catch (const FormatError& error) {
            EXPECT_NE(std::string(error.what()).find(reason), std::string::npos) << error.what();
        }
    }
    // Cut off at any length, even to nothing, the file must give the same kind of error.
    for (size_t length = 0; length < good.size(); ++length)
        EXPECT_THROW(MeshFile::Read(good.substr(0, length)), FormatError) << length;
}
