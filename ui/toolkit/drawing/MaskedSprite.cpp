/*
 * Builds the mesh of a frame that is combined with a mask, where picture and mask have borders of
 * their own. One grid of 6 by 6 lines serves both: it takes in the edges and the border lines of
 * both textures, and each texture gets its own coordinates for those same lines. UpdateMesh goes
 * this way when the material has "_MaskTex", and otherwise leaves the work to Sprite9. Vertices,
 * coordinates and triangles rely on one order: column by column, each from the bottom up.
 */
#include "ui/toolkit/drawing/MaskedSprite.h"

#include <algorithm>
#include <array>

#include "engine/scene/Node.h"

namespace Corvane::Interface {

using Engine::Vector2;

ENGINE_REGISTER(MaskedSprite, "Corvane.Interface.MaskedSprite")

void MaskedSprite::Describe(Engine::ClassBuilder<MaskedSprite>& c) {
    c.Field("mask_uv_left", &MaskedSprite::mask_uv_left)
        .Field("mask_uv_top", &MaskedSprite::mask_uv_top)
        .Field("mask_uv_width", &MaskedSprite::mask_uv_width)
        .Field("mask_uv_height", &MaskedSprite::mask_uv_height)
        .Field("mask_uv_size", &MaskedSprite::mask_uv_size)
        .Field("MaskBorderLeft", &MaskedSprite::MaskBorderLeft)
        .Field("MaskBorderRight", &MaskedSprite::MaskBorderRight)
        .Field("MaskBorderTop", &MaskedSprite::MaskBorderTop)
        .Field("MaskBorderBottom", &MaskedSprite::MaskBorderBottom);
}

namespace {

constexpr int Lines = 6;  // On each axis: the edges, and the borders of both textures
// Five by five cells with six indices each make 150. UpdateMesh recognises by this number which
// layout a mesh has.
constexpr size_t MaskedTriangles = (Lines - 1) * (Lines - 1) * 6;  // Numbers of vertices
constexpr size_t FrameTriangles = 54;

/// What a texture shows along one axis, in its own units.
struct Strip {
    float start;
    float length;
    float minBorder;
    float maxBorder;
};

using Places = std::array<float, Lines>;

/// The lines of both textures' borders on an axis that is so many points long.
Places LinesOf(const Strip& a, const Strip& b, float points) {
    // The lines ascend as long as the larger borders fit into the length. Borders of 10 and 10
    // against 20 and 5 on 100 points give 0, 10, 20, 90, 95, 100.
    return {0,
            std::min(a.minBorder, b.minBorder),
            std::max(a.minBorder, b.minBorder),
            points - std::max(a.maxBorder, b.maxBorder),
            points - std::min(a.maxBorder, b.maxBorder),
            points};
}

/// Where these lines lie in a texture: borders keep their size, the rest is stretched.
Places Stretch(const Strip& strip, const Strip& other, float points) {
    const float room = points - strip.minBorder - strip.maxBorder;
    // Where the borders take up the whole length nothing is left to stretch, and 0 avoids the
    // division by zero.
    const float factor = room == 0 ? 0 : (strip.length - strip.minBorder - strip.maxBorder) / room;
    const auto inner = [&](float border, float otherBorder) {
        // A line beyond this texture's own border lies in the stretched part and moves on by the
        // factor. A strip 40 long with borders 10 and 10, against 20 and 5 on 100 points, has the
        // factor 20 / 80 = 0.25, so the line at 20 points falls on 10 + 10 * 0.25 = 12.5.
        return border + std::max(0.0f, otherBorder - border) * factor;
    };
    const float end = strip.start + strip.length;
    return {strip.start,
            strip.start + std::min(strip.minBorder, other.minBorder),
            strip.start + inner(strip.minBorder, other.minBorder),
            end - inner(strip.maxBorder, other.maxBorder),
            end - std::min(strip.maxBorder, other.maxBorder),
            end};
}

std::vector<int> MakeTriangles() {
    std::vector<int> triangles;
    for (int c = 0; c + 1 < Lines; ++c) {
        for (int r = 0; r + 1 < Lines; ++r) {
            // One further is the next row up, Lines further the next column. The first cell thus
            // becomes 0, 1, 7 and 0, 7, 6.
            const int n = Lines * c + r;
            triangles.insert(triangles.end(),
                             {n, n + 1, n + Lines + 1, n, n + Lines + 1, n + Lines});
        }
    }
    return triangles;
}

/// Vertical strips count from the bottom, texture rectangles from the top.
std::vector<Vector2> Coordinates(const Places& columns, const Places& rowsFromBottom, float bottom,
                                 float scale, Vector2 textureSize) {
    std::vector<Vector2> uv;
    for (const float column : columns) {
        // Columns outside and rows inside, as the vertices are pushed. With scale 1, a texture 100
        // high and a rectangle from 10 to 40, row 0 gets 1 - 40 / 100 = 0.6 and row 30 gets 0.9.
        for (const float row : rowsFromBottom)
            uv.push_back(
                {column * scale / textureSize.x, 1 - (bottom - row) * scale / textureSize.y});
    }
    return uv;
}

}  // namespace

void MaskedSprite::UpdateMesh() {
    const Engine::Ref<Engine::Material> actual = ActualMaterial();
    if (!actual || !GetMeshFilter())
        return;
    const Engine::Ref<Engine::Mesh> mesh = GetMeshFilter()->OwnMesh();
    const bool masked = actual->HasProperty("_MaskTex");
    const size_t triangles = mesh->SubMeshCount() > 0 ? mesh->Triangles().size() : 0;
    // A material change can switch between the two layouts. The old mesh is emptied then, so that
    // no triangles or coordinates of the other grid stay behind with the new vertices.
    if (triangles != (masked ? MaskedTriangles : FrameTriangles))
        mesh->Clear();
    if (masked)
        UpdateMasked();
    else
        Sprite9::UpdateMesh();
}

Vector2 MaskedSprite::ScaledUVMaskSize() const {
    // An unset size means the mask's real one, which is already in texture pixels and so isn't
    // multiplied by uvScale.
    if (mask_uv_size.x == 0 && mask_uv_size.y == 0) {
        const Engine::Ref<Engine::Material> actual = ActualMaterial();
        if (const auto mask = actual ? actual->GetTexture("_MaskTex") : nullptr)
            return {float(mask->Width()), float(mask->Height())};
    }
    return mask_uv_size * uvScale;
}

void MaskedSprite::UpdateMasked() {
    static const std::vector<int> Triangles = MakeTriangles();
    const Vector2 pictureSize = ScaledUVSize();
    const Vector2 maskSize = ScaledUVMaskSize();
    // Coordinates divides by these sizes; without them the mesh stays as it is.
    if (pictureSize.x == 0 || pictureSize.y == 0 || maskSize.x == 0 || maskSize.y == 0)
        return;
    const float scale = PixelScale();
    // Borders are given in points, so the lines are worked out in points and scaled back for the
    // vertices.
    const Vector2 points = size / scale;
    const Strip pictureX = {uv_left, uv_width, BorderLeft, BorderRight};
    // Starts at 0 because it counts up from the rectangle's lower edge; uv_top comes in through
    // the bottom passed to Coordinates.
    const Strip pictureY = {0, uv_height, BorderBottom, BorderTop};
    const Strip maskX = {mask_uv_left, mask_uv_width, MaskBorderLeft, MaskBorderRight};
    const Strip maskY = {0, mask_uv_height, MaskBorderBottom, MaskBorderTop};

    std::vector<Engine::Vector3> vertices;
    for (const float x : LinesOf(pictureX, maskX, points.x)) {
        for (const float y : LinesOf(pictureY, maskY, points.y))
            vertices.push_back({x * scale - size.x / 2, y * scale - size.y / 2, 0});
    }
    const Engine::Ref<Engine::Mesh> mesh = GetMeshFilter()->OwnMesh();
    mesh->SetVertices(std::move(vertices));
    mesh->SetTriangles(Triangles);
    mesh->SetUv(Coordinates(Stretch(pictureX, maskX, points.x), Stretch(pictureY, maskY, points.y),
                            uv_top + uv_height, uvScale, pictureSize));
    mesh->SetUv2(Coordinates(Stretch(maskX, pictureX, points.x), Stretch(maskY, pictureY, points.y),
                             mask_uv_top + mask_uv_height, uvScale, maskSize));
    mesh->RecalculateBounds();
}

}  // namespace Corvane::Interface
