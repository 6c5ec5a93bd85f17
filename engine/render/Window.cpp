#include "engine/render/Window.h"

#include <SDL2/SDL.h>
#include <fmt/format.h>

#include <cstdlib>
#include <stdexcept>
#include <utility>

#include "engine/core/Log.h"
#include "engine/render/ActiveTarget.h"
#include "engine/render/Graphics.h"
#include "engine/render/ScreenCapture.h"
#include "engine/render/SeenFrames.h"
#include "engine/render/WindowSystem.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/DeviceProfile.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Screen.h"
#include "engine/runtime/Time.h"

namespace Engine {

namespace {

constexpr int SmallestWidth = 640;
constexpr int SmallestHeight = 360;

struct NoContextError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

std::atomic<bool> isCalledToFront = false;

bool IsOnX11() {
    return std::string_view(SDL_GetCurrentVideoDriver()) == "x11";
}

/// In pixels. Wayland's own mode of a monitor is counted in units of its scale; the widest isn't.
bool FindMonitor(int display, SDL_DisplayMode& monitor) {
    return (IsOnX11() ? SDL_GetDesktopDisplayMode(display, &monitor)
                      : SDL_GetDisplayMode(display, 0, &monitor)) == 0;
}

/// Of all monitors as a driver sees them. 0: it doesn't work here.
int PixelsAcross(const char* driver) {
    if (SDL_VideoInit(driver) != 0)
        return 0;
    int sum = 0;
    SDL_DisplayMode monitor;
    for (int display = 0; display < SDL_GetNumVideoDisplays(); display++)
        if (FindMonitor(display, monitor))
            sum += monitor.w;
    SDL_VideoQuit();
    return sum;
}

/// None: SDL's own choice, which is X11 where there is one. Some Wayland desktops enlarge its
/// windows on dense monitors, so that they blur.
const char* SharpestDriver() {
    for (const char* name : {"DISPLAY", "WAYLAND_DISPLAY"})
        if (!std::getenv(name))
            return nullptr;
    const bool isChosen = std::getenv("SDL_VIDEODRIVER") != nullptr;
    return !isChosen && PixelsAcross("wayland") > PixelsAcross("x11") ? "wayland" : nullptr;
}

/// Desktops find the program's name and icon by the class of its window.
bool StartVideo(const char* driver) {
    constexpr const char* ClassNames[] = {"SDL_VIDEO_X11_WMCLASS", "SDL_VIDEO_WAYLAND_WMCLASS"};
    for (const char* name : ClassNames)
        setenv(name, Application::BundleId().c_str(), true);
    const bool isStarted = SDL_VideoInit(driver) == 0;
    for (const char* name : ClassNames)
        unsetenv(name);  // Programs that this one starts have their own.
    return isStarted;
}

/// The first one where nobody knows.
int DisplayOf(SDL_Window* window) {
    return std::max(0, SDL_GetWindowDisplayIndex(window));
}

/// People can make the window no smaller, unless it begins so.
void KeepRoom(SDL_Window* window, const SDL_Point& size) {
    SDL_SetWindowMinimumSize(window, std::min(size.x, SmallestWidth),
                             std::min(size.y, SmallestHeight));
}

}  // namespace

std::unique_ptr<Window> Window::current_;

/// Joins the steps of the frame.
struct WindowSteps {
    WindowSteps() {
        Runtime::AtStart(Window::Open);
        Runtime::AtStep(FrameStep::Events, [] {
            if (Window::current_)
                Window::current_->HandleEvents();
        });
        Runtime::AtStep(FrameStep::Present, [] {
            if (Window::current_)
                Window::current_->Show();
        });
        Application::OnReset(Window::Close);
    }
};

namespace {
const WindowSteps steps;
}

bool Window::HasDisplayServer() {
    return std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY");
}

void Window::Open(const Options& options) {
    if (options.display == DisplayMode::None)
        return;
    const bool visible = options.display == DisplayMode::Window && HasDisplayServer();
    try {
        if (options.display == DisplayMode::Window && !visible) {
            if (options.script.empty())  // It would run on unseen, and nobody could end it.
                throw NoContextError("There is no display to open a window on");
            Log::Info("There is no display server: drawing off screen");
        }
        current_.reset(new Window(options, visible));
    } catch (const NoContextError& error) {
        Log::Error(error.what());
        std::fflush(nullptr);
        std::_Exit(3);  // Nothing lives yet that would have to end.
    }
    // A display server that goes away makes its library end the program in the midst of a frame,
    // and the window would wait for that server for ever.
    [[maybe_unused]] static const int atExit = std::atexit([] {
        if (current_)
            std::_Exit(1);
    });
}

void Window::Close() {
    current_.reset();
    isCalledToFront = false;
}

Event<const SDL_Event&>& Window::SystemEvents() {
    static Event<const SDL_Event&>& events = *new Event<const SDL_Event&>;
    return events;
}

Window::Window(const Options& options, bool visible)
    : visible_(visible),
      fixedTime_(options.frameTime.has_value()),
      hasGivenSize_(options.size || !options.profile.empty()) {
    if (options.windowed || hasGivenSize_)
        Screen::ChooseFullscreen(false, false);
    fullscreen_ = visible && Screen::Fullscreen();
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");  // A click does more than raise it.
    const char* driver = visible ? SharpestDriver() : "offscreen";
    try {
        OpenContext(driver);
    } catch (const NoContextError&) {
        if (!visible || !driver)
            throw;
        SDL_GL_DeleteContext(std::exchange(context_, nullptr));
        SDL_VideoQuit();
        OpenContext(nullptr);  // Rather a blurred picture than none.
    }
    if (visible)
        Appear();
    if (visible && !hasGivenSize_) {
        MeetMonitor();
        TakeSize();
    }
    card_ = std::make_unique<CardState>();
    Graphics::ReadFacts();
    FollowSize();
}

void Window::OpenContext(const char* driver) {
    if (!StartVideo(driver))
        throw NoContextError(fmt::format("No graphics: {}", SDL_GetError()));
    if (visible_ && !hasGivenSize_)
        ChooseUsualSize();
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 4);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 5);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    uint32_t look = visible_ ? SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI : 0;
    const SDL_Point size = ChooseSize(0, 1);
    SDL_Rect place = {SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y};
    if (fullscreen_ && SDL_GetDisplayBounds(0, &place) == 0) {
        widthBefore_ = size.x;
        heightBefore_ = size.y;
        look |= SDL_WINDOW_FULLSCREEN_DESKTOP;
        if (IsOnX11())  // With a border, a window manager would first show its frame.
            look |= SDL_WINDOW_BORDERLESS;
    }
    window_ = SDL_CreateWindow(Application::ProductName().c_str(), place.x, place.y, place.w,
                               place.h, SDL_WINDOW_OPENGL | SDL_WINDOW_HIDDEN | look);
    if (window_)
        context_ = SDL_GL_CreateContext(window_);
    if (context_) {
        KeepRoom(window_, size);
        return;
    }
    // Say what there is: an older context tells its version.
    const std::string reason = SDL_GetError();
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, 0);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 1);
    context_ = window_ ? SDL_GL_CreateContext(window_) : nullptr;
    const char* found = context_ ? reinterpret_cast<const char*>(glGetString(GL_VERSION)) : nullptr;
    throw NoContextError(
        fmt::format("The program needs OpenGL 4.5, and the graphics driver offers {} ({})",
                    found ? found : "none", reason));
}

