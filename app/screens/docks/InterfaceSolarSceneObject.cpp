/*
 * Turns a solar object into a dock item: a provider holds its rotation and radius, a body made
 * from a template draws it, and a label names it. Create builds them in that order, because the
 * body is initialised with the provider. Later OnFrame loads the body's resources, activates it
 * once they are ready and keeps turning the provider's rotation. OnLayout translates the size,
 * selection and light set by the dock into radius, height and colour, and hides the label until
 * the body is active.
 */
#include "app/screens/docks/InterfaceSolarSceneObject.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "engine/assets/Resources.h"
#include "engine/assets/Template.h"
#include "engine/runtime/Time.h"
#include "foundation/Utils.h"
#include "sky/model/SolarObject.h"
#include "sky/model/TimeManager.h"
#include "sky/model/VisualState.h"
#include "sky/render/bodies/SolarSceneObject.h"
#include "sky/render/surfaces/SantaSurface.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Kelvara2 {

using Engine::Quaternion;
using Engine::Vector3;
using Sky::BaseBody;

ENGINE_REGISTER(Corvane::Kelvara2::InterfaceSolarSceneObject, "InterfaceSolarSceneObject")
void InterfaceSolarSceneObject::Describe(Engine::ClassBuilder<InterfaceSolarSceneObject>&) {}

namespace {

constexpr const char* SantaTag = "Santa";

/// Degrees about x, then about the other axis.
struct DockPose {
    const char* tag;
    float aboutX, aboutOther;
    // A reference, so a row needs a vector that outlives the table, as the static constants do.
    const Vector3& other;
    bool ownAxis;
    std::optional<float> spinSign;  // else that of the body
    float size;
};

const DockPose Poses[] = {{"Saturn", -20, 35, Vector3::Forward, true, {}, 0.78f},
                          {"Uranus", -20, 35, Vector3::Forward, true, {}, 0.78f},
                          {"20580", 10, -40, Vector3::Forward, false, -1.0f, 0.71f},
                          {"25544", 335, 25, Vector3::Forward, false, {}, 1.05f},
                          {SantaTag, 65, 160, Vector3::Up, false, -1.0f, 0.78f}};

float SpinSign(const Sky::SolarObject& object) {
    // A negative period gives −1, which turns the default speed of −10 into +10 degrees a second;
    // a positive one leaves it.
    return std::copysign(1.0f, static_cast<float>(object.baseObject->SpinPeriod(Sky::ShownJD())));
}

bool SupportsHighEarth() {
    const auto& ask = Sky::VisualState::Current().SupportHiEarth;
    // Without a function to ask, the answer is no.
    return ask && ask();
}

}  // namespace

// --- Making it ---

InterfaceSolarSceneObject* InterfaceSolarSceneObject::Create(Sky::SolarObject& solarObject,
                                                             Sky::TransparentSorter* sorter,
                                                             int interfaceLayer, int solarLayer) {
    Engine::Node* node = Engine::Node::Create(solarObject.tag());
    auto* item = node->Add<InterfaceSolarSceneObject>();
    item->bodyProvider = node->Add<InterfaceBodyProvider>();
    // Far in front, so that the light hardly changes along the strip: at x = 500 and z = 0 it is
    // tilted by only about 1.4 degrees.
    item->bodyProvider->lightPosition = {0, 0, -20000};
    item->bodyProvider->lod = 2;  // what the sky takes for globes as large as the selected one
    item->solarObject = &solarObject;
    item->transparentSorter_ = sorter;
    // Needs solarObject and bodyProvider; LoadSurface below also needs the sorter, as it hands all
    // three to the body.
    item->TakePose();
    item->surfaceBody = LoadSurface(*item);
    if (item->surfaceBody)
        Utils::SetLayerRecursively(item->surfaceBody->GetNode(), solarLayer);
    // Before MakeLabel, which copies this layer to the label. The body below keeps its own layer,
    // as this call is not the recursive one.
    node->SetLayer(interfaceLayer);
    item->MakeLabel();
    return item;
}

// Objects that are not in the table keep the defaults: no tilt, their own axis, the full radius
// and the sign of their own spin.
void InterfaceSolarSceneObject::TakePose() {
    float spinSign = SpinSign(*solarObject);
    const auto* pose = std::ranges::find(Poses, solarObject->tag(), &DockPose::tag);
    if (pose != std::end(Poses)) {
        bodyProvider->rotation = Quaternion::AngleAxis(pose->aboutX, Vector3::Right) *
                                 Quaternion::AngleAxis(pose->aboutOther, pose->other);
        rotationOrder_ = pose->ownAxis;
        spinSign = pose->spinSign.value_or(spinSign);
        radiusKoef_ = pose->size;
    }
    // Multiplies in place, so it may run only once for an item: a second call with −1 would
    // restore the old direction.
    rotationSpeed_ *= spinSign;
}

// Tries the template named after the object, then a fallback. Null means an empty place: OnFrame
// then does nothing and OnLayout keeps the label hidden.
BaseBody* InterfaceSolarSceneObject::LoadSurface(InterfaceSolarSceneObject& item) {
    Sky::SolarObject& object = *item.solarObject;
    if (!object.IsSelectable)
        return nullptr;
    std::string name = object.tag();
    // "Earth" becomes "EarthLow" where the detailed one is not supported.
    if ((name == "Earth" || name == "Sun") && !SupportsHighEarth())
        name += "Low";
    // Tags with this beginning share one template, whatever follows in the tag.
    if (name.starts_with("67P"))
        name = "CometWithTemplate";
    if (BaseBody* body = CreateBody(name, item))
        return body;
    return CreateBody(Sky::SolarSceneObject::FallbackTemplate(object), item);
}

