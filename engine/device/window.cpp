/*
 * Opens the SDL window and translates what SDL reports into calls of Screen, InputFeed and
 * Application. Each PollEvents first settles sleep and typing, then hands the waiting events to
 * OnEvent, and lastly lets the application quit. FitPicture recomputes the picture's size and
 * margin whenever the window changes, and the conversion of mouse and finger positions relies on
 * these numbers. Positions come in as shares of the window from its upper left and go out as
 * picture pixels from the lower left.
 */
#include "engine/device/window.h"

#include <SDL.h>

#include "engine/device/application.h"
#include "engine/device/screen.h"
#include "engine/drawing/drawing.h"
#include "engine/input/input.h"

namespace {
constexpr float LargestShareOfDisplay = 0.9f;
constexpr float LowestDpi = 50, HighestDpi = 800;  // beyond them a display's word on its size is wrong

// Keys outside the runs of letters and digits. Left and right modifiers share one key, and the
// back button of a phone counts as Escape.
constexpr std::pair<SDL_Keycode, EKey> NamedKeys[] = {
    {SDLK_RETURN, EKey::Return},  {SDLK_KP_ENTER, EKey::KeypadEnter},
    {SDLK_SPACE, EKey::Space},    {SDLK_ESCAPE, EKey::Escape},
    {SDLK_AC_BACK, EKey::Escape}, {SDLK_BACKSPACE, EKey::Backspace},
    {SDLK_DELETE, EKey::Delete},  {SDLK_TAB, EKey::Tab},
    {SDLK_LEFT, EKey::Left},      {SDLK_RIGHT, EKey::Right},
    {SDLK_UP, EKey::Up},          {SDLK_DOWN, EKey::Down},
    {SDLK_HOME, EKey::Home},      {SDLK_END, EKey::End},
    {SDLK_LSHIFT, EKey::Shift},   {SDLK_RSHIFT, EKey::Shift},
    {SDLK_LCTRL, EKey::Control},  {SDLK_RCTRL, EKey::Control},
    {SDLK_LALT, EKey::Alt},       {SDLK_RALT, EKey::Alt},
};

struct State {
    SDL_Window* handle = nullptr;
    Vector2 shape;           // of the picture, at any scale
    Vector2 points, pixels;  // the window's size as the mouse counts it, and as it is painted
    Vector2 margin;
    float dpi = 0;
    bool isTyping = false;
};
PerRun<State> window;

Vector2 ToVector(int x, int y) { return {static_cast<float>(x), static_cast<float>(y)}; }

// The largest size of the picture's shape inside the room: 1920 × 1080 in 1600 × 1200 is scaled by
// 0.833 to 1600 × 900. Neither side falls below 1.
Vector2 FitInto(Vector2 room) {
    const Vector2 size = window->shape * std::min(room.x / window->shape.x, room.y / window->shape.y);
    return {std::max(std::round(size.x), 1.f), std::max(std::round(size.y), 1.f)};
}

// At least 1 × 1, since the mouse position is divided by the result.
Vector2 SizeBy(void (*ask)(SDL_Window*, int*, int*)) {
    int width = 0, height = 0;
    ask(window->handle, &width, &height);
    return ToVector(std::max(width, 1), std::max(height, 1));
}

float DisplayDpi() {
    float dpi = 0;
    SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(window->handle), &dpi, nullptr, nullptr);
    // 0 stands for unknown here; Screen::Set turns it into its usual dpi.
    return dpi >= LowestDpi && dpi <= HighestDpi ? dpi : 0;
}

// Has to run after every change of size or display. The sizes in points and pixels are read first,
// because the margin is what the picture leaves of the pixels: 1600 × 1200 with a picture of 1600
// × 900 gives a margin of 0 and 150. A dpi given to Open goes before that of the display.
void FitPicture() {
    window->points = SizeBy(SDL_GetWindowSize);
    window->pixels = SizeBy(SDL_GL_GetDrawableSize);
    const Vector2 size = FitInto(window->pixels), rest = window->pixels - size;
    window->margin = {std::floor(rest.x / 2), std::floor(rest.y / 2)};
    Screen::Set(RoundToInt(size.x), RoundToInt(size.y), window->dpi > 0 ? window->dpi : DisplayDpi());
    Drawing::PaintAnew();
}

