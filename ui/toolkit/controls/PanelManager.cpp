/*
 * Keeps panels by name, makes each from its template when first asked for, and passes its events
 * on as the manager's own. A name has to be registered before it is loaded, or LoadPanel throws.
 * GetPanel searches the loaded entries and falls back to LoadPanel, which adds an entry and has
 * Follow store the subscriptions in it. The queries and group calls walk the same entries and pass
 * over those whose panel is gone.
 */
#include "ui/toolkit/controls/PanelManager.h"

#include <algorithm>

#include "engine/assets/Template.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "foundation/device/LaterServices.h"
#include "foundation/device/Orientation.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Interface {

ENGINE_REGISTER(PanelManager, "Corvane.Interface.PanelManager")

void PanelManager::Describe(Engine::ClassBuilder<PanelManager>& c) {
    c.Field("_parentTransform", &PanelManager::parentTransform_);
}

namespace {

void LogScreenEvent(const char* action, const Panel& panel) {
    LaterServices::Current().LogEvent("Screen", action, PanelManager::NameOf(typeid(panel)), true);
}

}  // namespace

std::string PanelManager::NameOf(const std::type_info& panelClass) {
    const std::string name = Engine::Classes::NameOf(panelClass);
    // "Corvane.Interface.Panel" gives "Panel". Without a dot, rfind returns npos, adding 1 wraps
    // to 0, and the whole name stays.
    return name.substr(name.rfind('.') + 1);
}

void PanelManager::OnCreate() {
    if (Orientation* orientation = Orientation::Instance())
        orientation_ = orientation->OrientationChanged.Add([this] { ResizePanels(); });
}

void PanelManager::OnDestroy() {
    // The handlers hold this manager, so their subscriptions are let go with it. The panels' nodes
    // are not destroyed here.
    orientation_ = {};
    panels_.clear();
}

void PanelManager::ResizePanels() {
    for (Panel* panel : Panels()) {
        // Closed panels can wait, because WillOpen sets the size anyway.
        if (!panel->IsClosed())
            panel->InitSize();
    }
}

// --- Making panels ---

void PanelManager::RegisterPanel(const std::string& name, const std::string& path) {
    // For a name that is taken, emplace changes nothing, so the first path stays in force when
    // this throws.
    if (!panelsPaths_.emplace(name, path).second)
        throw Engine::ArgumentError("PanelManager: " + name + " is registered already");
}

Panel* PanelManager::GetPanel(const std::string& name, bool load) {
    // An entry whose panel is gone does not count as found, so with load set the panel is made
    // anew under the same name.
    const auto found = std::find_if(panels_.begin(), panels_.end(),
                                    [&](const Loaded& l) { return l.name == name && l.panel; });
    if (found != panels_.end())
        return found->panel.Get();
    return load ? LoadPanel(name) : nullptr;
}

Panel* PanelManager::LoadPanel(const std::string& name) {
    const auto path = panelsPaths_.find(name);
    if (path == panelsPaths_.end())
        throw Engine::ArgumentError("PanelManager: nobody registered " + name);
    const std::string templatePath = "Templates/Interface/" + path->second;
    Engine::Node* node =
        Engine::Instantiate(Utils::LoadTemplate(templatePath), parentTransform_.Get());
    Panel* panel = node ? node->Get<Panel>() : nullptr;
    if (!panel) {
        Engine::Destroy(node);
        throw Engine::ArgumentError("PanelManager: " + templatePath + " has no " + name);
    }
    // The node is named after the last part of the path: "Shop/Main" gives "Main", and a path
    // without a slash is used whole.
    node->SetName(path->second.substr(path->second.rfind('/') + 1));
    UIUtils::ApplyStyles(node);
    // Stays hidden until WillOpen activates it.
    node->SetActive(false);
    // The entry goes in before the event, so a handler that asks for this name gets this panel and
    // does not load a second one.
    panels_.push_back({name, panel, {}});
    OnPanelLoaded.Raise(panel);
    Follow(*panel);
    return panel;
}

