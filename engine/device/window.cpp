#include "engine/device/window.h"

namespace {
struct State {
    SDL_Window* handle = nullptr;
    Vector2 margin;
};
PerRun<State> window;
}  // namespace

SDL_Window* Window::Handle() { return window->handle; }
Vector2 Window::Margin() { return window->margin; }