// From shares of the window, counted from its upper left.
Vector2 OnScreen(Vector2 share) {
    // With that margin of 150, the share (0.5, 0.25) of 1600 × 1200 is (800, 300) in the window
    // and (800, 150) in the picture, which gives (800, 750) from the bottom. A point on the margin
    // comes out beyond the picture's edges.
    const Vector2 inPicture = share * window->pixels - window->margin;
    return {inPicture.x, Screen::Size().y - inPicture.y};
}

// SDL counts the mouse in points, of which a high-dpi window has fewer than pixels. Dividing by
// the points gives a share that OnScreen can scale.
Vector2 MouseOnScreen(int x, int y) { return OnScreen(ToVector(x, y) * Vector2{1 / window->points.x, 1 / window->points.y}); }

// SDL numbers letters and digits in unbroken runs, so C is A plus 2. EKey must list them in the
// same order. A key that isn't known gives None.
EKey KeyOf(SDL_Keycode code) {
    const auto after = [](EKey first, int steps) { return static_cast<EKey>(static_cast<int>(first) + steps); };
    if (code >= SDLK_a && code <= SDLK_z) return after(EKey::A, code - SDLK_a);
    if (code >= SDLK_0 && code <= SDLK_9) return after(EKey::Digit0, code - SDLK_0);
    const auto named = std::ranges::find(NamedKeys, code, &std::pair<SDL_Keycode, EKey>::first);
    return named == std::end(NamedKeys) ? EKey::None : named->second;
}

// SDL keeps it awake from its start on, and asks the system each time.
void LetScreenSleep(bool maySleep) {
    if (maySleep == (SDL_IsScreenSaverEnabled() == SDL_TRUE)) return;
    if (maySleep) {
        SDL_EnableScreenSaver();
    } else {
        SDL_DisableScreenSaver();
    }
}

void OnWindowEvent(const SDL_WindowEvent& event) {
    switch (event.event) {
        case SDL_WINDOWEVENT_SIZE_CHANGED:
        case SDL_WINDOWEVENT_DISPLAY_CHANGED: return FitPicture();
        case SDL_WINDOWEVENT_EXPOSED:
            Drawing::PaintAnew();
            if (Application::IsPaused()) Drawing::DrawFrame();  // no frame will
            return;
        case SDL_WINDOWEVENT_MINIMIZED:
        case SDL_WINDOWEVENT_FOCUS_LOST: return Application::SetPaused(true);
        case SDL_WINDOWEVENT_RESTORED:
        case SDL_WINDOWEVENT_FOCUS_GAINED: return Application::SetPaused(false);
    }
}

void OnFinger(const SDL_TouchFingerEvent& event) {
    const SDL_TouchDeviceType type = SDL_GetTouchDeviceType(event.touchId);
    if (type == SDL_TOUCH_DEVICE_INDIRECT_ABSOLUTE || type == SDL_TOUCH_DEVICE_INDIRECT_RELATIVE) return;  // a touchpad
    const Vector2 position = OnScreen({event.x, event.y});
    if (event.type == SDL_FINGERDOWN) return InputFeed::FingerDown(event.fingerId, position);
    // Lifting a finger brings a position too, so the finger is moved there before it goes up.
    InputFeed::FingerMove(event.fingerId, position);
    if (event.type == SDL_FINGERUP) InputFeed::FingerUp(event.fingerId);
}

void OnMouseButton(const SDL_MouseButtonEvent& event) {
    if (event.button == SDL_BUTTON_LEFT) InputFeed::MouseButton(event.state == SDL_PRESSED, MouseOnScreen(event.x, event.y));
}

