#pragma once

#include <memory>

#include "app/core/selection/SelectTime.h"
#include "sky/model/SkyObject.h"
#include "ui/search/SearchItem.h"

namespace Corvane::Kelvara2 {

/// The row of an object, to be selected at a date.
class KelvaraSearchItem : public Interface::SearchItem {
public:
    KelvaraSearchItem(Sky::SkyObject& object, bool accessible, bool selectable,
                      const Kelvara2::SelectTime& time);
    /// Owns what stands behind it.
    KelvaraSearchItem(std::unique_ptr<Sky::SkyObject> object, bool accessible, bool selectable);

    const Kelvara2::SelectTime SelectTime;

    /// The body that has the row's kind and number now: newer elements may have made it anew. Null
    /// when it is gone.
    Sky::SkyObject* SkyObject() const;
    bool IsEnabledInOrrery() const;
    std::vector<std::string> searchTexts() const override;

protected:
    std::string MakeName() const override;
    std::string MakeDisplayName() const override;
    std::string MakeComment() const override;
    Engine::Ref<Engine::Texture2D> MakeItemImage() const override;

private:
    std::unique_ptr<Sky::SkyObject> owned_;
    Sky::SkyObject& object_;
};

}  // namespace Corvane::Kelvara2
