/*
 * Checks how content files become textures, sprites, materials, shaders and animation clips. Most
 * tests write small files into temporary content, or pass the text directly, and then compare the
 * loaded objects with it. Faulty input must give null or skip the faulty entry, and the captured
 * log must name the reason. The last test steps a runtime by hand to see how two clips share one
 * node.
 */
#include <gtest/gtest.h>

#include "engine/assets/Resources.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/render/Animation.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "tests/support/TemporaryContent.h"

using namespace Engine;

namespace {

std::string Picture() {
    return Make<Texture2D>(16, 8, TextureFormat::RGB24, false)->EncodePng();
}

}  // namespace

TEST(RenderFiles, SettingsAndSpritesStandBesideATexture) {
    const TemporaryContent content(
        {{"resources/A/Flares.png", Picture()},
         {"resources/A/Other.png", Picture()},
         {"resources/A/_import.json", R"({ "mips": false })"},
         {"resources/A/Flares.import.json",
          R"({ "wrap": "Clamp", "filter": "Point", "anisotropy": 4 })"},
         {"resources/A/Flares.sprites.json", R"({ "ring": [4, 2, 8, 5] })"}});
    const auto flares = Resources::Load<Texture2D>("A/Flares");
    ASSERT_TRUE(flares);
    // The texture's own import file replaces the one for the folder instead of adding to it. So
    // \"mips\": false reaches only Other, and Flares has the levels 16, 8, 4, 2 and 1.
    EXPECT_EQ(flares->Wrap(), WrapMode::Clamp);
    EXPECT_EQ(flares->Filter(), FilterMode::Point);
    EXPECT_EQ(flares->LevelCount(), 5);
    EXPECT_EQ(Resources::Load<Texture2D>("A/Other")->LevelCount(), 1);

    const auto ring = Resources::Load<Sprite>("A/Flares#ring");
    ASSERT_TRUE(ring);
    EXPECT_EQ(ring->Texture(), flares);
    EXPECT_EQ(ring->Rect(), (Rect{4, 2, 8, 5}));
    // Without a name after # the sprite is the whole picture; a name that is not in the sprites
    // file gives null.
    EXPECT_EQ(Resources::Load<Sprite>("A/Flares")->Rect(), (Rect{0, 0, 16, 8}));
    EXPECT_FALSE(Resources::Load<Sprite>("A/Flares#none"));
}

TEST(RenderFiles, AMaterialTakesWhatItsShaderDeclares) {
    const TemporaryContent content(
        {{"shaders/Glow.glsl", R"(/*{ "properties": { "_MainTex": "texture", "_Size": "float 3",
             "_Steps": "int", "_Turn": "matrix", "_Tint": "color" }, "keywords": ["ON"] }*/)"},
         {"resources/Picture.png", Picture()},
         {"resources/Good.material.json",
          R"({ "shader": "Glow", "queue": 3005, "keywords": ["ON"], "_MainTex": "Picture",
               "_MainTex_ST": [2, 2, 0, 0.5], "_Steps": 7, "_Tint": [1, 0.5, 0], "_Wrong": 1 })"},
         {"resources/Lost.material.json", R"({ "shader": "Missing" })"}});
    Log::Capture log;
    const auto material = Resources::Load<Material>("Good");
    ASSERT_TRUE(material);
    // Only the undeclared _Wrong is reported, and the rest of the material still loads. A missing
    // shader, as in Lost, fails the whole material.
    EXPECT_EQ(log.Texts(LogLevel::Error).size(), 1u);
    EXPECT_TRUE(log.Contains(LogLevel::Error, "has no property _Wrong"));
    EXPECT_EQ(material->Name(), "Good");
    EXPECT_TRUE(material->IsShared());
    EXPECT_EQ(material->QueueInUse(), 3005);
    EXPECT_TRUE(material->IsKeywordEnabled("ON"));
    EXPECT_EQ(material->MainTexture(), Resources::Load<Texture2D>("Picture"));
    // The four numbers of _MainTex_ST are the scale in x and y, then the offset in x and y.
    EXPECT_EQ(material->GetTextureOffset("_MainTex").y, 0.5f);
    EXPECT_EQ(material->GetInt("_Steps"), 7);
    EXPECT_EQ(material->GetFloat("_Size"), 3) << "the declared default";
    EXPECT_EQ(material->GetMatrix("_Turn"), Matrix4x4::Identity);
    // The file gives three numbers, and alpha is filled in as 1.
    EXPECT_EQ(material->GetColor("_Tint"), (Color{1, 0.5f, 0, 1}));
    EXPECT_FALSE(material->HasProperty("_Wrong"));

    EXPECT_FALSE(Resources::Load<Material>("Lost"));
    EXPECT_TRUE(log.Contains(LogLevel::Error, "there is no shader \"Missing\""));
}

