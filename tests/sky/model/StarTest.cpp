/*
 * Compares star records with the packaged index and meshes, and checks titles, sorting and the
 * conversion of sky coordinates. The first test goes from a star's id through a binary index to a
 * place, and from there to four vertices of a mesh chunk. The others fill stars by hand or turn
 * angles into a vector and back.
 */
#include "sky/model/Star.h"

#include <gtest/gtest.h>

#include <cstring>

#include "engine/assets/Resources.h"
#include "engine/render/Mesh.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Runtime.h"
#include "sky/model/SkyUtils.h"
#include "sky/model/database/ObjectsDB.h"

using namespace Corvane::Sky;

// Whoever taps a star in the mesh reads about it in the database.
TEST(Star, DatabaseIndexAndMeshesAgree) {
    const Engine::Runtime runtime;
    const std::string index =
        Engine::Files::Read(Engine::Application::PackagedDataPath() / "catalogs/StarsIndex");
    constexpr int ChunkSize = 16384;
    // Steps of 997 sample 119 stars, the last with id 117646.
    for (int32_t id = 0; id < 118216; id += 997) {
        const auto star = ObjectsDB::GetStarObject(id);
        ASSERT_TRUE(star) << id;
        int32_t place;
        // Copied bytewise, as the characters of a string need not be aligned for an int32_t.
        std::memcpy(&place, index.data() + id * sizeof(place), sizeof(place));
        const auto mesh = Engine::Resources::Load<Engine::Mesh>("Stars/Chunk" +
                                                                std::to_string(place / ChunkSize));
        ASSERT_TRUE(mesh);
        // The four vertices of a star share one position: place 20000 lies in chunk 1, at vertices
        // 14464 to 14467.
        for (int corner = 0; corner < 4; ++corner)
            EXPECT_EQ(mesh->Vertices()[place % ChunkSize * 4 + corner],
                      static_cast<Engine::Vector3>(star->realPosition))
                << id;
    }
}

TEST(Star, HasTheNameThatPeopleKnow) {
    const Engine::Runtime runtime;
    Star star;
    star.HIP = 11767;
    star.HR = 111767;
    EXPECT_EQ(star.Title(), "HIP 11767");
    EXPECT_EQ(star.Comment(), "HIP 11767");
    EXPECT_EQ(star.tag(), "hr111767");
    Star letter;
    letter.name = "α";
    letter.constellation = "UMi";
    letter.HR = 424;
    EXPECT_EQ(letter.Title(), "α name_UMi");
    EXPECT_LT(Star::Compare(letter, star), 0);
}

TEST(SkyUtils, ConvertsCoordinatesBothWays) {
    // Near the poles, at 89 and -89, a small error in the vector turns the right ascension most.
    const std::pair<float, float> cases[] = {{6.75f, -16.7f}, {23.9f, 89}, {12, 0}, {0.5f, -89}};
    for (const auto& [ra, dec] : cases) {
        const Engine::Vector2 back = SkyUtils::WorldToRaDec(SkyUtils::RaDecToWorld(ra, dec));
        EXPECT_NEAR(back.x, ra, 1e-4);
        EXPECT_NEAR(back.y, dec, 1e-4);
    }
}
