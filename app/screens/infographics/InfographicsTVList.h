#pragma once

#include "app/screens/infographics/InfographicsList.h"

namespace Corvane::Kelvara2 {

/// The same for a television: one picture a row, which come only when the panel asks for them.
class InfographicsTVList : public InfographicsList {
    ENGINE_CLASS(InfographicsTVList)

public:
    void LoadImages() { GetImagesAsync(); }

protected:
    void SetContent() override { FillTexts(); }
    const char* TemplateName(InfographicsItemType type) const override;
    bool ArePicturesInPairs() const override { return false; }
};

}  // namespace Corvane::Kelvara2
