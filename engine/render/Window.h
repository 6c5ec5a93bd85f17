#pragma once

#include <string>

#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "engine/math/Vector2.h"
#include "engine/render/CardState.h"
#include "engine/render/RenderTarget.h"
#include "engine/runtime/Options.h"

union SDL_Event;
struct SDL_Point;
struct SDL_Window;

namespace Engine {

/// The window with its OpenGL context, or a context alone for pictures without a window. The
/// runtime opens it at its start unless the display is "none", and closes it at its end.
///
/// Cameras draw into a picture of the device profile's size; at the end of each frame it is copied
/// to the window, scaled when the monitor has no room for it.
class Window {
public:
    static Window* Current() { return current_.get(); }

    /// Ends the program with code 3 and a message when there is no context.
    static void Open(const Options& options);
    static void Close();
    ~Window();

    /// Whether anybody could see a window.
    static bool HasDisplayServer();
    /// Everything that the system reports, in the order of its coming, for the input.
    static Event<const SDL_Event&>& SystemEvents();
    /// A pointer's place in the window (from the upper left, in the window's own units) as a place
    /// on the picture (pixels from the lower left).
    Vector2 ToPicture(Vector2 point) const;

    SDL_Window* Handle() const { return window_; }
    /// False for pictures without a window.
    bool Visible() const { return visible_; }

    /// In front of all others, with the keyboard, also when it was minimised or isn't open yet. Any
    /// thread.
    static void ComeToFront();
    /// For this run. False: it doesn't fill the screen.
    static bool LeaveFullscreen();

private:
    Window(const Options& options, bool visible);
    void OpenContext(const char* driver);
    void Appear();
    void HandleEvents();
    void Handle(const SDL_Event& event);
    void MeetMonitor();
    void TakeSize();
    void FollowSize();
    void FollowWishes();
    void FillScreen(bool fill);
    void FitWindow();
    void ChooseUsualSize();
    SDL_Point ChooseSize(int display, float density);
    void Show();

    static std::unique_ptr<Window> current_;
    friend struct WindowSteps;

    const bool visible_;
    const bool fixedTime_;
    const bool hasGivenSize_;  // by the options: it isn't the monitor's
    SDL_Window* window_ = nullptr;
    void* context_ = nullptr;
    std::unique_ptr<CardState> card_;
    Ref<RenderTarget> screen_;
    float scale_ = 1;  // Window pixels for one of the picture
    int swapInterval_ = -1;
    bool fullscreen_ = false;
    int widthBefore_ = 0, heightBefore_ = 0;  // of full screen
    bool mayDim_ = true;                      // The screen saver may start.
};

}  // namespace Engine