// Black, while the first scene loads.
void Window::Appear() {
    BlackenWindow(window_);
    SDL_ShowWindow(window_);
    glClear(GL_COLOR_BUFFER_BIT);
    SDL_GL_SwapWindow(window_);
}

Window::~Window() {
    ActiveTarget::SetScreen(nullptr);
    screen_ = nullptr;
    card_ = nullptr;  // From now on names on the card are void.
    SDL_GL_DeleteContext(context_);
    SDL_DestroyWindow(window_);
    SDL_VideoQuit();
}

void Window::HandleEvents() {
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        Handle(event);
        SystemEvents().Raise(event);
    }
    FollowWishes();
    FollowSize();
}

void Window::Handle(const SDL_Event& event) {
    Runtime& runtime = *Runtime::Current();
    if (event.type == SDL_QUIT)
        runtime.Quit();
    if (event.type == SDL_KEYDOWN && event.key.keysym.sym == SDLK_F11 && !event.key.repeat)
        Screen::ChooseFullscreen(!fullscreen_, true);
    if (event.type != SDL_WINDOWEVENT || !visible_)
        return;
    switch (event.window.event) {
        case SDL_WINDOWEVENT_SIZE_CHANGED:
            TakeSize();
            break;
        case SDL_WINDOWEVENT_DISPLAY_CHANGED:
            if (!hasGivenSize_)
                MeetMonitor();
            break;
        case SDL_WINDOWEVENT_MINIMIZED:
        case SDL_WINDOWEVENT_HIDDEN:
            runtime.SetPaused(true);
            break;
        case SDL_WINDOWEVENT_RESTORED:
        case SDL_WINDOWEVENT_SHOWN:
            runtime.SetPaused(false);
            break;
    }
}