TEST(RenderFiles, AShaderSaysWhereItsHeadIsWrong) {
    const std::pair<const char*, const char*> cases[] = {
        {"void main() {}", "expected a comment"},
        {"\n/*{\n \"queue\": }*/", "line 3"},
        {R"(/*{ "properties": { "_A": "colour 1" } }*/)", "unknown type \"colour\""},
        {R"(/*{ "passes": [ { "cull": "_None" } ] }*/)", "cull: expected a property"},
        {R"(/*{ "passes": [ { "blend": ["one", "one"] } ] }*/)", "expected 4 factors, got 2"}};
    for (const auto& [text, reason] : cases) {
        // A new capture for each case keeps a message from an earlier one from satisfying the
        // checks.
        Log::Capture log;
        EXPECT_EQ(Shader::Add("Broken", text), nullptr);
        EXPECT_TRUE(log.Contains(LogLevel::Error, "Broken.glsl: ")) << reason;
        EXPECT_TRUE(log.Contains(LogLevel::Error, reason)) << reason;
    }
}

TEST(RenderFiles, AMissingShaderIsNamedOnce) {
    Log::Capture log;
    // Every call returns null, but only one of the three may leave a warning.
    for (int i = 0; i < 3; ++i)
        EXPECT_EQ(Shader::Find("Sky/NoSuchShader"), nullptr);
    EXPECT_EQ(log.Texts(LogLevel::Warning),
              std::vector<std::string>{"There is no shader Sky/NoSuchShader"});
}

TEST(Animation, TheHigherLayerWinsWhereTwoMoveTheSame) {
    Options options;
    // Steps of half a second are exact in binary, so positions can be compared without a
    // tolerance.
    options.frameTime = 0.5;
    Runtime runtime(options);
    Node& root = *Node::Create("Root");
    Node& hand = *Node::Create("Hand", &root);
    Animation& animation = *root.Add<Animation>();
    const auto add = [&](const char* name, const char* json) {
        const auto clip = Make<AnimationClip>(Json::parse(json));
        clip->SetName(name);
        animation.AddClip(clip);
    };
    // Each key is a time followed by x, y and z. Walk moves the hand to x = 4 within 2 seconds and
    // holds its scale at 2.
    add("Walk", R"({ "length": 2, "nodes": { "Hand": { "position": [[0, 0, 0, 0], [2, 4, 0, 0]],
                                                       "scale": [[0, 2, 2, 2]] } } })");
    add("Wave", R"({ "length": 1, "nodes": { "Hand": { "position": [[0, 0, 9, 0]] } } })");
    animation.Find("Walk")->Wrap = AnimationWrap::Loop;
    animation.Find("Wave")->Layer = 1;
    EXPECT_TRUE(animation.Play("Walk"));
    EXPECT_FALSE(animation.Play("Run"));
    runtime.Step();
    runtime.Step();
    // The first step does not move the clip on, so two steps reach 0.5 seconds: 4 * 0.5 / 2 = 1.
    // The failed Play of Run has not stopped Walk.
    EXPECT_EQ(hand.LocalPosition(), (Vector3{1, 0, 0}));
    animation.Play("Wave");
    runtime.Step();
    EXPECT_EQ(hand.LocalPosition(), (Vector3{0, 9, 0}));
    // Wave has no scale keys, so the scale still comes from Walk on the lower layer. Layers
    // compete for each property, not for the whole node.
    EXPECT_EQ(hand.LocalScale(), (Vector3{2, 2, 2}));
    for (int i = 0; i < 4; ++i)
        runtime.Step();
    EXPECT_FALSE(animation.Find("Wave")->Enabled) << "it ran once";
    // Walk ran on while Wave covered it. Seven steps in all make 3 seconds, which is 1 second into
    // the loop, so x = 2.
    EXPECT_EQ(hand.LocalPosition(), (Vector3{2, 0, 0})) << "three seconds in a loop of two";
}
