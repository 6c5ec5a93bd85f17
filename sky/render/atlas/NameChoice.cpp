#include "sky/render/atlas/NameChoice.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "foundation/numbers/MathEx.h"
#include "sky/render/atlas/POIMeshBuilder.h"

namespace Corvane::Sky {

using Engine::Matrix4x4;
using Engine::Vector2;
using Engine::Vector3;

namespace {

constexpr float SmallestPlace = 28;     // points
constexpr float SmallestLetters = 11;   // points, from the foot to the head of a capital
constexpr float LargestPlace = 1.7f;    // of the screen's longer side
constexpr float Facing = 0.55f;         // cosine between a place's zenith and the camera,
constexpr float FacingOfSeas = 0.35f;   // and of one as large as the body's radius
constexpr float InsideDisc = 0.97f;     // of the globe's radius: no name hangs over its limb
constexpr float CapitalHeight = 0.71f;  // ems
constexpr float LineRadius = 0.6f;      // ems, of what a letter keeps free around it
constexpr float Gap = 6;                // points between two names

constexpr float WidestSpan = 1;  // radians of longitude to either side of a name's middle

// Chains of craters, ridges, rilles, scarps
constexpr std::string_view ThinKinds[] = {"CA", "DO", "RI", "RU"};
constexpr float WidthOfThin = 0.25f;  // of their length, as far as names are concerned

// What was chosen last time may pass the limits a little.
constexpr float Patience = 0.92f;

// One name for so many square points, between these two numbers.
constexpr float AreaOfName = 23000;
constexpr size_t FewestNames = 14, MostNames = 44;

Vector3 PlaceOf(const FeatureData& feature, float eastwards = 0) {
    return Vector3(
        MathLib::MathEx::LonLatRadToDecart(feature.lon * MathLib::MathEx::Deg2Rad + eastwards,
                                           feature.lat * MathLib::MathEx::Deg2Rad));
}

/// From the equator's first point to the feature, with north upwards.
Matrix4x4 TurnTo(const FeatureData& feature) {
    using Engine::Quaternion;
    return Matrix4x4::TRS({},
                          Quaternion::AngleAxis(-feature.lon, Vector3::Up) *
                              Quaternion::AngleAxis(feature.lat, Vector3::Forward),
                          Vector3::One);
}

bool IsNearPole(const FeatureData& feature) {
    return POIMeshBuilder::HalfSpanOf(feature) > WidestSpan;
}

size_t RoomFor(const NameChoice::View& view) {
    const float area = view.screen.x * view.screen.y / (view.point * view.point);
    return std::clamp(size_t(area / AreaOfName), FewestNames, MostNames);
}

}  // namespace

NameChoice::NameChoice(std::vector<FeatureData> features, const std::vector<Category>& categories,
                       Measure measure)
    : features_(std::move(features)),
      measure_(std::move(measure)),
      order_(features_.size()),
      widths_(features_.size()),
      wasChosen_(features_.size()) {
    for (const FeatureData& feature : features_) {
        const std::string& code = categories[size_t(feature.kind)].code;
        const bool isThin = std::ranges::find(ThinKinds, code) != std::end(ThinKinds);
        sizes_.push_back(feature.drawSize * (isThin ? WidthOfThin : 1));
    }
    std::iota(order_.begin(), order_.end(), 0);
    std::ranges::stable_sort(order_, std::greater(), [this](int i) { return sizes_[size_t(i)]; });
}

const std::vector<NameChoice::Name>& NameChoice::Choose(const View& view) {
    chosen_.clear();
    taken_.clear();
    const size_t room = RoomFor(view);
    for (const int feature : order_) {
        if (chosen_.size() == room)
            break;
        const float gap = (wasChosen_[size_t(feature)] ? 0 : Gap) * view.point;
        if (IsWanted(feature, view) && FindRoom(feature, view, gap))
            chosen_.push_back({feature, PlacementOf(feature, view)});
    }
    wasChosen_.assign(features_.size(), false);
    for (const Name& name : chosen_)
        wasChosen_[size_t(name.feature)] = true;
    return chosen_;
}

bool NameChoice::IsWanted(int index, const View& view) const {
    const FeatureData& feature = features_[size_t(index)];
    const float patience = wasChosen_[size_t(index)] ? Patience : 1;
    const Vector3 place = PlaceOf(feature), towardsEye = view.eye - place;
    const float distance = towardsEye.Length();
    const float width = sizes_[size_t(index)] * view.focalLength / distance;
    const float facing = std::lerp(Facing, FacingOfSeas, std::min(feature.drawSize, 1.0f));
    if (width < SmallestPlace * view.point * patience ||
        width * patience > LargestPlace * std::max(view.screen.x, view.screen.y) ||
        Vector3::Dot(place, towardsEye) < facing * distance * patience)
        return false;
    // Those that are no places on the ground.
    if (feature.kind == 0 && feature.name.starts_with("Scene"))
        return false;
    const auto pixel = view.project(place);
    return pixel && std::abs(pixel->x) < view.screen.x / 2 &&
           std::abs(pixel->y) < view.screen.y / 2;
}

/// The size of an em in pixels, before the label grows.
float NameChoice::LettersOf(int index, const View& view) const {
    const FeatureData& feature = features_[size_t(index)];
    float& width = widths_[size_t(index)];
    if (width == 0)
        width = std::max(measure_(feature), 0.1f);
    const float distance = (view.eye - PlaceOf(feature)).Length();
    return feature.drawSize / 2 * view.focalLength / distance / width;
}

float NameChoice::GrowthOf(int feature, const View& view) const {
    return std::max(1.0f,
                    SmallestLetters * view.point / (CapitalHeight * LettersOf(feature, view)));
}

FeatureData NameChoice::MadeAt(const FeatureData& feature) {
    FeatureData made = feature;
    if (IsNearPole(feature))
        made.lat = made.lon = 0;
    return made;
}

/// The label grows about its middle, which covers the place from wherever one looks.
Matrix4x4 NameChoice::PlacementOf(int index, const View& view) const {
    const FeatureData& feature = features_[size_t(index)];
    const Vector3 place = PlaceOf(feature);
    const float height = POIMeshBuilder::HeightOf(feature), growth = GrowthOf(index, view);
    const Vector3 shown = place + (view.eye - place).Normalized() * height;
    const Matrix4x4 grown =
        Matrix4x4::TRS(shown - place * (1 + height) * growth, {}, Vector3::One * growth);
    return IsNearPole(feature) ? grown * TurnTo(feature) : grown;
}

/// A name covers a row of discs; that also holds for bent and tilted ones.
bool NameChoice::FindRoom(int index, const View& view, float gap) {
    const FeatureData& feature = features_[size_t(index)];
    const float growth = GrowthOf(index, view), em = LettersOf(index, view) * growth;
    const float radius = LineRadius * em;
    const int count = 2 + int(widths_[size_t(index)] * em / radius);
    const FeatureData made = MadeAt(feature);
    const float span = POIMeshBuilder::HalfSpanOf(made);
    const Matrix4x4 placement = PlacementOf(index, view);
    wanted_.clear();
    for (int i = 0; i < count; ++i) {
        const float east = span * (2.0f * float(i) / float(count - 1) - 1);
        const Vector3 onLabel = PlaceOf(made, east) * (1 + POIMeshBuilder::HeightOf(feature));
        const Vector3 point = placement.TransformPoint(onLabel), towardsEye = view.eye - point;
        const auto pixel = view.project(point);
        const float fromMiddle = Vector3::Cross(view.eye, towardsEye.Normalized()).Length();
        if (!pixel || fromMiddle > InsideDisc)
            return false;
        const auto isOver = [&](const Disc& other) {
            const float apart = radius + other.radius + gap;
            const Vector2 way = *pixel - other.middle;
            return way.x * way.x + way.y * way.y < apart * apart;
        };
        if (std::ranges::any_of(taken_, isOver))
            return false;
        wanted_.push_back({*pixel, radius});
    }
    taken_.insert(taken_.end(), wanted_.begin(), wanted_.end());
    return true;
}

}  // namespace Corvane::Sky
