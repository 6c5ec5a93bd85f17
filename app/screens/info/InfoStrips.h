#pragma once

#include <functional>

#include "app/screens/info/InfoProvider.h"
#include "ui/toolkit/drawing/SpriteText.h"

namespace Corvane::Kelvara2 {

class IInfoRateStrip;
class InfoSlider;

/// The strips along the lower edge of the information panel. One tells facts about the object in
/// the place of the hidden slider, and leaves while the person turns the camera. The other asks for
/// a rating beside the closed slider. Both may be missing; an object has one at most. Heights are
/// points that are in view.
class InfoStrips {
public:
    std::function<void()> OnRated;

    void Init(Interface::Control* facts, Interface::SpriteText* factText,
              Interface::Control* question);
    /// Chooses the strip for another object.
    void Choose();
    /// Nobody has answered the question. If it was seen, that counts as a no.
    void LeaveQuestion();

    /// In each frame. `appearance` is that of the whole panel: 0 closed, 1 open.
    void Layout(InfoSlider& slider, float appearance);
    float FactsHeight() const;
    float QuestionHeight() const;

private:
    IInfoRateStrip* Question() const;
    void TellFact();
    void LayoutFacts(InfoSlider& slider, float appearance);
    void LayoutQuestion(const InfoSlider& slider, float appearance);

    const InfoProvider& provider_ = InfoProvider::Instance();
    Engine::Ref<Interface::Control> facts_, shadow_, question_;
    Engine::Ref<Interface::SpriteText> factText_;
    Engine::Subscription tap_, answer_;
};

}  // namespace Corvane::Kelvara2
