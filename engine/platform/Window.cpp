/*
 * Opens an SDL window with an OpenGL 3.3 context, turns SDL's events into the engine's input
 * events and shows finished frames at an even pace. Window::Open tries SDL's own choice of driver
 * first and an unseen one after that; ReadEvents and Show do nothing until it has succeeded. They
 * share one State, which Close resets so that a window can be opened again. Positions are
 * converted on the way in, because SDL counts y downwards and the engine upwards.
 */
#include "engine/platform/Window.h"

#include <SDL.h>
#include <dlfcn.h>
#include <link.h>

#include <algorithm>
#include <chrono>
#include <thread>
#include <vector>

#include "engine/Engine.h"
#include "engine/base/Log.h"
#include "engine/input/InputEvent.h"
#include "engine/platform/WindowKeys.h"
#include "engine/render/Graphics.h"

namespace engine {

namespace {
constexpr double shortestFrame = 1.0 / 60;  ///< s; faster frames only heat the machine

struct State {
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    std::chrono::steady_clock::time_point lastShown;
    std::vector<SDL_FingerID> fingers;  ///< place in the list + 1 is the number that Input gets
    bool isMouseDown = false;
};
State open;

// Window units and pixels differ on dense screens. With a window of 800 x 600 and 1600 x 1200
// pixels, the point (400, 0) becomes (800, 1199).
Vector2 FromWindow(int x, int y) {
    Vector2 pixels = Window::Size();
    int width = 1, height = 1;
    SDL_GetWindowSize(open.window, &width, &height);
    return {float(x) * pixels.x / float(width), pixels.y - 1 - float(y) * pixels.y / float(height)};
}

// Gives a finger the same number for as long as it is down, and reuses places marked -1. Fingers A
// and B get 1 and 2; when A lifts, the next one gets 1 while B stays 2. Number 0 is left for the
// mouse.
int NumberOf(SDL_FingerID finger) {
    for (size_t i = 0; i < open.fingers.size(); ++i)
        if (open.fingers[i] == finger) return int(i) + 1;
    auto free = std::find(open.fingers.begin(), open.fingers.end(), -1);
    if (free == open.fingers.end()) free = open.fingers.insert(free, -1);
    *free = finger;
    return int(free - open.fingers.begin()) + 1;
}

void ReadTouch(const SDL_TouchFingerEvent& touch) {
    Vector2 size = Window::Size();
    TouchPhase phase = touch.type == SDL_FINGERDOWN ? TouchPhase::Began
                       : touch.type == SDL_FINGERUP ? TouchPhase::Ended
                                                    : TouchPhase::Moved;
    int number = NumberOf(touch.fingerId);
    // SDL gives fingers as fractions of the window: (0.25, 0.2) in 1000 x 500 pixels becomes (250,
    // 400).
    Input::Inject(InputEvent::OfTouch(number, phase, {touch.x * size.x, (1 - touch.y) * size.y}));
    // The place is marked free, not erased, since erasing would shift the numbers of the fingers
    // after it.
    if (phase == TouchPhase::Ended) open.fingers[size_t(number) - 1] = -1;
}

void ReadButton(const SDL_MouseButtonEvent& button) {
    // SDL can also report a touch as a mouse event; taking both would count it twice.
    if (button.which == SDL_TOUCH_MOUSEID || button.button != SDL_BUTTON_LEFT) return;
    open.isMouseDown = button.type == SDL_MOUSEBUTTONDOWN;
    Vector2 at = FromWindow(button.x, button.y);
    Input::Inject(InputEvent::OfPointer(at));
    // The left button acts as a touch with number 0, so code that handles touches works with a
    // mouse too.
    Input::Inject(InputEvent::OfTouch(0, open.isMouseDown ? TouchPhase::Began : TouchPhase::Ended, at));
}

void ReadMotion(const SDL_MouseMotionEvent& motion) {
    if (motion.which == SDL_TOUCH_MOUSEID) return;
    Vector2 at = FromWindow(motion.x, motion.y);
    Input::Inject(InputEvent::OfPointer(at));
    if (open.isMouseDown) Input::Inject(InputEvent::OfTouch(0, TouchPhase::Moved, at));
}

void ReadWindowEvent(const SDL_WindowEvent& event) {
    if (event.event == SDL_WINDOWEVENT_SIZE_CHANGED) {
        // Asked anew, because the event's own numbers are in window units and the graphics need
        // pixels.
        Vector2 size = Window::Size();
        Graphics::SetScreenSize(int(size.x), int(size.y));
    }
    if (event.event == SDL_WINDOWEVENT_FOCUS_GAINED) Input::Inject(InputEvent::OfFocus(true));
    if (event.event == SDL_WINDOWEVENT_FOCUS_LOST) {
        // The release may go to another window and never arrive here; later motion would then
        // still count as a drag.
        open.isMouseDown = false;
        Input::Inject(InputEvent::OfFocus(false));
    }
}

void Read(const SDL_Event& event) {
    switch (event.type) {
        case SDL_QUIT: Engine::Quit(); break;
        case SDL_WINDOWEVENT: ReadWindowEvent(event.window); break;
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            // A key held down sends repeats; only the first press and the release are passed on.
            if (Key key = KeyOf(event.key.keysym.sym); key != Key::None && !event.key.repeat)
                Input::Inject(InputEvent::OfKey(key, event.type == SDL_KEYDOWN));
            break;
        case SDL_TEXTINPUT: Input::Inject(InputEvent::OfText(event.text.text)); break;
        case SDL_TEXTEDITING: Input::Inject(InputEvent::OfComposing(event.edit.text)); break;
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP: ReadButton(event.button); break;
        case SDL_MOUSEMOTION: ReadMotion(event.motion); break;
        case SDL_MOUSEWHEEL: Input::Inject(InputEvent::OfWheel({event.wheel.preciseX, event.wheel.preciseY})); break;
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP: ReadTouch(event.tfinger); break;
        default: break;
    }
}

/// Drivers that are unloaded with the window forget what they had allocated, and take their time to load again.
void KeepDriversLoaded() {
    std::vector<std::string> modules;
    auto note = [](dl_phdr_info* module, size_t, void* list) {
        // The main program is listed with an empty name and needs no keeping.
        if (*module->dlpi_name) static_cast<std::vector<std::string>*>(list)->push_back(module->dlpi_name);
        return 0;
    };
    dl_iterate_phdr(note, &modules);
    // RTLD_NOLOAD touches only what is loaded already, and RTLD_NODELETE makes it stay when SDL
    // lets go of it.
    for (const std::string& module : modules) dlopen(module.c_str(), RTLD_LAZY | RTLD_NOLOAD | RTLD_NODELETE);
}

/// SDL may have chosen a driver that shows nothing.
bool HasScreen() {
    std::string_view driver = SDL_GetCurrentVideoDriver();
    return driver != "offscreen" && driver != "dummy" && driver != "evdev";
}

// Order matters: the driver hint has to be set before SDL's video part starts, and the GL
// attributes before the window is created, as SDL reads them at those moments.
bool OpenWith(const char* driver, const std::string& title, int width, int height, int samples) {
    if (driver) SDL_SetHint(SDL_HINT_VIDEODRIVER, driver);
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GL_SetAttribute(SDL_GL_DOUBLEBUFFER, 1);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
    SDL_GL_SetAttribute(SDL_GL_MULTISAMPLEBUFFERS, samples > 1);
    SDL_GL_SetAttribute(SDL_GL_MULTISAMPLESAMPLES, samples > 1 ? samples : 0);
    SDL_Rect screen;  // without its bars
    // Shrinks the window to the usable part of the screen. Without a screen the size asked for is
    // kept.
    if (HasScreen() && SDL_GetDisplayUsableBounds(0, &screen) == 0)
        width = std::min(width, screen.w), height = std::min(height, screen.h);
    open.window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                                   SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE);
    open.context = open.window ? SDL_GL_CreateContext(open.window) : nullptr;
    if (open.context) {
        KeepDriversLoaded();
        return true;
    }
    // Also shuts down SDL's video part, so that the next attempt can start it with another driver.
    Window::Close();
    return false;
}
}  // namespace

