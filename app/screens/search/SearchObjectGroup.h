#pragma once

#include <string>

#include "sky/model/SkyObject.h"

namespace Corvane::Kelvara2 {

/// Stands behind rows that are no object of the sky: groups and placeholders.
class SearchObjectGroup : public Sky::SkyObject {
public:
    /// The tag is its key in the table "name".
    SearchObjectGroup(const std::string& tag, Sky::SkyObjectType type);

    Sky::SkyObjectType type() const override { return type_; }
    std::string Title() override;
    float GetMagnitude(Sky::SkyObject&, double, Sky::INavigator&) override { return 99.9f; }
    std::string IconName() override;
    Engine::Ref<Engine::Texture2D> Icon() override;

private:
    Sky::SkyObjectType type_;
};

}  // namespace Corvane::Kelvara2
