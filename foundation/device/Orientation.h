#pragma once

#include "engine/core/Event.h"
#include "foundation/threads/Singleton.h"

/// When the screen has another size, lengths of the interface get the scale that suits it, and
/// panels and lists hear that they are to lay themselves out again.
class Orientation : public Singleton<Orientation> {
    ENGINE_CLASS(Orientation)

public:
    /// In the first frame in which the width or the height differs.
    Engine::Event<> OrientationChanged;

    void OnFrame() override;

private:
    static constexpr int Undefined = -1;

    int previousScreenWidth_ = Undefined;
    int previousScreenHeight_ = Undefined;
};