void PanelManager::Follow(Panel& panel) {
    std::vector<Engine::Subscription> subscriptions;
    subscriptions.push_back(panel.OnWillOpen.Add([this](Panel* p) {
        LogScreenEvent("Open", *p);
        OnPanelWillOpen.Raise(p);
        // The screen is logged after the manager's handlers have run, while the "Open" event above
        // is logged before them.
        LaterServices::Current().LogScreen(NameOf(typeid(*p)));
    }));
    subscriptions.push_back(panel.OnWillClose.Add([this](Panel* p) {
        LogScreenEvent("Close", *p);
        OnPanelWillClose.Raise(p);
    }));
    subscriptions.push_back(panel.OnDidOpen.Add([this](Panel* p) { OnPanelDidOpen.Raise(p); }));
    subscriptions.push_back(panel.OnDidClose.Add([this](Panel* p) { OnPanelDidClose.Raise(p); }));
    // A handler of OnPanelLoaded may have loaded others.
    const auto loaded = std::find_if(panels_.begin(), panels_.end(),
                                     [&](const Loaded& l) { return l.panel == &panel; });
    if (loaded != panels_.end())
        loaded->subscriptions = std::move(subscriptions);
}

// --- By name ---

void PanelManager::Open(const std::string& name) {
    // Needs no null check: with load set, GetPanel returns a panel or throws.
    GetPanel(name, true)->Open();
}

void PanelManager::Close(const std::string& name) {
    GetPanel(name, true)->Close();
}

bool PanelManager::IsOpen(const std::string& name) const {
    return std::any_of(panels_.begin(), panels_.end(), [&](const Loaded& l) {
        // Counts only a finished opening; a panel still moving is not open here.
        return l.name == name && l.panel && l.panel->IsOpened();
    });
}

bool PanelManager::IsAnyOpenExceptOne(const std::string& name) const {
    return std::ranges::any_of(Panels(), [&](const Panel* panel) {
        // Compares the short class name, not the name the panel was registered under as IsOpen
        // does, so the two must match for the exception to work.
        return panel->IsOpened() && NameOf(typeid(*panel)) != name;
    });
}

bool PanelManager::IsAnyOpeningExceptOne(const std::string& name) const {
    return std::ranges::any_of(Panels(), [&](const Panel* panel) {
        return panel->IsOpening() && NameOf(typeid(*panel)) != name;
    });
}

// --- All of them ---

std::vector<Panel*> PanelManager::Panels() const {
    // Callers get a list of their own, so panel code that loads another panel during their loop
    // can grow panels_ without upsetting it.
    std::vector<Panel*> panels;
    for (const Loaded& loaded : panels_) {
        if (loaded.panel)
            panels.push_back(loaded.panel.Get());
    }
    return panels;
}

bool PanelManager::IsAnyOpened() const {
    return std::any_of(panels_.begin(), panels_.end(),
                       [](const Loaded& l) { return l.panel && l.panel->IsOpened(); });
}

bool PanelManager::IsAnyAnimating() const {
    return std::any_of(panels_.begin(), panels_.end(),
                       [](const Loaded& l) { return l.panel && l.panel->IsAnimating(); });
}

void PanelManager::CloseAll() {
    for (Panel* panel : Panels())
        panel->Close();
}

bool PanelManager::OnBackButtonPressed() {
    bool any = false;
    for (Panel* panel : Panels()) {
        // Every fully opened panel gets the press, not just the latest. Panels in motion do not,
        // and when none is open the result is false.
        if (!panel->IsOpened())
            continue;
        panel->OnBackButtonPressed();
        any = true;
    }
    return any;
}

bool PanelManager::ShouldSkipTouch() const {
    return std::any_of(panels_.begin(), panels_.end(), [](const Loaded& l) {
        // One opened panel that says so is enough; by default those are the ones stretched between
        // both sides.
        return l.panel && l.panel->IsOpened() && l.panel->ShouldSkipTouch();
    });
}

}  // namespace Corvane::Interface
