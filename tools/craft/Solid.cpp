/*
 * Builds the parts of a craft as loose triangles and turns the sum of them into a mesh. Most
 * shapes come from Profile, which turns a line about y, or from Face, which fills a flat outline;
 * the larger ones place such pieces with Add. Each corner carries its own normal, texture place
 * and paint, so parts can be joined without regard to each other. ToMesh comes last: it rounds the
 * corners, shares equal ones and puts the triangles the right way round.
 */
#include "tools/craft/Solid.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>

namespace Corvane::Craft {

using Engine::Quaternion;

namespace {

constexpr float Pi = std::numbers::pi_v<float>;

Vector3 Around(float angle) {
    return {std::cos(angle), 0, std::sin(angle)};
}

// The axis must have length 1, as the comparison with 0.9 takes its y for a cosine. A nearly
// upright axis gets another helper, because its cross product with Up would be close to zero.
Vector3 PerpendicularTo(const Vector3& axis) {
    const Vector3 helper = std::abs(axis.y) < 0.9f ? Vector3::Up : Vector3::Right;
    return Vector3::Cross(helper, axis).Normalized();
}

/// Few distinct numbers make small files; nobody sees a ten-thousandth of a craft.
float Rounded(float value, float steps) {
    // Adding zero turns -0 into 0.
    return std::round(value * steps) / steps + 0.0f;
}

}  // namespace

void Solid::Add(const Solid& other, const Placement& placement) {
    const Vector3& s = placement.scale;
    // Texture places stay as they were, so a scaled part stretches its picture along with it.
    // `other` must be another solid: push_back may move the corners that the loop is reading.
    for (Corner corner : other.corners) {
        corner.position = placement.at + placement.turn * Vector3::Scale(corner.position, s);
        // Normals are divided by the scale to stay upright on a stretched surface. No scale may be
        // 0; a negative one mirrors the part, and ToMesh then mends the order of the corners.
        const Vector3 normal{corner.normal.x / s.x, corner.normal.y / s.y, corner.normal.z / s.z};
        corner.normal = (placement.turn * normal).Normalized();
        corners.push_back(corner);
    }
}

void Solid::Triangle(const Corner& a, const Corner& b, const Corner& c) {
    corners.insert(corners.end(), {a, b, c});
}

void Solid::Face(const std::vector<Vector3>& outline, const Vector3& normal, const Paint& paint) {
    // Two directions in the plane, both of length 1 if the normal is, so that texture places are
    // plain lengths.
    const Vector3 along = PerpendicularTo(normal), across = Vector3::Cross(normal, along);
    const auto corner = [&](const Vector3& p) {
        return Corner{p, normal, {Vector3::Dot(p, along), Vector3::Dot(p, across)}, 1, paint};
    };
    Vector3 middle;
    for (const Vector3& point : outline)
        middle += point / float(outline.size());
    // Up to four points make a fan from the first one: a square gives two triangles. More points
    // make a fan around their mean, which therefore has to see all of them.
    if (outline.size() <= 4) {
        for (size_t i = 2; i < outline.size(); ++i)
            Triangle(corner(outline[0]), corner(outline[i - 1]), corner(outline[i]));
        return;
    }
    for (size_t i = 0; i < outline.size(); ++i)
        Triangle(corner(middle), corner(outline[i]), corner(outline[(i + 1) % outline.size()]));
}

Solid::Ball Solid::Surrounding() const {
    if (corners.empty())
        return {};
    // Walking towards the farthest corner in shorter and shorter steps.
    Ball ball{corners[0].position, 0};
    const auto farthest = [&] {
        return std::max_element(corners.begin(), corners.end(),
                                [&](const Corner& a, const Corner& b) {
                                    return (a.position - ball.centre).SqrLength() <
                                           (b.position - ball.centre).SqrLength();
                                })
            ->position;
    };
    // The steps shrink from 1/2 of the way to 1/400, so the centre settles instead of jumping
    // between far corners.
    for (int i = 1; i < 400; ++i)
        ball.centre += (farthest() - ball.centre) / float(i + 1);
    // Measured from the final centre, so that the ball holds every corner even where the centre is
    // only nearly right.
    ball.radius = Vector3::Distance(farthest(), ball.centre);
    return ball;
}

Engine::Ref<Engine::Mesh> Solid::ToMesh(float pictureSize) const {
    constexpr int PicturesInARow = 4;
    std::vector<Vector3> positions, normals;
    std::vector<Vector2> uvs, tiles;
    std::vector<Engine::Color> tints;
    std::vector<int> triangles;
    std::map<std::array<float, 13>, int> known;
    bool isTinted = false;
    float reach = 0;
    for (const Corner& corner : corners)
        reach = std::max(reach, corner.position.Length());
    // The grid follows the size of the solid: about 4096 steps from the middle to the farthest
    // corner. A reach of 1 gives exactly 4096 steps to a unit, a reach of 3 gives 2^round(10.4) =
    // 1024. Powers of two keep the rounded numbers exact as floats.
    const float steps = std::exp2(std::round(12 - std::log2(std::max(reach, 1e-6f))));
    const auto add = [&](const Corner& corner) {
        const auto& [position, normal, uv, pictures, paint] = corner;
        const Vector3 p{Rounded(position.x, steps), Rounded(position.y, steps),
                        Rounded(position.z, steps)};
        const Vector3 n{Rounded(normal.x, 64), Rounded(normal.y, 64), Rounded(normal.z, 64)};
        // A length of 0.6 with one picture to a unit and a pictureSize of 0.3 becomes 2 pictures.
        const float scale = pictures > 0 ? pictures / pictureSize : 1;
        const Vector2 at{Rounded(uv.x * scale, 64), Rounded(uv.y * scale, 64)};
        const float tile = float(paint.picture);
        // Corners are shared only if everything about them agrees after rounding. Where two faces
        // meet at an edge their normals differ, so the edge keeps two vertices and stays sharp.
        const auto [entry, isNew] =
            known.try_emplace({p.x, p.y, p.z, n.x, n.y, n.z, at.x, at.y, tile, paint.tint.r,
                               paint.tint.g, paint.tint.b, paint.tint.a},
                              int(positions.size()));
        if (isNew) {
            positions.push_back(p);
            normals.push_back(n);
            uvs.push_back(at);
            // The column and row of the picture on the map: picture 6 is at (2, 1).
            tiles.push_back(
                {float(paint.picture % PicturesInARow), float(paint.picture / PicturesInARow)});
            tints.push_back(paint.tint);
            isTinted |= paint.tint != Engine::Color::White;
        }
        return entry->second;
    };
    for (size_t i = 0; i + 2 < corners.size(); i += 3) {
        const Corner &a = corners[i], &b = corners[i + 1], &c = corners[i + 2];
        const int ia = add(a), ib = add(b), ic = add(c);
        // Rounding can make two corners one; such a triangle has no area left.
        if (ia == ib || ib == ic || ic == ia)
            continue;
        const Vector3 seen = Vector3::Cross(b.position - a.position, c.position - a.position);
        // The second and third corner change places if the triangle's own normal points against
        // those of its corners. That is why the shapes here needn't care about the order.
        const bool isOutside = Vector3::Dot(seen, a.normal + b.normal + c.normal) > 0;
        triangles.insert(triangles.end(), {ia, isOutside ? ib : ic, isOutside ? ic : ib});
    }
    const auto mesh = Engine::Make<Engine::Mesh>();
    mesh->SetVertices(std::move(positions));
    mesh->SetNormals(std::move(normals));
    mesh->SetUv(std::move(uvs));
    mesh->SetUv2(std::move(tiles));
    if (isTinted)
        mesh->SetColors(std::move(tints));
    mesh->SetTriangles(std::move(triangles));
    return mesh;
}

Solid Box(const Vector3& size, const Vector2& top, const Paint& paint) {
    // `size` holds the width and depth of the bottom, `top` those of the top, so the sides may
    // lean.
    const Vector3 h = size / 2;
    const auto corner = [&](int x, int y, int z) {
        return y < 0 ? Vector3{x * h.x, -h.y, z * h.z} : Vector3{x * top.x / 2, h.y, z * top.y / 2};
    };
    Solid solid;
    const auto face = [&](const Vector3& a, const Vector3& b, const Vector3& c, const Vector3& d) {
        // The diagonals give a normal even if one edge has shrunk to a point. It is then turned
        // away from the middle of the box, which lies at zero.
        Vector3 normal = Vector3::Cross(c - a, d - b).Normalized();
        if (Vector3::Dot(normal, a + b + c + d) < 0)
            normal = -normal;
        solid.Face({a, b, c, d}, normal, paint);
    };
    for (const int y : {-1, 1})
        face(corner(-1, y, -1), corner(1, y, -1), corner(1, y, 1), corner(-1, y, 1));
    for (const int side : {-1, 1}) {
        face(corner(side, -1, -1), corner(side, 1, -1), corner(side, 1, 1), corner(side, -1, 1));
        face(corner(-1, -1, side), corner(-1, 1, side), corner(1, 1, side), corner(1, -1, side));
    }
    return solid;
}

Solid Profile(const std::vector<Vector2>& line, int sides, bool soft, const Paint& paint) {
    // Outwards is to the right of a line that runs upwards.
    const auto across = [&](size_t i) {
        // A step straight up, (0, 1), gives (1, 0): away from the axis. A line that runs down
        // towards the axis faces inwards and up, which Dish uses for its hollow.
        const Vector2 step = line[i + 1] - line[i];
        return Vector2{step.y, -step.x}.Normalized();
    };
    // From nine sides on, the normals follow the circle and the shape looks round; with fewer,
    // each side is flat.
    const bool isRound = sides >= 9;
    Solid solid;
    float run = 0;
    for (size_t i = 0; i + 1 < line.size(); ++i) {
        const Vector2 &a = line[i], &b = line[i + 1];
        // A soft line shares the mean normal of two neighbouring steps at their common point. Its
        // first and last point keep the normal of their only step.
        Vector2 na = across(i), nb = na;
        if (soft && i > 0)
            na = (na + across(i - 1)).Normalized();
        if (soft && i + 2 < line.size())
            nb = (nb + across(i + 1)).Normalized();
        // The wider end sets the texture's width, so on a cone the picture is squeezed towards the
        // tip and never stretched.
        const float length = (b - a).Length(), radius = std::max(a.x, b.x);
        for (int side = 0; side < sides; ++side) {
            const auto corner = [&](const Vector2& p, const Vector2& n, int at, float v) {
                // A prism's corners stand half a side round, so that a side faces x.
                const float angle = 2 * Pi * (at + 0.5f) / sides;
                // A flat side looks to the middle between its corners, which stand at side + 0.5
                // and side + 1.5. With four sides that is 90, 180, 270 and 360 degrees.
                const float facing = isRound ? angle : 2 * Pi * (side + 1) / sides;
                // The middle of a flat side is nearer to the axis than its corners, by cos(pi /
                // sides), so it is steeper than the line. With four sides the factor is 0.71.
                const float steep = isRound ? 1 : std::cos(Pi / sides);
                Vector3 normal = Around(facing) * n.x + Vector3::Up * (n.y * steep);
                return Corner{Around(angle) * p.x + Vector3::Up * p.y,
                              normal.Normalized(),
                              {angle * radius, v},
                              1,
                              paint};
            };
            const Corner a0 = corner(a, na, side, run), a1 = corner(a, na, side + 1, run);
            const Corner b0 = corner(b, nb, side, run + length);
            const Corner b1 = corner(b, nb, side + 1, run + length);
            // On the axis both corners of an end fall together, and the triangle between them is
            // left out. This needs a radius of exactly 0.
            if (a.x > 0)
                solid.Triangle(a0, a1, b1);
            if (b.x > 0)
                solid.Triangle(a0, b1, b0);
        }
        run += length;
    }
    return solid;
}

Solid Sphere(float radius, float from, float to, int sides, const Paint& paint) {
    // Rows are about as high as sides are wide: 16 sides from pole to pole give 8 rows.
    const int rows = std::max(2, int(std::lround(sides * (to - from) / 360)));
    std::vector<Vector2> line;
    for (int i = 0; i <= rows; ++i) {
        const float latitude = (from + (to - from) * i / rows) * Pi / 180;
        // The cosine of 90 degrees isn't quite 0 in floats. Rounding makes it so, and Profile then
        // leaves out the empty triangles at the pole.
        line.push_back({std::max(0.f, Rounded(radius * std::cos(latitude), 1e5f)),
                        radius * std::sin(latitude)});
    }
    Solid solid = Profile(line, sides, true, paint);
    // The direction from the middle is the exact normal, and it makes a ball with few sides look
    // smooth as well.
    for (Corner& corner : solid.corners)
        corner.normal = corner.position.Normalized();
    return solid;
}

Solid Dish(float radius, float depth, float feed, const Paint& paint) {
    constexpr int Sides = 24, Rings = 4;
    std::vector<Vector2> inside, outside;
    const float wall = radius * 0.02f;
    for (int i = 0; i <= Rings; ++i) {
        const float r = float(i) / Rings;
        // A parabola: half way out it has risen to a quarter of the depth.
        inside.push_back({r * radius, r * r * depth});
        outside.push_back({r * radius, r * r * depth - wall});
    }
    std::reverse(inside.begin(), inside.end());  // Its outside is the hollow.
    // Closes the wall at the rim. This line isn't soft, or the normals would blend around that
    // edge.
    outside.push_back(inside.front());
    Solid solid;
    solid.Add(Profile(inside, Sides, true, paint));
    solid.Add(Profile(outside, Sides, false, paint));
    if (feed > 0) {
        const float size = radius * 0.13f;
        solid.Add(Profile({{0, feed - size / 2},
                           {size / 2, feed - size / 2},
                           {size, feed + size / 2},
                           {0, feed + size / 2}},
                          10, false, paint));
        for (int i = 0; i < 3; ++i) {
            // At 0.75 of the radius the dish has risen to 0.75 * 0.75 = 0.56 of its depth; there
            // the three struts stand.
            const Vector3 foot = Around(2 * Pi * (i + 0.25f) / 3) * (radius * 0.75f);
            solid.Add(Tube({foot + Vector3::Up * (depth * 0.56f), {0, feed, 0}}, radius * 0.012f,
                           radius * 0.012f, 4, paint));
        }
    }
    return solid;
}

Solid Panel(const Vector2& size, float cells, const Paint& front, const Paint& back) {
    constexpr float CellsOfAPicture = 4;
    const float thickness = std::min(size.x, size.y) * 0.03f;
    // Pictures on a unit of length. A panel of 3 by 1 with 8 cells gets 8 / 4 = 2 pictures along
    // and round(2.67) / 4 = 0.75 across: three cells.
    const float scale = std::round(cells) / CellsOfAPicture / std::max(size.x, size.y);
    // Whole cells along the shorter side, too
    const auto pictures = [&](float length) {
        if (cells == 0)
            return 1.f;
        return std::max(1.f, std::round(length * scale * CellsOfAPicture)) / CellsOfAPicture;
    };
    const Vector2 most{pictures(size.x), pictures(size.y)};
    Solid solid = Box({size.x, thickness, size.y}, size, back);
    for (Corner& corner : solid.corners) {
        // The narrow edges keep the back's paint. The underside does so only if its picture is
        // another one; otherwise it is covered like the front, tint included.
        if (std::abs(corner.normal.y) < 0.5f ||
            (corner.normal.y < 0 && back.picture != front.picture))
            continue;
        corner.uv = {(corner.position.x / size.x + 0.5f) * most.x,
                     (corner.position.z / size.y + 0.5f) * most.y};
        // `uv` already counts pictures, so ToMesh must not scale it.
        corner.pictures = 0;
        corner.paint = front;
    }
    return solid;
}

Solid Tube(const std::vector<Vector3>& points, float from, float to, int sides,
           const Paint& paint) {
    Solid solid;
    // The thickness changes evenly over the whole length, not from point to point, so it is
    // measured first.
    float whole = 0, run = 0;
    for (size_t i = 0; i + 1 < points.size(); ++i)
        whole += Vector3::Distance(points[i], points[i + 1]);
    for (size_t i = 0; i + 1 < points.size(); ++i) {
        const Vector3 step = points[i + 1] - points[i];
        const float length = step.Length();
        // `from` and `to` are diameters.
        const auto radius = [&](float at) { return std::lerp(from, to, at / whole) / 2; };
        // Each piece is closed at both ends, and neighbours simply meet at the bend. Fewer than
        // two points give an empty solid.
        Solid piece =
            Profile({{0, 0}, {radius(run), 0}, {radius(run + length), length}, {0, length}}, sides,
                    false, paint);
        solid.Add(piece, {{1, 1, 1}, Quaternion::FromToRotation(Vector3::Up, step), points[i]});
        run += length;
    }
    return solid;
}

Solid Truss(const Vector3& from, const Vector3& to, float width, int bays, const Paint& paint) {
    const Vector3 axis = (to - from).Normalized();
    // `up` is as long as `side`, half the width, so the four edges stand on a square of that
    // width.
    const Vector3 side = PerpendicularTo(axis) * (width / 2), up = Vector3::Cross(axis, side);
    // In order around the square: the next entry is always a neighbour, and the struts lie in the
    // truss's sides.
    const Vector3 edges[] = {side + up, side - up, -side - up, up - side};
    const float thick = width * 0.09f;
    Solid solid;
    for (int edge = 0; edge < 4; ++edge) {
        const Vector3 &here = edges[edge], &next = edges[(edge + 1) % 4];
        solid.Add(Tube({from + here, to + here}, thick, thick, 4, paint));
        // Each bay has one slanting strut per side, from this edge at its start to the next edge
        // at its end. No bays leave the four long edges alone.
        for (int bay = 0; bay < bays; ++bay) {
            const Vector3 a = from + (to - from) * (float(bay) / bays);
            const Vector3 b = from + (to - from) * (float(bay + 1) / bays);
            solid.Add(Tube({a + here, b + next}, thick * 0.7f, thick * 0.7f, 3, paint));
        }
    }
    return solid;
}

Solid Wheel(float radius, float width, const Paint& paint) {
    const float w = width / 2;
    const Solid upright = Profile({{0, -w * 0.3f},
                                   {radius * 0.75f, -w * 0.3f},
                                   {radius * 0.85f, -w},
                                   {radius, -w * 0.8f},
                                   {radius, w * 0.8f},
                                   {radius * 0.85f, w},
                                   {radius * 0.75f, w * 0.3f},
                                   {0, w * 0.3f}},
                                  16, false, paint);
    Solid solid;
    // Turns the axis of the profile from y to x.
    solid.Add(upright, {{1, 1, 1}, Quaternion::Euler(0, 0, -90), {}});
    return solid;
}

Solid Plate(const std::vector<Vector2>& outline, float thickness, const Paint& paint) {
    std::vector<Vector3> top, bottom;
    Vector3 middle;
    for (const Vector2& p : outline) {
        top.push_back({p.x, thickness / 2, p.y});
        bottom.push_back({p.x, -thickness / 2, p.y});
        middle += top.back() / float(outline.size());
    }
    Solid solid;
    solid.Face(top, Vector3::Up, paint);
    solid.Face(bottom, -Vector3::Up, paint);
    // Twice the signed area. The wall's normals come from the direction of the outline, and this
    // sign points them outwards for either direction. For a unit square from (0, 0) over (1, 0) it
    // is 2, and the first wall faces -z.
    float turning = 0;  // Positive when the outline runs from x to z
    for (size_t i = 0; i < outline.size(); ++i) {
        const Vector2 &a = outline[i], &b = outline[(i + 1) % outline.size()];
        turning += a.x * b.y - b.x * a.y;
    }
    for (size_t i = 0; i < top.size(); ++i) {
        const size_t next = (i + 1) % top.size();
        const Vector3 step = top[next] - top[i];
        const Vector3 normal =
            Vector3{step.z, 0, -step.x}.Normalized() * (turning > 0 ? 1.f : -1.f);
        solid.Face({bottom[i], top[i], top[next], bottom[next]}, normal, paint);
    }
    return solid;
}

}  // namespace Corvane::Craft