void OnEvent(const SDL_Event& event) {
    // These are handled even during a pause, for the end of the pause arrives among them.
    switch (event.type) {
        case SDL_QUIT:
        case SDL_APP_TERMINATING: return Application::Quit();
        case SDL_APP_WILLENTERBACKGROUND: return Application::SetPaused(true);
        case SDL_APP_DIDENTERFOREGROUND: return Application::SetPaused(false);
        case SDL_WINDOWEVENT: return OnWindowEvent(event.window);
    }
    if (Application::IsPaused()) return;  // or it would all arrive at once afterwards
    switch (event.type) {
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP: return OnFinger(event.tfinger);
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP: return OnMouseButton(event.button);
        case SDL_MOUSEMOTION: return InputFeed::MouseMove(MouseOnScreen(event.motion.x, event.motion.y));
        case SDL_MOUSEWHEEL: return InputFeed::Wheel(event.wheel.preciseY);
        case SDL_KEYDOWN:
        case SDL_KEYUP: return InputFeed::Key(KeyOf(event.key.keysym.sym), event.type == SDL_KEYDOWN);
        case SDL_TEXTINPUT: return InputFeed::Text(event.text.text);
    }
}

// Keeps SDL's text input in step with Input. isTyping remembers the last call: if typing was on
// then and SDL's input is now off, the player closed the keyboard and Input has to be told.
// Without that memory, a request made since the last call would look just the same and be
// cancelled at once.
void FollowTyping() {
    const bool isActive = SDL_IsTextInputActive() == SDL_TRUE;
    if (window->isTyping && !isActive) Input::SetTyping(false);  // the keyboard's own key has put it away
    // Read anew after the line above, or a keyboard just put away would be opened again.
    window->isTyping = Input::IsTyping();
    if (window->isTyping && !isActive) SDL_StartTextInput();
    if (!window->isTyping && isActive) SDL_StopTextInput();
}
}  // namespace

bool Window::HasDisplay() {
    const auto isSet = [](const char* name) { return SDL_getenv(name) && *SDL_getenv(name); };
    const bool isLinux = std::string_view(SDL_GetPlatform()) == "Linux";
    const bool isDriverChosen = isSet("SDL_VIDEODRIVER");
    // Decided before SDL is started: on Linux one of these variables has to name a display or a
    // driver.
    if (isLinux && !isDriverChosen && !isSet("DISPLAY") && !isSet("WAYLAND_DISPLAY")) return false;
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    // An offscreen or dummy driver counts as a display only if somebody asked for a driver by the
    // variable.
    return isDriverChosen || (driver != "offscreen" && driver != "dummy");  // what SDL falls back on
}

bool Window::Open(const std::string& title, float dpi) {
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // or each finger would count twice
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    // Taken before FitPicture replaces Screen's size with that of the picture. From here on the
    // shape stays fixed.
    window->shape = Screen::PlayablePart(Screen::Size());
    window->dpi = dpi;
    Vector2 size = Screen::Size();
    if (SDL_Rect room; SDL_GetDisplayUsableBounds(0, &room) == 0) {
        const Vector2 largest = ToVector(room.w, room.h) * LargestShareOfDisplay;
        // The 1 keeps it from growing. 1920 × 1080 on a usable 1366 × 768 is scaled by 0.64, to
        // 1229 × 691.
        size = size * std::min({1.f, largest.x / size.x, largest.y / size.y});
    }
    window->handle = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, RoundToInt(size.x),
                                      RoundToInt(size.y), SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!window->handle) {
        Log::Warning("could not open a window: ", SDL_GetError());
        return false;
    }
    // The system may grant another size than the one asked for, so the real one is measured.
    FitPicture();
    return true;
}

void Window::PollEvents() {
    LetScreenSleep(Application::IsPaused() || Screen::MaySleep());
    FollowTyping();
    for (SDL_Event event; SDL_PollEvent(&event);) OnEvent(event);
    Application::QuitIfAsked();
}

// Given no place for the event, SDL leaves it in the queue, where the next PollEvents finds it.
void Window::WaitForEvent() { SDL_WaitEvent(nullptr); }

SDL_Window* Window::Handle() { return window->handle; }
Vector2 Window::Margin() { return window->margin; }
