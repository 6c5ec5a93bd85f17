#pragma once

#include <vector>

#include "engine/input/InputEvent.h"
#include "engine/math/Vector2.h"

namespace Engine {

class ScreenTextField;

/// All text fields on the screen: which one has the keyboard, and what of the input belongs to
/// them.
class ScreenTextFields {
public:
    static ScreenTextFields& Current();

    void Add(ScreenTextField& field);
    void Remove(ScreenTextField& field);

    ScreenTextField* WithKeyboard() const { return keyboard_; }
    /// None: nobody has it.
    void GiveKeyboard(ScreenTextField* field);

    /// True: the event belongs to a field.
    bool Take(const InputEvents::Any& event);
    void Draw();

private:
    static constexpr int Mouse = -1;

    /// What points: a finger's number, or `Mouse`.
    bool Press(int pointer, Vector2 position, bool select);
    bool Drag(int pointer, Vector2 position);
    bool Release(int pointer);

    std::vector<ScreenTextField*> fields_;  // Later ones lie above earlier ones.
    ScreenTextField* keyboard_ = nullptr;
    ScreenTextField* dragged_ = nullptr;  // A pointer selects text in it:
    int pointer_ = Mouse;                 // this one. Others are none of the field's business.
};

}  // namespace Engine
