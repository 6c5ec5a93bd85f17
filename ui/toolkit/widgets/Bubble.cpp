/*
 * Passes the text of a badge on to its caption child; without that child the text reads as empty
 * and setting it does nothing.
 */
#include "ui/toolkit/widgets/Bubble.h"

#include "ui/toolkit/controls/ControlExtensions.h"

namespace Corvane::Interface {

ENGINE_REGISTER(Corvane::Interface::Bubble, "Corvane.Interface.Bubble")
void Bubble::Describe(Engine::ClassBuilder<Bubble>&) {}

SpriteText* Bubble::Caption() const {
    // Only a child that was found is kept; otherwise the next call searches again.
    if (!text_)
        text_ = ControlExtensions::GetChild<SpriteText>(*this, "Text");
    return text_.Get();
}

std::string Bubble::Text() const {
    return Caption() ? Caption()->Text() : std::string();
}

void Bubble::SetText(const std::string& text) {
    if (Caption())
        Caption()->SetText(text);
}

}  // namespace Corvane::Interface
