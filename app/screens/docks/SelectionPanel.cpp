/*
 * Fills a selection control with the Sun and its planets as sections and their moons and missions
 * as items, and animates the panel around it. PrepareContent builds the lists once, and the
 * control's callbacks look objects up in them by index. When the panel closes, the items fold
 * first while the panel stays in full view; EffectiveState then squeezes the whole fade into the
 * time that is left.
 */
#include "app/screens/docks/SelectionPanel.h"

#include <algorithm>

#include "app/core/scene/LinkedMission.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/scene/SolarScript.h"
#include "app/screens/docks/InterfaceSolarSceneObject.h"
#include "engine/runtime/Screen.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Node.h"
#include "foundation/device/Audio.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"
#include "sky/model/TimeManager.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "sky/render/bodies/TransparentSorter.h"

namespace Corvane::Kelvara2 {

using Sky::SolarObject;

ENGINE_REGISTER(Corvane::Kelvara2::SelectionPanel, "SelectionPanel")
void SelectionPanel::Describe(Engine::ClassBuilder<SelectionPanel>& c) {
    c.Field("content", &SelectionPanel::content);
}

namespace {

constexpr const char* Sections[] = {"Sun",     "Mercury", "Venus",  "Earth",   "Mars",
                                    "Jupiter", "Saturn",  "Uranus", "Neptune", "Pluto"};

/// Outwards. Moons move, so their distances of one moment only say which system they belong to.
std::vector<SolarObject*> MoonsOf(SolarObject& body) {
    // Leaves the Sun's section with missions only, which ItemsOf adds.
    if (body.tag() == "Sun")
        return {};
    std::vector<SolarObject*> moons = SkyCore::solar->GetMoons(&body);
    if (body.tag() == "Pluto") {
        // Whatever moons were found, Charon alone is kept for Pluto.
        moons.clear();
        for (SolarObject* object : Sky::Objects::Instance().solarObjects)
            if (object->tag() == "Charon")
                moons.push_back(object);
    }
    // Taken once, so that the whole sort compares distances of the same moment.
    const double JD = Sky::ShownJD();
    std::ranges::sort(moons, {}, [&](SolarObject* moon) {
        return moon->baseObject->GetEclipticPosition(JD).magnitude();
    });
    return moons;
}

}  // namespace

void SelectionPanel::OnCreate() {
    Panel::OnCreate();
    if (const Engine::Node* node = Engine::Node::FindGlobal("/ResourceCacheLoader"))
        cacheLoader_ = node->Get<ResourceCacheLoader>();
    // Kept before it is overwritten, because HiddenBorder and the later animation start from it.
    initialBorderMin_ = content->BorderMin;
    content->BorderMin.y = HiddenBorder();
    if (const Engine::Node* node = GetNode()->FindDescendant("InterfaceSolarCamera"))
        interfaceSolarCamera_ = node->Get<Engine::Camera>();
    PrepareContent();
}

void SelectionPanel::PrepareContent() {
    if (!SkyCore::solar)
        return;  // Without the sky there is nothing to choose from.
    for (const char* tag : Sections)
        if (SolarObject* body = Sky::Objects::Instance().SolarObjectByTag(tag)) {
            // Both containers are filled together, so a section's index leads to an object that
            // has an entry in the map. Tags that are not found leave no gap in the strip.
            sectionObjects_.push_back(body);
            itemObjects_[body] = ItemsOf(*body);
        }
    // The explicit return type hands out the stored vector instead of a copy of it for each
    // question.
    const auto itemsOf = [this](int section) -> const std::vector<SolarObject*>& {
        return itemObjects_.at(sectionObjects_[section]);
    };
    content->SelectionWillChange = [](int, int) { Audio::PlayClick(); };
    content->VerticalWillOpen = content->VerticalDidClose = [](int) { Audio::PlayClick(); };
    content->SectionCount = [this] { return static_cast<int>(sectionObjects_.size()); };
    content->CreateSection = [this](int section) { return MakeItem(*sectionObjects_[section]); };
    content->ItemCount = [itemsOf](int section) {
        return static_cast<int>(itemsOf(section).size());
    };
    content->CreateItem = [this, itemsOf](int section, int item) {
        return MakeItem(*itemsOf(section)[item]);
    };
    // Last, because Init copies or tests the functions that are assigned above.
    content->Init();
}

std::vector<SolarObject*> SelectionPanel::ItemsOf(SolarObject& section) {
    std::vector<SolarObject*> items = MoonsOf(section);
    // An index and not an iterator, since adding the missions may move the vector's storage.
    const auto firstMission = static_cast<std::ptrdiff_t>(items.size());
    for (const LinkedMission& link : SkyCore::solar->GetMissions(section))
        items.push_back(link.Mission);
    // Puts Santa behind the other craft and keeps the order of the rest: Moon, A, Santa, B becomes
    // Moon, A, B, Santa. Moons lie before the range and don't take part.
    if (section.tag() == "Earth")
        std::stable_partition(items.begin() + firstMission, items.end(),
                              [](SolarObject* craft) { return craft->tag() != "Santa"; });
    return items;
}

DockItem* SelectionPanel::MakeItem(SolarObject& object) const {
    return InterfaceSolarSceneObject::Create(object, Sorter(), GetNode()->Layer(),
                                             Engine::Layers::Number("Selection"));
}

Sky::TransparentSorter* SelectionPanel::Sorter() const {
    return interfaceSolarCamera_ ? interfaceSolarCamera_->GetNode()->Get<Sky::TransparentSorter>()
                                 : nullptr;
}

DockItem* SelectionPanel::SelectedItem() const {
    DockItem* item = content->vertical->SelectedItem();
    // While no item is selected the vertical strip has none to give, and the section itself
    // counts.
    return item ? item : content->horizontal->SelectedItem();
}

// --- Opening and closing ---

void SelectionPanel::OnFrame() {
    Panel::OnFrame();
    if (interfaceSolarCamera_)
        interfaceSolarCamera_->SetOrthographicSize(static_cast<float>(Engine::Screen::Height()) /
                                                   2);
}

void SelectionPanel::WillOpen() {
    Panel::WillOpen();
    // Drops what the last closing left, or EffectiveState would go on dividing by its starting
    // point.
    waitForVerticalClose_ = closing_ = false;
    beginAnimationState_ = 0;
}

void SelectionPanel::DidOpen() {
    Panel::DidOpen();
    // The items unfold only when the panel has arrived.
    content->OpenVertical();
}

void SelectionPanel::WillClose() {
    Panel::WillClose();
    content->CloseVertical([this] {
        waitForVerticalClose_ = false;
        // The fade begins from where the panel's own animation stands when the items have folded.
        beginAnimationState_ = currentAnimationState_;
    });
    // Set after the call, because it may first finish an earlier closing, whose callback clears
    // the flag.
    waitForVerticalClose_ = closing_ = true;
    beginAnimationState_ = 1;
}

float SelectionPanel::EffectiveState(float animationState) const {
    if (waitForVerticalClose_)
        return 1;
    if (!closing_)
        return animationState;
    // The items may have taken all the time that there was.
    return beginAnimationState_ > 0 ? animationState / beginAnimationState_ : 0;
}

float SelectionPanel::HiddenBorder() const {
    // A strip 100 high with a border of 20 hides at −120.
    return -content->horizontal->DesignSize.y - initialBorderMin_.y;
}

void SelectionPanel::UpdateAppearanceProgress(float animationState) {
    // Stored unscaled, since the callback in WillClose needs the panel's own state.
    currentAnimationState_ = animationState;
    alpha = EffectiveState(animationState);
    // One value drives fade and slide: for the strip hidden at −120 with a border of 20, an alpha
    // of 0.5 gives −50.
    content->BorderMin.y = std::lerp(HiddenBorder(), initialBorderMin_.y, alpha);
}

}  // namespace Corvane::Kelvara2
