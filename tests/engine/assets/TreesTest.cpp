/*
 * Builds node trees from JSON scenes and templates and checks the result field by field. The
 * component classes below describe their fields by name, so a file can set them and Instantiate
 * can copy them. A World writes the files and starts a Runtime; scenes then go through
 * Scenes::Load or LoadAdditive, templates through Resources or a bundle, and both end as nodes
 * that the tests look up by path. Lamp notes the path at which OnCreate ran, which shows whether
 * and when a tree came alive.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/assets/AssetBundle.h"
#include "engine/assets/Resources.h"
#include "engine/assets/Scenes.h"
#include "engine/assets/Template.h"
#include "engine/assets/ZipArchive.h"
#include "engine/core/Classes.h"
#include "engine/core/Log.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Scene.h"
#include "tests/support/TemporaryContent.h"

using namespace Engine;
using testing::ElementsAre;

namespace {

enum class Side { Left, Center, Right };

struct ILamp {
    virtual ~ILamp() = default;
};

// ILamp is a second base, so that references to an interface can be tested beside references to
// the component class itself.
class Lamp : public Component, public ILamp {
    ENGINE_CLASS(Lamp)
public:
    // An empty createdOn afterwards means that OnCreate has not run, as for a node that was never
    // active.
    void OnCreate() override { createdOn = GetNode()->Path(); }
    float power = 1;
    std::string createdOn;
};

struct Slot {
    // Described like a component but not one: it can be an element of a list field, while naming
    // it as a component in a file is an unknown class.
    ENGINE_CLASS(Slot)
    Ref<Lamp> lamp;
    Color color;
};

class Group : public DataAsset {
    ENGINE_CLASS(Group)
public:
    std::vector<std::string> classes;
    Ref<TextAsset> text;
};

class Panel : public Component {
    ENGINE_CLASS(Panel)
public:
    int SizeTwice() const { return 2 * size_; }
    int Size() const { return size_; }
    void SetSize(int size) { size_ = size; }

    bool flag = false;
    std::string text;
    Side side = Side::Left;
    Vector3 offset;
    Quaternion turn;
    Rect area;
    Gradient gradient;
    Ref<Node> node;
    Ref<ILamp> lamp;
    Ref<Template> row;
    Ref<Group> group;
    std::vector<Slot> slots;
    std::vector<Ref<Node>> others;
    // Left out of Describe, so neither files nor Instantiate carry it over; a copy starts with 0
    // again.
    int notNamed = 0;

private:
    // Reached from files through Size and SetSize, which Describe names as the field "size".
    int size_ = 0;
};

class Dialog : public Panel {
    ENGINE_CLASS(Dialog)
public:
    std::string answer;
};

ENGINE_REGISTER(Dialog, "Test.Dialog")
ENGINE_REGISTER(Lamp, "Test.Lamp")
ENGINE_REGISTER(Slot, "Test.Slot")
ENGINE_REGISTER(Group, "Test.Group")
ENGINE_REGISTER(Panel, "Test.Panel")

void Lamp::Describe(ClassBuilder<Lamp>& c) {
    c.Field("power", &Lamp::power);
}
void Slot::Describe(ClassBuilder<Slot>& c) {
    c.Field("lamp", &Slot::lamp).Field("color", &Slot::color);
}
void Group::Describe(ClassBuilder<Group>& c) {
    c.Field("classes", &Group::classes).Field("text", &Group::text);
}
void Panel::Describe(ClassBuilder<Panel>& c) {
    // The names given here are the keys in the JSON files, and they also appear in error lines, as
    // in "Test.Panel.node". A field with a getter and a setter stands in the same list as plain
    // members.
    c.Field("flag", &Panel::flag)
        .Field("text", &Panel::text)
        .Field("side", &Panel::side)
        .Field("offset", &Panel::offset)
        .Field("turn", &Panel::turn)
        .Field("area", &Panel::area)
        .Field("gradient", &Panel::gradient)
        .Field("node", &Panel::node)
        .Field("lamp", &Panel::lamp)
        .Field("row", &Panel::row)
        .Field("group", &Panel::group)
        .Field("slots", &Panel::slots)
        .Field("others", &Panel::others)
        .Field("size", &Panel::Size, &Panel::SetSize);
}

void Dialog::Describe(ClassBuilder<Dialog>& c) {
    // Only the field that Dialog adds. Those of Panel still work for a Dialog, as "size" does in
    // ADerivedComponentTakesThePlaceOfTheTemplatesOne.
    c.Field("answer", &Dialog::answer);
}

/// A running layer with these files.
class World {
public:
    World(std::initializer_list<std::pair<std::string, std::string>> files)
        : content_(files), runtime_(MakeOptions()) {}
    void Step() { runtime_.Step(); }

private:
    static Options MakeOptions() {
        Options options;
        // A fixed frame time makes Step independent of the real clock.
        options.frameTime = 0.02;
        return options;
    }
    // Must stay declared before runtime_: the files then exist when the Runtime starts and are
    // removed only after it has ended.
    TemporaryContent content_;
    Runtime runtime_;
};

template <class T>
T* At(const char* path) {
    // Null stands for both a missing node and a node without a T, so callers that expect a
    // component check or dereference the result.
    Node* node = Node::FindGlobal(path);
    return node ? node->Get<T>() : nullptr;
}

}  // namespace

TEST(SceneFile, ReadsEveryKindOfField) {
    // The Panel refers to nodes in each way a file can: "." for its own node, "./Child" for one
    // below it, "/Lights" from the top of the scene. Child is written after the component that
    // names it, so references can only be resolved once the nodes exist.
    World world{{"resources/Hello.txt", "hello"},
                {"resources/Data/Group.asset.json",
                 R"({"class": "Test.Group", "classes": ["A", ""], "text": "Hello"})"},
                {"resources/Row.template.json", R"({"name": "Row"})"},
                {"scenes/Main.json", R"({"nodes": [
        {"name": "Lights", "layer": "Interface", "active": false, "children": [
            {"name": "Main Lamp", "position": [1, 2, 3], "rotation": [0, 90, 0], "scale": [2, 2, 2],
             "components": [{"class": "Test.Lamp", "power": 5}]}]},
        {"name": "Panel", "components": [{"class": "Test.Panel",
            "enabled": false, "flag": true, "text": "ä", "side": "Right", "offset": [1, 2, 3], "turn": [0, 0, 1, 0],
            "area": [1, 2, 3, 4], "gradient": {"colors": [[0.5, 1, 0, 0]], "alphas": [[0, 0.25]]},
            "node": ".", "lamp": "/Lights/Main Lamp", "row": "Row", "group": "Data/Group",
            "slots": [{"lamp": "/Lights/Main Lamp", "color": [1, 0, 0]}, {}],
            "others": ["./Child", "/Lights"], "size": 7}],
         "children": [{"name": "Child"}]}]})"}};
    ASSERT_TRUE(Scenes::Load("Main"));

    const Panel* panel = At<Panel>("/Panel");
    ASSERT_TRUE(panel);
    EXPECT_FALSE(panel->Enabled());
    EXPECT_TRUE(panel->flag);
    EXPECT_EQ(panel->text, "ä");
    EXPECT_EQ(panel->side, Side::Right);
    EXPECT_EQ(panel->offset.z, 3);
    EXPECT_EQ(panel->turn.z, 1);
    EXPECT_EQ(panel->area, (Rect{1, 2, 3, 4}));
    // The colour key is [time, r, g, b] and the alpha key [time, alpha]. Before the first key at
    // 0.5 the colour of that key holds, so time 0 gives red with alpha 0.25.
    EXPECT_EQ(panel->gradient.Evaluate(0), (Color{1, 0, 0, 0.25f}));
    EXPECT_EQ(panel->node, panel->GetNode());
    EXPECT_EQ(panel->Size(), 7);
    EXPECT_EQ(panel->row->Root().Name(), "Row");
    EXPECT_THAT(panel->group->classes, ElementsAre("A", ""));
    EXPECT_EQ(panel->group->text->Text(), "hello");
    ASSERT_EQ(panel->slots.size(), 2u);
    // Three numbers leave alpha at 1.
    EXPECT_EQ(panel->slots[0].color, (Color{1, 0, 0, 1}));
    // The second slot is {} in the file: it still makes an element, with its fields at their
    // defaults.
    EXPECT_FALSE(panel->slots[1].lamp);
    ASSERT_EQ(panel->others.size(), 2u);
    EXPECT_EQ(panel->others[0]->Name(), "Child");

    // Found by its path although it is inactive.
    Node* lights = panel->others[1].Get();
    EXPECT_FALSE(lights->ActiveSelf());
    const Node* lampNode = lights->Child(0);
    const Lamp* lamp = lampNode->Get<Lamp>();
    EXPECT_EQ(panel->slots[0].lamp, lamp);
    // The cast is needed for an exact comparison: the ILamp part of a Lamp can lie at another
    // address than the Lamp.
    EXPECT_EQ(panel->lamp, static_cast<const ILamp*>(lamp));
    EXPECT_EQ(lamp->power, 5);
    // The file gives a layer to Lights only; the child takes it from its parent.
    EXPECT_EQ(lampNode->Layer(), Layers::Number("Interface"));
    EXPECT_EQ(lampNode->LocalPosition().z, 3);
    // Rotation is in degrees about x, y and z: 90 about y turns forward (0, 0, 1) to the right (1,
    // 0, 0). Rounding makes a tolerance necessary.
    EXPECT_LT(Vector3::Distance(lampNode->LocalRotation() * Vector3{0, 0, 1}, {1, 0, 0}), 1e-6f);
    // The lamp exists with its fields set, but OnCreate waits until the parent is switched on.
    EXPECT_EQ(lamp->createdOn, "");
    lights->SetActive(true);
    EXPECT_EQ(lamp->createdOn, "/Lights/Main Lamp");
}

TEST(SceneFile, FaultsAreNamedAndTheRestIsBuilt) {
    // A node of a scene, and the error lines behind "scenes/Main.json: ".
    const std::tuple<const char*, std::vector<std::string>> cases[] = {
        {R"({"name": "N", "components": [{"class": "No.Such"}, {"class": "Test.Lamp"}]})",
         {"/N: components.No.Such: unknown class"}},
        {R"({"name": "N", "components": [{"power": 1}, {"class": "Test.Slot"}, 5]})",
         {"/N: components: expected a component with its \"class\"",
          "/N: components.Test.Slot: unknown class",
          "/N: components: expected a component with its \"class\""}},
        {R"({"name": "N", "components": [{"class": "Test.Lamp", "colour": 1, "power": "x"}]})",
         {"/N: Test.Lamp.colour: unknown field",
          "/N: Test.Lamp.power: expected a number, got \"x\""}},
        {R"({"name": "N", "components": [{"class": "Test.Panel", "node": "/No", "lamp": "/N",
             "row": "Missing", "others": ["./A", "."], "slots": [{"color": [1]}]}]})",
         {"/N: Test.Panel.node: no node \"/No\"",
          "/N: Test.Panel.lamp: no (anonymous namespace).ILamp on the node \"/N\"",
          "/N: Test.Panel.row: no Engine.Template \"Missing\"",
          "/N: Test.Panel.others[0]: no node \"./A\"",
          "/N: Test.Panel.slots[0].color: expected [r, g, b] or [r, g, b, a], got [1]"}},
        {R"({"name": "N", "position": [1, 2], "layer": "Attic", "active": 1, "colour": 3})",
         {"/N: position: expected [x, y, z], got [1,2]",
          "/N: layer: expected the name of a layer, got \"Attic\"",
          "/N: active: expected true or false, got 1", "/N: colour: unknown field"}},
        {R"({"name": "N", "children": [7, {"name": 8}], "from": "Missing"})",
         {"from: no Engine.Template \"Missing\"", "/N: expected a node, got 7",
          "/N: name: expected a text, got 8"}},
        {R"({"name": "N", "from": "Broken"})",
         {"resources/Broken.template.json: line 2, column 1: syntax error while parsing value - "
          "unexpected '}'; expected '[', '{', or a literal",
          "from: no Engine.Template \"Broken\""}},
        {R"({"name": "N", "from": "Circle"})",
         {"resources/Circle.template.json: refers to itself",
          "resources/Circle.template.json: from: no Engine.Template \"Circle\""}},
    };
    // Each case gets a fresh World, so nodes and loaded templates of one case can't influence the
    // next. The doubled braces in the format string are literal ones; {} takes the node under
    // test.
    for (const auto& [node, expected] : cases) {
        World world{
            {"scenes/Main.json", fmt::format(R"({{"nodes": [{}, {{"name": "Last"}}]}})", node)},
            {"resources/Broken.template.json", "{\"name\":\n}"},
            {"resources/Circle.template.json", R"({"children": [], "from": "Circle"})"}};
        // Created after the World, so that it holds just the lines of the load itself.
        Log::Capture capture;
        EXPECT_TRUE(Scenes::Load("Main"));
        std::vector<std::string> lines = expected;
        // Lines about a template already begin with that file's path; the others belong to the
        // scene and get its path in front.
        for (std::string& line : lines)
            if (!line.starts_with("resources/"))
                line = "scenes/Main.json: " + line;
        // Compares whole lists: a missing line, an extra one or another order fails as well.
        EXPECT_EQ(capture.Texts(LogLevel::Error), lines);
        // The faulty node and its later sibling are both there, even when the template named by
        // "from" couldn't be loaded.
        EXPECT_TRUE(Node::FindGlobal("/N"));
        EXPECT_TRUE(Node::FindGlobal("/Last"));
    }
}

// Unlike a fault inside a node, a file without a list of nodes makes the load fail, with one error
// line per file.
TEST(SceneFile, WithoutNodesIsNoScene) {
    World world{{"scenes/List.json", "[]"}, {"scenes/Text.json", "{\n  \"nodes\": [}"}};
    Log::Capture capture;
    EXPECT_FALSE(Scenes::Load("List"));
    EXPECT_FALSE(Scenes::Load("Text"));
    EXPECT_FALSE(Scenes::Load("Missing"));
    const auto errors = capture.Texts(LogLevel::Error);
    ASSERT_EQ(errors.size(), 3u);
    EXPECT_EQ(errors[0], "scenes/List.json: expected an object with a list \"nodes\"");
    // The second line is two spaces, "nodes" in quotes, a colon, a space and [, 12 characters in
    // all, so the unexpected } is at column 13.
    EXPECT_THAT(errors[1], testing::StartsWith("scenes/Text.json: line 2, column 13: "));
    EXPECT_THAT(errors[2], testing::HasSubstr("Missing.json"));
    // Three failed loads must not leave half-made scenes behind.
    EXPECT_EQ(Scene::All().size(), 1u);
}

TEST(TemplateFile, FromStartsWithACopyAndMerges) {
    // Close changes its copy of Button in several ways: a new name and layer, one component that
    // matches and one that doesn't, a child that matches by name and two that are new. The second
    // child takes Button unchanged for comparison.
    World world{
        {"resources/Button.template.json", R"({"name": "Button", "layer": "List", "children": [
            {"name": "Text", "components": [{"class": "Test.Panel", "text": "OK", "size": 3}]},
            {"name": "Icon", "layer": "World", "components": [{"class": "Test.Lamp"}]}],
            "components": [{"class": "Test.Panel", "lamp": "/Icon", "node": "/Button/Text"}]})"},
        {"resources/Dialog.template.json", R"({"name": "Dialog", "children": [
            {"from": "Button", "name": "Close", "layer": "Interface", "position": [5, 0, 0],
             "components": [{"class": "Test.Panel", "flag": true}, {"class": "Test.Panel"}],
             "children": [{"name": "Text", "components": [{"class": "Test.Panel", "text": "Close"}]},
                          {"name": "Shadow"}, {"name": "Shadow"}]},
            {"from": "Button"}]})"}};
    const auto loaded = Resources::Load<Template>("Dialog");
    const Node& dialog = loaded->Root();
    ASSERT_EQ(dialog.ChildCount(), 2);
    const Node& close = *dialog.Child(0);
    EXPECT_EQ(close.Name(), "Close");
    EXPECT_EQ(close.LocalPosition().x, 5);
    // Text is merged into the child of that name, Icon stays, and both Shadows are added: 2 + 2 =
    // 4. Equal names within one list of children are not merged with each other.
    ASSERT_EQ(close.ChildCount(), 4);
    const auto panels = close.GetAll<Panel>();
    // The first Test.Panel changes the template's own, the second finds none left to change and is
    // added.
    ASSERT_EQ(panels.size(), 2u);
    EXPECT_TRUE(panels[0]->flag);
    // The template's references "/Button/Text" and "/Icon" end inside this copy, although its root
    // is now called Close. Both spellings work, with and without the name of the root.
    EXPECT_EQ(panels[0]->node, close.Child(0));
    EXPECT_EQ(panels[0]->lamp, close.Child(1)->Get<ILamp>());
    const Panel* text = close.Find("Text")->Get<Panel>();
    EXPECT_EQ(text->text, "Close");
    // Only "text" was given again for this component, so the size of 3 from Button remains.
    EXPECT_EQ(text->Size(), 3);
    // Text had List from Button's root and follows the new layer of Close; Icon names World itself
    // and keeps it.
    EXPECT_EQ(close.Find("Text")->Layer(), Layers::Number("Interface"));
    EXPECT_EQ(close.Find("Icon")->Layer(), Layers::Number("World"));
    // The plain copy still has Button's name, layer and text, so merging into Close did not change
    // the loaded template.
    EXPECT_EQ(dialog.Child(1)->Name(), "Button");
    EXPECT_EQ(dialog.Child(1)->Find("Text")->Layer(), Layers::Number("List"));
    EXPECT_EQ(dialog.Child(1)->Find("Text")->Get<Panel>()->text, "OK");
}

TEST(TemplateFile, ADerivedComponentTakesThePlaceOfTheTemplatesOne) {
    World world{{"resources/Panel.template.json",
                 R"({"children": [{"name": "Lamp", "components": [{"class": "Test.Lamp"}]}],
            "components": [{"class": "Test.Panel", "text": "Hello", "size": 3, "lamp": "/Lamp"}]})"},
                {"resources/Dialog.template.json", R"({"from": "Panel",
            "components": [{"class": "Test.Dialog", "size": 4, "answer": "Yes"}]})"}};
    const Node* node = Instantiate(Resources::Load<Template>("Dialog"));
    // A Dialog counts as a Panel here, so 1 means that the template's Panel was replaced and not
    // joined by a second one.
    ASSERT_EQ(node->GetAll<Panel>().size(), 1u);
    const Dialog* dialog = node->Get<Dialog>();
    // The replacement takes over what the file doesn't set: the text and the lamp come from the
    // template, while size 4 wins over 3.
    EXPECT_EQ(dialog->text, "Hello");
    EXPECT_EQ(dialog->Size(), 4);
    EXPECT_EQ(dialog->answer, "Yes");
    EXPECT_EQ(dialog->lamp, node->Child(0)->Get<ILamp>());
}

TEST(TemplateFile, InABundleNamesAssetsOfTheSameBundle) {
    World world{{"resources/Hello.txt", "built in"}};
    // Both places have a text called Hello, so the content tells which one was found: "./Hello"
    // looks in the bundle, "Hello" in the resources. The group is written inside the field here,
    // once without its class, which then follows from the field's type.
    const auto bundle = Make<AssetBundle>(
        "Panels",
        ZipArchive::Pack({{"texts/Hello.txt", "packed"},
                          {"Panel.template.json", R"({"components": [{"class": "Test.Panel",
            "group": {"classes": ["A"], "text": "./Hello"}}, {"class": "Test.Panel",
            "group": {"class": "Test.Group", "text": "Hello"}}]})"}}));
    const auto panel = bundle->LoadAssetAsync<Template>("Panel");
    // The result is looked at after a frame has passed, since the load is asynchronous.
    world.Step();
    ASSERT_TRUE(panel.Result());
    // The file gives no name, so the root takes that of the asset.
    EXPECT_EQ(panel.Result()->Root().Name(), "Panel");
    const auto panels = panel.Result()->Root().GetAll<Panel>();
    ASSERT_EQ(panels.size(), 2u);
    EXPECT_EQ(panels[0]->group->text->Text(), "packed");
    EXPECT_EQ(panels[1]->group->text->Text(), "built in");
}

TEST(Instantiate, CopiesATemplateBelowAParent) {
    World world{{"resources/Row.template.json", R"({"name": "Row", "position": [1, 0, 0],
        "components": [{"class": "Test.Lamp", "power": 4}]})"}};
    Node* parent = Node::Create("Parent");
    parent->SetLocalPosition({10, 0, 0});
    const Node* row = Instantiate(Resources::Load<Template>("Row"), parent);
    EXPECT_EQ(row->Name(), "Row(Clone)");
    // The template's position counts relative to the parent: 10 + 1 = 11.
    EXPECT_EQ(row->Position().x, 11);
    EXPECT_EQ(row->Get<Lamp>()->power, 4);
    // OnCreate already sees the parent and the final name, so both are set before it runs.
    EXPECT_EQ(row->Get<Lamp>()->createdOn, "/Parent/Row(Clone)");
    EXPECT_FALSE(Instantiate(Ref<Template>()));
}

TEST(Instantiate, ReferencesInsideALiveTreeEndInsideItsCopy) {
    World world{};
    Node* outside = Node::Create("Outside");
    Node* original = Node::Create("Original");
    // Switched off first, so the copy is inactive too and its components stay without OnCreate.
    original->SetActive(false);
    Node* inside = Node::Create("Inside", original);
    Lamp* lamp = inside->Add<Lamp>();
    Panel* panel = original->Add<Panel>();
    panel->node = inside;
    panel->lamp = lamp;
    panel->slots = {{lamp, Color::Black}};
    // One target of each kind: outside the tree, below its root, the root itself and none. Only
    // the two in the tree are exchanged for their copies; outside and null are kept, in the same
    // order.
    panel->others = {outside, inside, original, nullptr};
    panel->SetSize(9);
    panel->notNamed = 5;
    panel->SetEnabled(false);

    const Node* copy = Instantiate(original);
    EXPECT_FALSE(copy->ActiveSelf());
    const Panel* copied = copy->Get<Panel>();
    const Node* insideCopy = copy->Child(0);
    EXPECT_EQ(copied->node, insideCopy);
    EXPECT_EQ(copied->lamp, insideCopy->Get<ILamp>());
    EXPECT_EQ(copied->slots[0].lamp, insideCopy->Get<Lamp>());
    EXPECT_THAT(copied->others, ElementsAre(outside, insideCopy, copy, nullptr));
    EXPECT_EQ(copied->Size(), 9);
    EXPECT_EQ(copied->notNamed, 0);
    EXPECT_FALSE(copied->Enabled());
    EXPECT_EQ(insideCopy->Get<Lamp>()->createdOn, "");
}

TEST(Scenes, AnAdditiveSceneWaitsForItsActivation) {
    World world{{"scenes/First.json", R"({"nodes": [{"name": "First"}]})"},
                {"scenes/Second.json",
                 R"({"nodes": [{"name": "Second", "components": [{"class": "Test.Lamp"}]}]})"}};
    Scenes::Load("First");
    auto second = Scenes::LoadAdditive("Second");
    EXPECT_EQ(second.Progress(), 0);
    world.Step();
    world.Step();
    // 0.9 means loaded but waiting: the nodes can't be found yet, and more frames alone would not
    // finish it.
    EXPECT_FLOAT_EQ(second.Progress(), 0.9f);
    EXPECT_FALSE(second.IsDone());
    EXPECT_FALSE(Node::FindGlobal("/Second"));
    // Takes effect during the next Step, which creates the nodes and runs OnCreate.
    second.AllowActivation();
    world.Step();
    EXPECT_TRUE(second.IsDone());
    EXPECT_EQ(second.Progress(), 1);
    EXPECT_EQ(At<Lamp>("/Second")->createdOn, "/Second");
    EXPECT_TRUE(Node::FindGlobal("/First"));

    Scenes::Unload("Second");
    EXPECT_FALSE(Node::FindGlobal("/Second"));
    Scenes::LoadAdditive("Second");  // Never activated: its nodes must not stay behind.
    world.Step();
}

TEST(Scenes, AFailedAdditiveLoadEnds) {
    World world{};
    Log::Capture capture;
    auto load = Scenes::LoadAdditive("Missing");
    world.Step();
    EXPECT_TRUE(load.IsDone());
    // A failed load counts as done, so code waiting for IsDone gets on; the error text tells it
    // from a success, and no activation is needed.
    EXPECT_NE(load.Error(), "");
    EXPECT_EQ(capture.Texts(LogLevel::Error).size(), 1u);
}
