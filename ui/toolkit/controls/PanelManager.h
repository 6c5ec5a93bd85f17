#pragma once

#include <map>
#include <string>
#include <typeinfo>
#include <vector>

#include "engine/core/Event.h"
#include "ui/toolkit/controls/Panel.h"

namespace Corvane::Interface {

/// Knows every panel by the path of its template, and makes it when it is first needed. A panel's
/// name is that of its registered class without the namespace ("SearchView"): those who can't
/// include the class use the name, all others the typed forms.
class PanelManager : public Engine::Component {
    ENGINE_CLASS(PanelManager)

public:
    Engine::Event<Panel*> OnPanelLoaded;
    Engine::Event<Panel*> OnPanelWillOpen;
    Engine::Event<Panel*> OnPanelDidOpen;
    Engine::Event<Panel*> OnPanelWillClose;
    Engine::Event<Panel*> OnPanelDidClose;

    /// The path below "Templates/Interface/". Throws an ArgumentError when the name is taken.
    void RegisterPanel(const std::string& name, const std::string& path);
    /// Null when it isn't loaded and `load` is false. Throws an ArgumentError when nobody
    /// registered it or its template is unusable.
    Panel* GetPanel(const std::string& name, bool load);
    void Open(const std::string& name);
    /// Loads a panel that never existed, which then stays closed.
    void Close(const std::string& name);
    bool IsOpen(const std::string& name) const;
    bool IsAnyOpenExceptOne(const std::string& name) const;
    bool IsAnyOpeningExceptOne(const std::string& name) const;

    template <class T>
    void RegisterPanel(const std::string& path) {
        RegisterPanel(NameOf(typeid(T)), path);
    }
    template <class T>
    T* GetPanel(bool load) {
        return dynamic_cast<T*>(GetPanel(NameOf(typeid(T)), load));
    }
    template <class T>
    void Open() {
        Open(NameOf(typeid(T)));
    }
    template <class T>
    void Close() {
        Close(NameOf(typeid(T)));
    }
    template <class T>
    bool IsOpen() const {
        return IsOpen(NameOf(typeid(T)));
    }
    template <class T>
    bool IsAnyOpenExceptOne() const {
        return IsAnyOpenExceptOne(NameOf(typeid(T)));
    }
    template <class T>
    bool IsAnyOpeningExceptOne() const {
        return IsAnyOpeningExceptOne(NameOf(typeid(T)));
    }

    bool IsAnyOpened() const;
    bool IsAnyAnimating() const;
    void CloseAll();
    /// Each open panel gets it; false when there is none.
    bool OnBackButtonPressed();
    bool ShouldSkipTouch() const;
    /// In the order in which they were loaded.
    std::vector<Panel*> Panels() const;

    /// "SearchView"
    static std::string NameOf(const std::type_info& panelClass);

    void OnCreate() override;
    void OnDestroy() override;

private:
    struct Loaded {
        std::string name;
        Engine::Ref<Panel> panel;
        std::vector<Engine::Subscription> subscriptions;
    };

    Panel* LoadPanel(const std::string& name);
    void Follow(Panel& panel);
    void ResizePanels();

    Engine::Ref<Engine::Node> parentTransform_;
    std::map<std::string, std::string> panelsPaths_;
    std::vector<Loaded> panels_;
    Engine::Subscription orientation_;
};

}  // namespace Corvane::Interface
