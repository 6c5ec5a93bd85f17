#include "engine/core/Classes.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/Json.h"
#include "engine/core/Log.h"

using namespace Engine;

namespace {

enum class Side { Left, Center, Right = 5 };

struct Sprite {
    ENGINE_CLASS(Sprite)
    std::string image;
    float size = 1;
};

class Body : public DataAsset {
    ENGINE_CLASS(Body)
public:
    virtual int Radius() const = 0;
    double mass = 0;
};

class Planet : public Body {
    ENGINE_CLASS(Planet)
public:
    int Radius() const override { return radius_; }
    void SetRadius(int radius) { radius_ = 2 * radius; }
    Side side = Side::Left;
    std::vector<Sprite> sprites;
    Ref<Planet> moon;

private:
    int radius_ = 0;
};

ENGINE_REGISTER(Planet, "Test.Planet")
ENGINE_REGISTER(Sprite, "Test.Sprite")
ENGINE_REGISTER(Body, "Test.Body")

void Sprite::Describe(ClassBuilder<Sprite>& c) {
    c.Field("image", &Sprite::image).Field("size", &Sprite::size);
}
void Body::Describe(ClassBuilder<Body>& c) {
    c.FrameOrder(-690).SetupOrder(3).Field("mass", &Body::mass);
}
void Planet::Describe(ClassBuilder<Planet>& c) {
    c.SetupOrder(4)
        .Field("radius", &Planet::Radius, &Planet::SetRadius)
        .Field("side", &Planet::side)
        .Field("sprites", &Planet::sprites)
        .Field("moon", &Planet::moon);
}

class Reader : public FieldReader {
public:
    Ref<Object> Find(const std::string& text, const WantedType& wanted) override {
        if (!known || known->Name() != text || !wanted.fits(*known))
            throw FormatError("no such object");
        return known;
    }
    Ref<Object> known;
    std::vector<std::string> faults;

protected:
    void Report(const std::string& place, const std::string& fault) override {
        faults.push_back(place + ": " + fault);
    }
};

void ReadAll(Object& object, const ClassInfo& info, const char* text, Reader& reader) {
    const Json json = Json::parse(text);
    for (const auto& [name, value] : json.items())
        reader.Within(name, [&, &name = name, &value = value] {
            info.FindField(name)->Read(&object, value, reader);
        });
}

}  // namespace

TEST(Classes, AreFoundByNameAndInherit) {
    const ClassInfo* planet = Classes::Find("Test.Planet, Some.Library");
    ASSERT_TRUE(planet);
    EXPECT_EQ(planet, Classes::Find(typeid(Planet)));
    EXPECT_EQ(planet->Kind(), ClassKind::DataAsset);
    EXPECT_EQ(planet->Base(), Classes::Find("Test.Body"));
    EXPECT_EQ(planet->FrameOrder(), -690);
    EXPECT_EQ(planet->SetupOrder(), 4);
    EXPECT_TRUE(planet->FindField("mass"));
    EXPECT_FALSE(Classes::Find("Test.Body")->CanMake());
    EXPECT_FALSE(Classes::Find("Planet"));
}

TEST(Classes, FieldsAreReadAndFaultsAreNamed) {
    const ClassInfo& info = *Classes::Find("Test.Planet");
    const Ref<Object> object(info.Make());
    auto& planet = dynamic_cast<Planet&>(*object);
    const Ref<Planet> moon = Make<Planet>();
    moon->SetName("Moon");
    Reader reader;
    reader.known = moon;
    ReadAll(planet, info, R"({"mass": 5.5, "radius": 7, "side": "Right", "moon": "Moon",
        "sprites": [{"image": "a", "size": 2}, {"image": 3, "width": 1, "size": 4}]})",
            reader);
    EXPECT_EQ(planet.mass, 5.5);
    EXPECT_EQ(planet.Radius(), 14);
    EXPECT_EQ(planet.side, Side::Right);
    EXPECT_EQ(planet.moon, moon);
    ASSERT_EQ(planet.sprites.size(), 2u);
    EXPECT_EQ(planet.sprites[1].size, 4);
    EXPECT_THAT(reader.faults, testing::ElementsAre("sprites[1].image: expected a text, got 3",
                                                    "sprites[1].width: unknown field"));

    reader.faults.clear();
    ReadAll(planet, info, R"({"mass": "big", "radius": 1.5, "side": "Top", "moon": "Sun"})",
            reader);
    EXPECT_THAT(reader.faults,
                testing::ElementsAre("mass: expected a number, got \"big\"",
                                     "radius: expected a whole number, got 1.5",
                                     "side: expected one of Left, Center, Right, got \"Top\"",
                                     "moon: no such object"));
    EXPECT_EQ(planet.mass, 5.5);
}

TEST(Classes, OfALibraryAreKnownThoughNothingRefersToThem) {
    const ClassInfo* renderer = Classes::Find("MeshRenderer");
    ASSERT_TRUE(renderer);
    EXPECT_TRUE(renderer->IsComponent());
    EXPECT_EQ(renderer->Base(), Classes::Find("Component"));
}
