#pragma once

#include <string>

#include "app/screens/info/AtlasList.h"
#include "engine/core/Event.h"
#include "sky/render/atlas/FeatureData.h"
#include "ui/toolkit/widgets/EditText.h"

namespace Corvane::Kelvara2 {

/// The page with the named places of a world, which can be searched.
class AtlasView : public Interface::Control {
    ENGINE_CLASS(AtlasView)

public:
    Engine::Event<const Sky::FeatureData&> OnAtlasItemSelected;

    void SetAtlasProvider(Sky::AtlasProvider* provider) { atlasProvider_ = provider; }
    Sky::AtlasProvider* Provider() const { return atlasProvider_; }
    /// Shows the places of that world; the radius in Earth radii.
    void Prepare(const std::string& planetTag, float planetRadius);
    void ScrollToStart();
    /// The list from its start, with fresh content.
    void OnReset();
    void CloseKeyboard();
    /// Shows or hides the search field.
    void ChangeState(bool visible);
    bool IsProcessingAnimation() const { return false; }

    void OnCreate() override;
    void OnEnableImplCorvane() override;
    void OnDisableImplCorvane() override;

private:
    // Also before this control was ever in view.
    AtlasList& List();
    Interface::EditText& Field();

    void OnSearch(const std::string& text);
    void ShowFromStart();

    Sky::AtlasProvider* atlasProvider_ = nullptr;
    Engine::Ref<AtlasList> commonList_;
    Engine::Ref<Interface::EditText> editText_;
    Engine::Subscription textChanged_;
};

}  // namespace Corvane::Kelvara2
