/*
 * Reads the bodies from the content folder and compares the figures derived from them, and their
 * orbits, with a table of known values. Each row finds its body by tag, and a body that is missing
 * ends the test before it is used. A figure may differ by one percent.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/runtime/Runtime.h"
#include "tools/figures/Figures.h"

using namespace Corvane::Figures;

/// Published in NASA's planetary fact sheets.
TEST(Bodies, HaveTheDensityGravityAndEscapeVelocityThatArePublished) {
    const Engine::Runtime runtime;
    const std::vector<Body> bodies = ReadBodies("content");
    struct Published {
        const char* tag;
        double density, gravity, escapeVelocity;  // g/cm³, m/s², km/s
        double orbit;                             // million km
    };
    const Published table[] = {
        {"Sun", 1.409, 274, 617.6, 0},          {"Mercury", 5.429, 3.70, 4.25, 57.91},
        {"Venus", 5.243, 8.87, 10.36, 108.2},   {"Earth", 5.513, 9.80, 11.19, 149.6},
        {"Moon", 3.344, 1.62, 2.38, 0.3844},    {"Mars", 3.934, 3.71, 5.03, 227.9},
        {"Jupiter", 1.326, 24.79, 59.5, 778.5}, {"Saturn", 0.687, 10.44, 35.5, 1432},
        {"Uranus", 1.27, 8.87, 21.3, 2867},     {"Neptune", 1.638, 11.15, 23.5, 4515},
        {"Titan", 1.88, 1.35, 2.64, 1.222}};
    for (const Published& published : table) {
        const auto body = std::ranges::find(bodies, published.tag, &Body::tag);
        ASSERT_NE(body, bodies.end()) << published.tag;
        const auto expect = [&](const char* what, const Body::Figure& figure, double expected) {
            // A figure that is absent counts as 0 and so fails against any other value. For the
            // Sun's orbit the tolerance is 0 too, so it must be absent or exactly 0.
            EXPECT_NEAR(figure.value_or(0), expected, 0.01 * expected) << published.tag << what;
        };
        expect(": density", body->Density(), published.density);
        expect(": gravity", body->Gravity(), published.gravity);
        expect(": escape velocity", body->EscapeVelocity(), published.escapeVelocity);
        // The table's million km become km: 149.6 for the Earth is 149,600,000, give or take
        // 1,496,000.
        expect(": orbit", body->orbit, published.orbit * 1e6);
    }
}