bool Window::Open(const std::string& title, int width, int height, bool isHeadless, int samples) {
    if (open.window) return true;
    bool isOpen = !isHeadless && OpenWith(nullptr, title, width, height, samples);
    // Covers two cases: no window came up, or SDL itself chose a driver that shows nothing. In the
    // second the window is kept and the attempt below is skipped.
    if (!isHeadless && (!isOpen || !HasScreen()))
        Log::TellPlayer("there is no screen to open a window on: the game runs unseen");
    if (!isOpen) isOpen = OpenWith("offscreen", title, width, height, samples);
    if (!isOpen) return false;
    SDL_GL_SetSwapInterval(1);
    Vector2 size = Size();
    Graphics::SetScreenSize(int(size.x), int(size.y));
    return true;
}

// Takes down the context before its window and the window before the video part. Each step checks
// for itself, so this also cleans up after a half-finished OpenWith.
void Window::Close() {
    if (open.context) SDL_GL_DeleteContext(open.context);
    if (open.window) SDL_DestroyWindow(open.window);
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_QuitSubSystem(SDL_INIT_VIDEO);
    open = {};
}

bool Window::IsOpen() { return open.window != nullptr; }

Vector2 Window::Size() {
    if (!open.window) return Graphics::ScreenSize();
    int width = 1, height = 1;
    SDL_GL_GetDrawableSize(open.window, &width, &height);
    // At least one pixel each way, even when SDL reports 0.
    return {float(std::max(width, 1)), float(std::max(height, 1))};
}

void Window::ShowTextInput(bool isOn, Rect at) {
    if (!open.window) return;
    if (!isOn) return SDL_StopTextInput();
    // SDL wants the upper edge, counted from the top: at a height of 600, a top at 100 becomes
    // 500.
    SDL_Rect area{int(at.x), int(Size().y - at.Top()), int(at.width), int(at.height)};
    SDL_SetTextInputRect(&area);
    SDL_StartTextInput();
}

std::string Window::Clipboard() {
    char* text = open.window ? SDL_GetClipboardText() : nullptr;
    std::string copy = text ? text : "";
    // The text from SDL belongs to the caller. SDL_free accepts null, so the case without a window
    // needs no check.
    SDL_free(text);
    return copy;
}
void Window::SetClipboard(const std::string& text) {
    if (open.window) SDL_SetClipboardText(text.c_str());
}

void Window::ReadEvents() {
    if (!open.window) return;
    SDL_Event event;
    while (SDL_PollEvent(&event)) Read(event);
}

void Window::Show() {
    if (!open.window) return;
    SDL_GL_SwapWindow(open.window);
    using namespace std::chrono;
    auto due = open.lastShown + duration_cast<steady_clock::duration>(duration<double>(shortestFrame));
    auto now = steady_clock::now();
    // Keeps to the beat; after a long frame a new one starts.
    if (now < due) std::this_thread::sleep_until(due);
    // Counts a frame as on time if it is up to 2 ms late. Say the last one was at 0 ms, so this
    // one is due at 16.7: ready at 10 or at 18, it is noted as 16.7 and the next is due at 33.3.
    // Ready at 30, it is noted as 30 and the next is due at 46.7, so lost time isn't made up by a
    // burst of short frames.
    open.lastShown = now < due + milliseconds(2) ? due : now;
}

}  // namespace engine
