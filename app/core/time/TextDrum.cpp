/*
 * Shows rows of text on a turning cylinder and reports the row at which it comes to rest.
 * `scrollPosition_` is the turn in degrees. Fingers, wheel and calls choose a target row, and
 * `TurnTo` starts a glide there. Each frame moves the drum, then reports the index, then draws, so
 * what a listener sets is drawn in the same frame. Row meshes are kept in slots around the drum
 * and made anew only when a slot gets another index or the meshes were dropped.
 */
#include "app/core/time/TextDrum.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/numbers/MathEx.h"
#include "sky/render/atlas/POIMeshBuilder.h"
#include "ui/toolkit/controls/MouseManager.h"
#include "ui/toolkit/controls/Styles.h"

namespace Corvane::Kelvara2 {

using Engine::Mesh;
using MathLib::MathEx::Remainder;
using Sky::POIMeshBuilder::BuildPlainTextMesh;
using Sky::POIMeshBuilder::MakeCylindricalMesh;

namespace {

constexpr float Pi = std::numbers::pi_v<float>;
constexpr int NoIndex = std::numeric_limits<int>::min();

}  // namespace

ENGINE_REGISTER(Corvane::Kelvara2::TextDrum, "TextDrum")
void TextDrum::Describe(Engine::ClassBuilder<TextDrum>& c) {
    c.Field("font", &TextDrum::font)
        .Field("fontSize", &TextDrum::fontSize)
        .Field("fontSizeTag", &TextDrum::fontSizeTag)
        .Field("itemHeight", &TextDrum::itemHeight)
        .Field("material", &TextDrum::material)
        .Field("drumRadius", &TextDrum::drumRadius)
        .Field("MinIndex", &TextDrum::MinIndex)
        .Field("MaxIndex", &TextDrum::MaxIndex);
}

void TextDrum::OnCreate() {
    Colored::OnCreate();
    // The order matters: the row height may fall back on this font size, and `ItemCount` divides
    // by that height when the slots are made below.
    if (!fontSizeTag.empty())
        fontSize = Styles::Instance().FontSizeByKey(fontSizeTag);
    Engine::Node& node = *GetNode();
    meshFilter_ = node.Get<Engine::MeshFilter>();
    if (!meshFilter_)
        meshFilter_ = node.Add<Engine::MeshFilter>();
    meshRenderer_ = node.Get<Engine::MeshRenderer>();
    if (!meshRenderer_)
        meshRenderer_ = node.Add<Engine::MeshRenderer>();
    meshRenderer_->SetSharedMaterial(material);
    if (drumRadius == 0)
        drumRadius = DesignSize.y / 2;
    if (itemHeight == 0)
        itemHeight = static_cast<float>(fontSize);
    if (!GetString)
        GetString = [](int index) { return std::to_string(index); };
    poiMeshes_.resize(ItemCount());
    // The 0 claims nothing yet: a slot without a mesh is built whatever its index says.
    cellIndices_.assign(ItemCount(), 0);
    textureRebuilt_ = Engine::Font::TextureRebuilt().Add([this](Engine::Font* rebuilt) {
        if (rebuilt == font.Get())
            ResetMesh();
    });
    SetMouseControl(true);
}

int TextDrum::ItemCount() const {
    // Whole rows that fit round the drum, rounded: radius 100 and row height 40 give 628 / 40 =
    // 15.7, so 16.
    return static_cast<int>(2 * Pi * drumRadius / itemHeight + 0.5f);
}

// --- Rows ---

int TextDrum::CurrentIndex() const {
    // The nearest row. `floor` keeps this right for negative turns too, where the cast alone would
    // round towards zero.
    return static_cast<int>(std::floor(scrollPosition_ / RowAngle() + 0.5f));
}

void TextDrum::SetCurrentIndex(int index) {
    // With the remembered index set as well, `ReportIndex` sees no change and the listener isn't
    // called.
    cachedIndex_ = std::clamp(index, MinIndex, MaxIndex);
    scrollPosition_ = AngleOf(cachedIndex_);
    glide_.Stop();
}

void TextDrum::ScrollToIndex(int index) {
    TurnTo(ClampPos(AngleOf(index)));
}

void TextDrum::StopScrolling() {
    scrollSpeed_ = 0;
    TurnTo(ClampPos(TargetPos()));
}

void TextDrum::Invalidate() {
    // Makes `ProcessCell` ask for every text again; the old meshes serve until then.
    std::ranges::fill(cellIndices_, NoIndex);
}

float TextDrum::ClampPos(float angle) const {
    return std::clamp(angle, AngleOf(MinIndex), AngleOf(MaxIndex));
}

float TextDrum::TargetPos() const {
    // Where it would be half a second on; a row that lies behind isn't gone back to.
    const float row = (scrollPosition_ + scrollSpeed_ * 0.5f) / RowAngle();
    // A drum turning forward that would reach row 3.3 goes on to 4, at 3.05 it settles for 3, and
    // at rest it takes the nearest.
    float target = std::floor(row + 0.5f);
    if (std::abs(row - target) > 0.1f && scrollSpeed_ != 0)
        target = scrollSpeed_ < 0 ? std::floor(row) : std::ceil(row);
    return RowAngle() * target;
}

// --- Motion ---

void TextDrum::TurnTo(float angle) {
    // The speed that covers the way in half a second, the same span that `TargetPos` looks ahead,
    // so asking it again gives this angle. At the target it is 0.
    scrollSpeed_ = (angle - scrollPosition_) * 2;
    glide_.Start(scrollPosition_, angle, Engine::Time::Now());
}

void TextDrum::Move() {
    if (!glide_.Running())
        return;
    scrollPosition_ = static_cast<float>(glide_.Step(Engine::Time::Now()));
    if (!glide_.Running())
        scrollSpeed_ = 0;
}

void TextDrum::ReportIndex() {
    const int index = CurrentIndex();
    if (index == cachedIndex_ || glide_.Running())
        return;
    // Stored before the call, so that a listener which sets another index isn't overruled
    // afterwards. Rows passed during a glide aren't reported.
    const int previous = std::exchange(cachedIndex_, index);
    if (OnIndexChanged)
        OnIndexChanged(index, previous);
}

void TextDrum::OnFrame() {
    Colored::OnFrame();
    Move();
    ReportIndex();
    Draw();
}

// --- Fingers ---

float TextDrum::AngleOfWay(float pixels) const {
    // Arc length to degrees: at scale 2 and radius 100, 100 pixels are 50 units or about 28.6
    // degrees.
    return pixels / PixelScale() * 180 / (drumRadius * Pi);
}

void TextDrum::OnBegin(Engine::Vector2) {
    isHeld_ = true;
    // Has to come before `StopScrolling`, which sets the speed anew. `OnClick` needs it to tell a
    // tap on a resting drum from one that stops a turning drum.
    zeroSpeedAtBegin_ = scrollSpeed_ == 0;
    StopScrolling();
}

void TextDrum::OnEnd() {
    isHeld_ = false;
    if (scrollSpeed_ == 0)
        TurnTo(ClampPos(TargetPos()));
}

void TextDrum::OnMove(Engine::Vector2, Engine::Vector2 deltaPos) {
    // Beyond the first and last row it follows ever more slowly.
    constexpr float Yield = 30;
    float change = AngleOfWay(deltaPos.y);
    const float below = AngleOf(MinIndex) - scrollPosition_;
    const float above = scrollPosition_ - AngleOf(MaxIndex);
    // Just past the end a finger moves the drum at half its pace, 6 degrees beyond at 0.3 of it,
    // and from 15 degrees on not at all.
    if (const float beyond = std::max(below, above); beyond > 0)
        change *= std::max(0.0f, 0.5f - beyond / Yield);
    scrollPosition_ += change;
    glide_.Hold(scrollPosition_, Engine::Time::Now());
}

void TextDrum::OnSlide(Engine::Vector2, Engine::Vector2 deltaPos, float deltaTime) {
    const float change = AngleOfWay(deltaPos.y);
    if (deltaTime != 0 && change != 0)
        scrollSpeed_ = change / deltaTime;
    TurnTo(ClampPos(TargetPos()));
}

void TextDrum::OnWheel(float notches) {
    Interface::MouseManager::SetFocus(this);  // As a finger does: others ask which one is turned.
    // Counts from the row a glide is heading for, so that quick notches add up instead of starting
    // from somewhere on the way.
    const float from = glide_.Running() ? static_cast<float>(glide_.Target()) : scrollPosition_;
    if (const int rows = notches_.Take(notches))
        TurnTo(ClampPos(RowAngle() * (std::round(from / RowAngle()) - static_cast<float>(rows))));
}

void TextDrum::OnClick(Engine::Vector2 pos) {
    if (zeroSpeedAtBegin_ && seeingCamera_)
        TurnTo(ClampPos(RowAngle() *
                        std::floor((scrollPosition_ - TappedAngle(pos)) / RowAngle() + 0.5f)));
}

float TextDrum::TappedAngle(Engine::Vector2 pos) const {
    const Engine::Rect view = seeingCamera_->PixelRect();
    // Measured from the middle of the view, so the result holds for a drum whose axis lies at that
    // height.
    const float fromMiddle = pos.y + 0.5f - view.Center().y;
    const float halfView = seeingCamera_->FieldOfView() * Pi / 360;
    const float x = std::tan(halfView) * 2 * fromMiddle / view.height;
    // The nearer point at which the ray meets the drum, seen from its axis.
    const float radius = drumRadius * PixelScale();
    const float distance = GetNode()->Position().z - seeingCamera_->GetNode()->Position().z;
    // With `x` as the ray's slope, this is the discriminant of ray against circle; above 0 the ray
    // hits, and the smaller root is the front side. The height of that point over the radius is
    // the sine of the angle.
    const float f = radius * radius + x * x * (radius * radius - distance * distance);
    if (f > 0)
        return std::asin(x * (distance - std::sqrt(f)) / (x * x + 1) / radius) * 180 / Pi;
    // A ray that passes the drum gets the angle of the rim it would graze, which joins the other
    // branch without a jump where `f` is 0.
    return std::copysign(90.0f, x) - std::atan(x) * 180 / Pi;
}

// --- Drawing ---

void TextDrum::OnPause(bool) {
    ResetMesh();
}

void TextDrum::ResetMesh() {
    if (!meshFilter_)
        return;
    const auto mesh = Engine::Make<Mesh>();
    mesh->MarkDynamic();
    meshFilter_->SetSharedMesh(mesh);
    // Their indices may stay, as an empty slot is always rebuilt.
    std::ranges::fill(poiMeshes_, nullptr);
    rowsChanged_ = true;
}

void TextDrum::ProcessCell(int index, int slot) {
    if (poiMeshes_[slot] && cellIndices_[slot] == index)
        return;
    const std::string& text = strings_[index] = GetString(index);
    cellIndices_[slot] = index;
    const float scale = PixelScale();
    const float pixels = scale * static_cast<float>(fontSize);
    auto mesh = BuildPlainTextMesh(text, font, static_cast<int>(pixels));
    // A year with its era is long in some languages.
    const float share = DesignSize.x * scale / mesh->Bounds().Size().x;
    if (share < 1)
        mesh = BuildPlainTextMesh(text, font, static_cast<int>(pixels * share));
    // The middle of the line and not of its letters, or words would jump up and down.
    mesh->SetBounds({});
    // Placed by slot and not by index, so rows a whole `ItemCount` apart take the same spot in
    // turn.
    MakeCylindricalMesh(-AngleOf(slot), drumRadius * scale, *mesh);
    poiMeshes_[slot] = mesh;
    rowsChanged_ = true;
}

void TextDrum::Draw() {
    GetNode()->SetLocalRotation(
        Engine::Quaternion::Euler(std::fmod(scrollPosition_, 360.0f), 0, 0));
    // A quarter turn and one row more to either side: with 16 slots that is 11 rows, so no two
    // share a slot. Rows past `MinIndex` and `MaxIndex` are included, so `GetString` has to answer
    // for them too.
    const int count = ItemCount(), reach = count / 4 + 1;
    const int current = CurrentIndex();
    for (int index = current - reach; index <= current + reach; ++index)
        ProcessCell(index, Remainder(index, count));
    // Making a text may have rebuilt the glyph texture, and with it voided the others.
    if (!rowsChanged_ && drawnIndex_ == current)
        return;
    rowsChanged_ = false;
    drawnIndex_ = current;
    parts_.clear();
    // A row lost to a rebuilt glyph texture leaves the flag set, and the next frame makes it and
    // combines again.
    for (int index = current - reach; index <= current + reach; ++index)
        if (const auto& mesh = poiMeshes_[Remainder(index, count)])
            parts_.push_back({mesh.Get(), Engine::Matrix4x4::Identity});
        else
            rowsChanged_ = true;
    meshFilter_->SharedMesh()->Combine(parts_);
}

void TextDrum::OnLayout() {
    Colored::OnLayout();
    if (const float scale = PixelScale(); std::exchange(drawnScale_, scale) != scale)
        ResetMesh();  // The window has another size.
    finalColor = ColorWithFinalAlpha();
    // Colour, height and row size belong to this drum, so they go to its own material and not to
    // the shared one.
    const auto own = meshRenderer_->OwnMaterial();
    if (!own)
        return;
    own->SetColor("_Color", finalColor);
    own->SetFloat("_Central", itemHeight * 0.5f * PixelScale());
    own->SetFloat("_Height", size.y);
    own->SetTexture("_MainTex", font->GlyphTexture());
}

}  // namespace Corvane::Kelvara2