void Window::MeetMonitor() {
    SDL_DisplayMode monitor;
    if (!FindMonitor(DisplayOf(window_), monitor))
        return;
    DeviceProfile::Current().systemWidth = monitor.w;
    DeviceProfile::Current().systemHeight = monitor.h;
}

// The picture gets the window's size.
void Window::TakeSize() {
    int width, height;
    SDL_GL_GetDrawableSize(window_, &width, &height);
    if (width != Math::RoundToInt(Screen::Width() * scale_) ||
        height != Math::RoundToInt(Screen::Height() * scale_))
        Screen::SetSize(Math::RoundToInt(width / scale_), Math::RoundToInt(height / scale_));
}

void Window::FollowSize() {
    const int width = std::max(1, Screen::Width()), height = std::max(1, Screen::Height());
    if (screen_ && screen_->Width() == width && screen_->Height() == height)
        return;
    screen_ = Make<RenderTarget>(width, height, 24);
    screen_->SetName("Screen");
    ActiveTarget::SetScreen(screen_);
    ActiveTarget::Bind();
    CardState::Current()->Clear(ActiveTarget::WholeOf(nullptr), &Color::Black, true);
    if (visible_)
        FitWindow();
}

namespace {

SDL_Rect RoomOn(int display) {
    SDL_Rect room;
    return SDL_GetDisplayUsableBounds(display, &room) == 0 ? room
                                                           : SDL_Rect{0, 0, 1 << 14, 1 << 14};
}

/// As large as wanted, but the window's frame must have its place, too.
SDL_Point WithinFrame(const SDL_Rect& room, int width, int height) {
    return {std::min(width, room.w * 9 / 10), std::min(height, room.h * 9 / 10)};
}

}  // namespace

// Two thirds of the monitor, unless that leaves less room than the program is laid out for.
void Window::ChooseUsualSize() {
    const SDL_Rect room = RoomOn(0);
    const SDL_Point size = WithinFrame(room, std::max(Screen::Width(), room.w * 2 / 3),
                                       std::max(Screen::Height(), room.h * 2 / 3));
    Screen::SetSize(size.x, size.y);
}

// The picture's size, when the monitor has room for it. `density`: pixels of one window unit.
SDL_Point Window::ChooseSize(int display, float density) {
    const SDL_Rect room = RoomOn(display);
    const float width = static_cast<float>(Screen::Width());
    const float height = static_cast<float>(Screen::Height());
    scale_ = std::min({1.0f, room.w * density / width, room.h * density / height});
    return {Math::RoundToInt(width * scale_ / density),
            Math::RoundToInt(height * scale_ / density)};
}