// Answers null when the template is missing or has no BaseBody, and leaves no node behind, so that
// the caller can try another name.
BaseBody* InterfaceSolarSceneObject::CreateBody(const std::string& name,
                                                InterfaceSolarSceneObject& item) {
    const auto original = Engine::Resources::Load<Engine::Template>("Templates/Solar/" + name);
    Engine::Node* node = original ? Engine::Instantiate(original, item.GetNode()) : nullptr;
    auto* body = node ? node->Get<BaseBody>() : nullptr;
    if (!body) {
        Engine::Destroy(node);
        return nullptr;
    }
    // The provider lives on the item's node, above the body's.
    body->Init(item.solarObject, {std::shared_ptr<void>(), item.bodyProvider.Get()},
               item.transparentSorter_.Get());
    // Stays inactive until OnFrame finds its resources ready, and transparent until OnLayout has
    // placed and coloured it.
    node->SetActive(false);
    body->SetOpacity(0);
    return body;
}

void InterfaceSolarSceneObject::MakeLabel() {
    label = Interface::UIUtils::MakeStyled<Interface::SpriteText>("Templates/DockLabel");
    label->SetText(solarObject->Title());
    label->GetNode()->SetParent(GetNode(), false);
    label->GetNode()->SetLocalPosition({});
    // The label comes from a template with layers of its own, so its whole subtree takes over the
    // item's.
    Utils::SetLayerRecursively(label->GetNode(), GetNode()->Layer());
}

// --- Each frame ---

void InterfaceSolarSceneObject::OnFrame() {
    if (!surfaceBody)
        return;
    // Asks again in each frame until the body is ready. Activation is the other branch, so it
    // comes a frame later at the earliest, and the check for an active node makes it happen once.
    if (!surfaceBody->IsReady())
        surfaceBody->LoadResources();
    else if (!surfaceBody->GetNode()->ActiveSelf()) {
        surfaceBody->GetNode()->SetActive(true);
        surfaceBody->UpdateTransformation();
        surfaceBody->SetEnabledFadeColor(true);
    }
    // Scaled by the frame's time, so a turn takes 36 seconds at any frame rate: 10 degrees a
    // second are about 0.17 degrees in a frame of 1/60 second.
    const Quaternion turn =
        Quaternion::AngleAxis(Engine::Time::Delta() * rotationSpeed_, Vector3::Up);
    Quaternion& rotation = bodyProvider->rotation;
    // The order of the factors picks the axis. With the turn on the right the body spins about its
    // own tilted axis, which stays where it is; with the turn on the left the tilt itself swings
    // round the interface's vertical.
    rotation = rotationOrder_ ? rotation * turn : turn * rotation;
    if (!isSantaParticlesDisabled_ && solarObject->tag() == SantaTag)
        SwitchSantaParticlesOff();
}

// The surface component sits two levels above the node that is looked up. The flag is set only
// when it was found, so OnFrame tries again until then.
void InterfaceSolarSceneObject::SwitchSantaParticlesOff() {
    const Engine::Node* model = surfaceBody->GetNode()->FindDescendant("santa_mid");
    const Engine::Node* layer = model ? model->Parent()->Parent() : nullptr;
    if (auto* santa = layer ? layer->Get<Sky::SantaSurface>() : nullptr) {
        santa->particlesEnabled = false;
        isSantaParticlesDisabled_ = true;
    }
}

void InterfaceSolarSceneObject::OnLayout() {
    constexpr float Margin = 5, Raised = 5;  // points
    constexpr float LabelSpeed = 2;          // a second
    DockItem::OnLayout();
    // An item of 100 pixels at a pixel scale of 2 and a factor of 0.78 gets (50 − 10) × 0.78 =
    // 31.2. The item has to be wider than 10 points for a positive radius.
    bodyProvider->radius = (size.x / 2 - Margin * PixelScale()) * radiusKoef_;
    const Engine::Node* strip = GetNode()->Parent();
    // Sections and items are told apart by the name of the parent node alone, so renaming that
    // node changes the label's place and lets sections rise.
    const bool isSection = strip && strip->Name() == "Horizontal";
    label->BorderMin.y = isSection ? -11 : -2;
    if (!surfaceBody || !surfaceBody->IsReady() || !surfaceBody->GetNode()->ActiveSelf()) {
        // Starting from zero lets the label fade in once the body appears, instead of standing
        // there before it.
        label->alpha = 0;
        return;
    }
    // An item rises with its selection, by 5 points at most when selected is 1; a section stays
    // level.
    surfaceBody->GetNode()->SetLocalPosition(
        isSection ? Vector3::Zero : Vector3::Up * (selected * Raised * PixelScale()));
    surfaceBody->SetOpacity(1);
    const float light = lightColorComponent;
    // The same factor for red, green and blue dims the body without changing its hue; transparency
    // goes separately through alpha.
    surfaceBody->UpdateFadeColor({light, light, light, finalAlpha});
    // Rises by at most 2 a second but falls at once: with a step of 0.03, an alpha of 0.5 goes to
    // 0.53 when selected is 1, and straight to 0.2 when selected is 0.2.
    label->alpha = std::clamp(selected, 0.0f, label->alpha + LabelSpeed * Engine::Time::Delta());
}

}  // namespace Corvane::Kelvara2
