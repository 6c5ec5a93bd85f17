/*
 * Writes place names on a globe, choosing anew in each frame which ones fit the view. Init
 * prepares one label slot per feature; UpdateTransformation then sets the material, chooses
 * labels, fades them and combines their meshes into one. A feature's index is shared by `labels_`,
 * `shown_` and `choice_`, so these must be replaced together. Two alphas work independently: that
 * of the layer, animated by Show and Hide and applied in the material, and that of each label,
 * written into its mesh.
 */
#include "sky/render/atlas/AtlasSurface.h"

#include <algorithm>

#include "engine/core/Text.h"
#include "engine/runtime/Screen.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "engine/text/CodePoints.h"
#include "engine/text/TextLayout.h"
#include "foundation/Utils.h"
#include "sky/model/IViewer.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/SolarObject.h"
#include "sky/render/atlas/AtlasProvider.h"
#include "sky/render/atlas/NameMesh.h"
#include "sky/render/atlas/POIMeshBuilder.h"

ENGINE_REGISTER(Corvane::Sky::AtlasSurface, "Corvane.Sky.AtlasSurface")

namespace Corvane::Sky {

using Engine::Vector3;
using MathLib::Vector3D;

namespace {

constexpr float LabelFadeTime = 0.25f;  // seconds
constexpr int LabelsAFrame = 4;         // that are made; the others come a frame later
constexpr float EdgeWidth = 2.2f;       // points
constexpr int AboveGlobe = 3;           // in the draw order: also above air and rings

/// Each character that occurs, once.
std::string CharactersOf(const std::vector<FeatureData>& features) {
    std::string all;
    for (const FeatureData& feature : features)
        all += feature.name;
    std::u32string characters = Engine::Text::ToCodePoints(all);
    // Sorting brings equal characters together, as std::unique removes only neighbours: "ABA"
    // becomes "AAB", then "AB". Code points keep characters of several bytes whole.
    std::ranges::sort(characters);
    characters.erase(std::unique(characters.begin(), characters.end()), characters.end());
    std::string text;
    for (const char32_t character : characters)
        Engine::Text::Append(text, character);
    return text;
}

/// Null while it still loads.
Engine::Ref<Engine::Material> GlobeOf(const BaseBody& body) {
    const BaseSurface* globe =
        body.mainSurfaceNames.empty() ? nullptr : body.GetSurface(body.mainSurfaceNames.front());
    return globe && globe->meshRenderer ? globe->meshRenderer->SharedMaterial() : nullptr;
}

/// Empty while the atlas of another world is loaded.
PlanetAtlas AtlasOf(SolarObject& body) {
    const AtlasProvider& provider = AtlasProvider::Instance();
    // The provider holds one world at a time, so the tag must match; otherwise this globe would
    // get another world's names.
    const bool isLoaded = provider.CurrentAtlas() && provider.PlanetName() == body.tag();
    return isLoaded ? *provider.CurrentAtlas() : PlanetAtlas();
}

}  // namespace

void AtlasSurface::Describe(Engine::ClassBuilder<AtlasSurface>& c) {
    c.Field("font", &AtlasSurface::font)
        .Field("fontSize", &AtlasSurface::fontSize)
        .Field("animationTime", &AtlasSurface::animationTime);
}

void AtlasSurface::Init(BaseBody* body) {
    BaseSurface::Init(body);
    const PlanetAtlas atlas = AtlasOf(*solarObject());
    // All glyphs are requested in one call before any width is measured or any label is made.
    POIMeshBuilder::RequestCharacters(CharactersOf(atlas.Features()), font, fontSize);
    // Old indexes may lie beyond the new atlas, so labels and the shown list are both reset.
    labels_.assign(atlas.Features().size(), {});
    shown_.clear();
    const auto widthOf = [this](const FeatureData& feature) {
        const Engine::TextLayout layout(feature.name, {.Font = font, .FontSize = fontSize});
        // Widths are in ems, independent of the glyph size: 240 pixels at size 48 give 5.
        return layout.Width() / float(fontSize);
    };
    choice_ = std::make_unique<NameChoice>(atlas.Features(), atlas.Categories(), widthOf);
    if (!combined_) {
        combined_ = Engine::Make<Engine::Mesh>();
        combined_->MarkDynamic();
        meshFilter->SetSharedMesh(combined_);
    }
}

// --- Showing and hiding the layer ---

void AtlasSurface::Show() {
    if (GetNode()->ActiveSelf() && !showAlpha.Processing() && alpha == 1) {
        OnShowDone();
        return;
    }
    GetNode()->SetActive(true);
    // Replaces the callback of a Hide that is still running. The animation is given the present
    // alpha, so turning back midway doesn't jump.
    showAlpha.OnFinish = [this] { OnShowDone(); };
    showAlpha.StartAnimation(1, alpha, MathLib::Curve::NonLinear, animationTime);
}

void AtlasSurface::Hide() {
    if (!GetNode()->ActiveSelf() && !showAlpha.Processing()) {
        OnHideDone();
        return;
    }
    showAlpha.OnFinish = [this] { OnHideDone(); };
    showAlpha.StartAnimation(0, alpha, MathLib::Curve::NonLinear, animationTime);
}

void AtlasSurface::OnFrame() {
    alpha = showAlpha.Update(Engine::Time::Delta());
}

void AtlasSurface::OnEnable() {
    // Rebuilds of the font that happened while the layer was disabled went unheard, so the glyph
    // positions count as outdated.
    shouldUpdateUV = true;
    rebuilt_ = Engine::Font::TextureRebuilt().Add(
        [this](Engine::Font* rebuiltFont) { MarkUVForRebuild(rebuiltFont); });
    // The layer can be enabled before Init has given it a body.
    if (baseBody)
        sorted_ = baseBody->eventGlobeSorted.Add([this] { LieAboveGlobe(); });
}

void AtlasSurface::OnDisable() {
    rebuilt_.Reset();
    sorted_.Reset();
}

void AtlasSurface::MarkUVForRebuild(const Engine::Font* rebuiltFont) {
    shouldUpdateUV = shouldUpdateUV || rebuiltFont == font.Get();
}

void AtlasSurface::UpdateUVS() {
    // Cleared before the loop, so that a rebuild reported while labels are being made marks them
    // again for the next frame.
    shouldUpdateUV = false;
    for (size_t i = 0; i < labels_.size(); ++i)
        if (labels_[i].mesh)
            MakeLabel(int(i));
}

// --- The frame ---

void AtlasSurface::UpdateTransformation() {
    if (!GetNode()->ActiveInHierarchy() || !choice_)
        return;
    BaseSurface::UpdateTransformation();
    // Comes before choosing and combining, so that existing labels match the glyph texture set
    // below.
    if (shouldUpdateUV)
        UpdateUVS();
    const float longerSide = float(std::max(Engine::Screen::Width(), Engine::Screen::Height()));
    const auto material = meshRenderer->OwnMaterial();
    material->SetMainTexture(font->GlyphTexture());
    // The body's half size as a share of the longer screen side: 960 pixels on a side of 1920 give
    // 0.25.
    material->SetFloat("PSS", baseBody->bodyObject->PixelSize() / (2 * longerSide));
    material->SetFloat("_Alpha", alpha * opacity);
    material->SetFloat("_EdgeWidth", EdgeWidth * Utils::PixelScale());
    material->SetColor("_Color", mainColor);
    LieAboveGlobe();

    NameChoice::View view;
    // Without a usable view the labels keep their last choice, alpha and placement, and are still
    // combined.
    if (ViewOfCamera(view)) {
        ChooseLabels(view);
        FadeLabels(view);
    }
    CombineLabels();
}

void AtlasSurface::LieAboveGlobe() {
    const auto globe = GlobeOf(*baseBody);
    // A globe in queue 2000 puts the names in 2003. While either material is missing nothing
    // happens; the call in each frame catches up later.
    if (const auto material = meshRenderer->OwnMaterial(); globe && material)
        material->SetRenderQueue(globe->QueueInUse() + AboveGlobe);
}

bool AtlasSurface::ViewOfCamera(NameChoice::View& view) const {
    IViewer& viewer = *SkyCoreBase::Viewer();
    const Engine::Node& node = *GetNode();
    const auto [x, y, z] = node.PrecisePosition();
    // Subtracted in double precision before anything becomes a float, so that large world
    // positions don't swallow small distances.
    const Vector3D centre = Vector3D(x, y, z) - viewer.Position();
    const float radius = node.LossyScale().x;
    // Written this way round, the test also rejects NaN; the divisions below need a positive
    // radius.
    if (!(radius > 0))
        return false;
    const Engine::Quaternion turn = node.Rotation();
    // The camera in the body's own frame, in radii: a centre 2 units away with a radius of 0.5
    // gives an eye at distance 4.
    view.eye = turn.Inverse() * Vector3(-centre / radius);
    // Pixels that one radius would take at a distance of one radius: a globe 400 pixels wide seen
    // from 4 radii gives 800.
    view.focalLength = baseBody->bodyObject->PixelSize() / 2 * view.eye.Length();
    view.screen = {float(Engine::Screen::Width()), float(Engine::Screen::Height())};
    view.point = Utils::PixelScale();
    view.project = [&viewer, centre, radius, turn](const Vector3& place) {
        const Vector3D pixel =
            viewer.WorldToScreenCenteredPoint(centre + Vector3D(turn * (place * radius)));
        // A point behind the camera would still yield coordinates, so it is reported as having no
        // pixel.
        return pixel.z > 0 ? std::optional(Engine::Vector2(float(pixel.x), float(pixel.y)))
                           : std::nullopt;
    };
    return true;
}

void AtlasSurface::ChooseLabels(const NameChoice::View& view) {
    // Clearing the shown ones is enough, because a chosen label is always in `shown_`.
    for (const int feature : shown_)
        labels_[size_t(feature)].isChosen = false;
    int made = 0;
    for (const NameChoice::Name& name : choice_->Choose(view)) {
        Label& label = labels_[size_t(name.feature)];
        // Only labels without a mesh count. With six new names, four are made now and two wait,
        // and `made` ends at 6, which keeps the layer unsettled.
        if (!label.mesh && made++ < LabelsAFrame)
            MakeLabel(name.feature);
        // Keeps labels without a mesh out of `shown_`; fading and combining rely on that.
        if (!label.mesh)
            continue;
        label.isChosen = true;
        if (std::ranges::find(shown_, name.feature) == shown_.end())
            shown_.push_back(name.feature);
    }
    isSettled_ = made <= LabelsAFrame;
}

void AtlasSurface::FadeLabels(const NameChoice::View& view) {
    const float step = Engine::Time::Delta() / LabelFadeTime;
    for (const int feature : shown_) {
        Label& label = labels_[size_t(feature)];
        // Labels that fade out are placed anew too, as the camera may still move.
        label.placement = choice_->PlacementOf(feature, view);
        const float before = label.alpha;
        // At 1/16 second a frame the step is 0.25, so a full fade takes four frames.
        label.alpha = std::clamp(before + (label.isChosen ? step : -step), 0.0f, 1.0f);
        if (label.alpha == before)
            continue;
        isSettled_ = false;
        NameMesh::SetAlpha(*label.mesh, label.alpha);
    }
    // A chosen label at alpha 0 stays, as it is about to appear. Dropped ones keep their mesh in
    // `labels_` for the next time.
    std::erase_if(shown_, [this](int feature) {
        const Label& label = labels_[size_t(feature)];
        return !label.isChosen && label.alpha == 0;
    });
}

void AtlasSurface::MakeLabel(int feature) {
    Label& label = labels_[size_t(feature)];
    label.mesh =
        NameMesh::Make(NameChoice::MadeAt(choice_->Features()[size_t(feature)]), font, fontSize);
    // A label remade in mid-fade must carry on with its alpha.
    NameMesh::SetAlpha(*label.mesh, label.alpha);
}

void AtlasSurface::CombineLabels() {
    combineMeshes.clear();
    // The parts hold plain pointers to meshes that `labels_` owns.
    for (const int feature : shown_)
        combineMeshes.push_back(
            {labels_[size_t(feature)].mesh.Get(), labels_[size_t(feature)].placement});
    combined_->Combine(combineMeshes);
}

std::vector<std::string> AtlasSurface::ShownNames() const {
    std::vector<std::string> names;
    for (const int feature : shown_)
        names.push_back(choice_->Features()[size_t(feature)].name);
    return names;
}

}  // namespace Corvane::Sky