// After the program chose another size.
void Window::FitWindow() {
    int drawableWidth, drawableHeight, width, height;
    SDL_GL_GetDrawableSize(window_, &drawableWidth, &drawableHeight);
    if (drawableWidth == Math::RoundToInt(screen_->Width() * scale_) &&
        drawableHeight == Math::RoundToInt(screen_->Height() * scale_))
        return;
    SDL_GetWindowSize(window_, &width, &height);
    const SDL_Point size = ChooseSize(
        DisplayOf(window_), static_cast<float>(drawableWidth) / static_cast<float>(width));
    KeepRoom(window_, size);
    SDL_SetWindowSize(window_, size.x, size.y);
}

Vector2 Window::ToPicture(Vector2 point) const {
    int width, height;
    SDL_GetWindowSize(window_, &width, &height);
    return {point.x * screen_->Width() / static_cast<float>(width),
            screen_->Height() * (1 - point.y / static_cast<float>(height))};
}

void Window::FillScreen(bool fill) {
    const int display = DisplayOf(window_);
    if (!fill && !IsOnX11() && SDL_GetWindowFlags(window_) & SDL_WINDOW_MAXIMIZED) {
        // In any other order SDL mixes both sizes up, and some desktops end the program for it.
        SDL_RestoreWindow(window_);
        SDL_SetWindowFullscreen(window_, 0);
        SDL_MaximizeWindow(window_);
        return;
    }
    if (!fill) {
        const int centre = SDL_WINDOWPOS_CENTERED_DISPLAY(display);
        SDL_SetWindowFullscreen(window_, 0);
        SDL_SetWindowBordered(window_, SDL_TRUE);
        const SDL_Point size = WithinFrame(RoomOn(display), widthBefore_, heightBefore_);
        SDL_SetWindowSize(window_, size.x, size.y);
        SDL_SetWindowPosition(window_, centre, centre);
        return;
    }
    SDL_GetWindowSize(window_, &widthBefore_, &heightBefore_);
    // Without a window manager only the frame around the window would grow.
    SDL_Rect place;
    if (IsOnX11() && SDL_GetDisplayBounds(display, &place) == 0) {
        SDL_SetWindowSize(window_, place.w, place.h);
        SDL_SetWindowPosition(window_, place.x, place.y);
    }
    SDL_SetWindowFullscreen(window_, SDL_WINDOW_FULLSCREEN_DESKTOP);
}

bool Window::LeaveFullscreen() {
    if (!current_ || !current_->fullscreen_)
        return false;
    Screen::ChooseFullscreen(false, false);
    return true;
}

void Window::ComeToFront() {
    isCalledToFront = true;
}

// What the program asked for since the last frame.
void Window::FollowWishes() {
    if (!visible_)
        return;
    if (isCalledToFront.exchange(false))
        RaiseWindow(window_);
    const bool fullscreen = Screen::Fullscreen();
    if (std::exchange(fullscreen_, fullscreen) != fullscreen)
        FillScreen(fullscreen);
    const bool mayDim = Screen::SleepTimeout() != Screen::NeverSleep;
    if (std::exchange(mayDim_, mayDim) != mayDim)
        mayDim ? SDL_EnableScreenSaver() : SDL_DisableScreenSaver();
}

void Window::Show() {
    ScreenCapture::Write(*screen_);
    SeenFrames::End();
    if (!visible_)
        return;
    int width, height;
    SDL_GL_GetDrawableSize(window_, &width, &height);
    // Some drivers only look for the window's new size when it is bound and gets a viewport; else
    // what a larger window gained stays black.
    card_->SetFramebuffer(0);
    card_->SetViewport({0, 0, width, height});
    glBlitNamedFramebuffer(screen_->Framebuffer(nullptr), 0, 0, 0, screen_->Width(),
                           screen_->Height(), 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_LINEAR);
    // Elsewhere than on X11 this also spares drawing what nobody sees, on monitors of any rate.
    SDL_DisplayMode mode;
    const bool follows =
        !fixedTime_ && Time::TargetFrameRate() == 60 &&
        (!IsOnX11() || (SDL_GetWindowDisplayMode(window_, &mode) == 0 && mode.refresh_rate == 60));
    if (swapInterval_ != follows)
        SDL_GL_SetSwapInterval(swapInterval_ = follows);
    SDL_GL_SwapWindow(window_);
}

}  // namespace Engine
