/*
 * Opens an SDL window with an OpenGL 3.3 context and carries its events, modes and frame timing.
 * Window events are first noted as flags by Watch; `events` later turns them into changed fields
 * and signals, so listeners run at a known point of the frame. `show` presents a finished frame,
 * waits for the frame cap and counts frames. Without a window, setters still keep their values
 * where a getter reports them, and the size can change as usual.
 */
#include "engine/render/Window.h"
#include <SDL.h>
#include <atomic>
#include <ctime>
#include <dlfcn.h>
#include <epoxy/gl.h>
#include <pthread.h>

namespace {
SDL_Window* sdl(void* window) { return static_cast<SDL_Window*>(window); }
// Atomic because mutexes may be destroyed on any thread while `open` sets it.
std::atomic<bool> drawsInSoftware;
} // namespace

// Replaces the system's function. Mesa's software renderer (22.3) frees the fence of a finished picture while
// one of its threads may still unlock the fence's mutex. That thread then writes into freed memory. So while
// this renderer draws, a mutex is only destroyed once nobody holds it.
extern "C" int pthread_mutex_destroy(pthread_mutex_t* mutex) noexcept {
    // RTLD_NEXT finds the system's function behind this one; a plain call would come back here.
    static const auto destroy =
        reinterpret_cast<int (*)(pthread_mutex_t*)>(dlsym(RTLD_NEXT, "pthread_mutex_destroy"));
    if (!drawsInSoftware) return destroy(mutex);
    timespec latest{};
    clock_gettime(CLOCK_REALTIME, &latest);
    // The lock takes a point in time, not a duration, so this waits for one second at most. After
    // that the mutex is destroyed in any case.
    ++latest.tv_sec;
    if (pthread_mutex_timedlock(mutex, &latest) == 0) pthread_mutex_unlock(mutex);
    return destroy(mutex);
}

// Notes window events as they arrive, as Devices empties the event queue.
struct Window::Watch {
    uint32_t number;
    bool resized = false, lost = false, regained = false, close = false;

    // SDL keeps this pointer until the destructor removes it, so a Watch must not move; Window
    // holds it by unique_ptr.
    explicit Watch(uint32_t number) : number(number) { SDL_AddEventWatch(&Watch::see, this); }
    ~Watch() { SDL_DelEventWatch(&Watch::see, this); }

    static int see(void* self, SDL_Event* event) {
        auto& watch = *static_cast<Watch*>(self);
        // Tested before the window's number, as a quit event belongs to no window.
        if (event->type == SDL_QUIT) watch.close = true;
        if (event->type != SDL_WINDOWEVENT || event->window.windowID != watch.number) return 0;
        switch (event->window.event) {
        case SDL_WINDOWEVENT_SIZE_CHANGED: watch.resized = true; break;
        // The later event cancels the earlier one. If focus is lost and regained between two calls
        // of `events`, no signal is sent.
        case SDL_WINDOWEVENT_FOCUS_LOST: watch.lost = true, watch.regained = false; break;
        case SDL_WINDOWEVENT_FOCUS_GAINED: watch.regained = true, watch.lost = false; break;
        }
        return 0;
    }
};

Window::Window() {
    auto& program = *Program::current;
    if (!program.settings.window) return;
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) == 0) open();
    // The context is made last, so without it some step has failed, whichever it was.
    if (!context) program.log.error(std::string("no window: ") + SDL_GetError());
}

// The first size that fits on the screen: REFERENCE_SIZE or 3/4, 1/2 or 1/4 of it.
static Vec2i usualSize() {
    SDL_Rect room{};
    SDL_GetDisplayUsableBounds(0, &room);
    Vec2i size = REFERENCE_SIZE;
    // With 1366 x 728 free, 1920 x 1080 and 1440 x 810 are too large, so 960 x 540 is chosen. The
    // last size, a quarter, is taken without a test.
    for (int part = 4; part > 1 && (size.x > room.w || size.y > room.h); --part)
        size = REFERENCE_SIZE * (part - 1) / 4;
    return size;
}

void Window::open() {
    // SDL reads these attributes when it creates the window and the context, so they must be set
    // first.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    pixels = usualSize();
    window = SDL_CreateWindow(ownTitle.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, pixels.x,
                              pixels.y, SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_HIDDEN);
    if (window) context = SDL_GL_CreateContext(sdl(window));
    if (!context) return;
    // Creating the context also made it current, which `card` needs. Its text starts with the
    // renderer's name.
    drawsInSoftware = card().starts_with("llvmpipe");
    // The system may have given the window another size than asked for.
    SDL_GetWindowSize(sdl(window), &pixels.x, &pixels.y);
    SDL_GL_SetSwapInterval(0);
    watch = std::make_unique<Watch>(SDL_GetWindowID(sdl(window)));
}

Window::~Window() {
    // The watch goes first, so that no event reaches it during the teardown; the context goes
    // before its window.
    watch.reset();
    if (context) SDL_GL_DeleteContext(context);
    if (window) SDL_DestroyWindow(sdl(window));
    if (Program::current->settings.window) SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::events() {
    if (!watch) return;
    // Collects new events, which calls `Watch::see`, but leaves them in the queue.
    SDL_PumpEvents();
    if (std::exchange(watch->resized, false)) {
        Vec2i before = pixels;
        SDL_GetWindowSize(sdl(window), &pixels.x, &pixels.y);
        auto flags = SDL_GetWindowFlags(sdl(window));
        // The player can maximise or restore the window without `setMode`. In full screen, the
        // mode stays as it was set.
        if (!(flags & SDL_WINDOW_FULLSCREEN))
            shownMode = flags & SDL_WINDOW_MAXIMIZED ? Mode::Maximised : Mode::Windowed;
        if (pixels != before) sizeChanged();
    }
    // The inner exchange lets the signal through only if the focus really changes.
    if (std::exchange(watch->lost, false) && std::exchange(focus, false)) focusLost();
    if (std::exchange(watch->regained, false) && !std::exchange(focus, true)) focusRegained();
    if (std::exchange(watch->close, false)) {
        if (closeAsked.empty()) Program::current->quit();
        closeAsked();
    }
}

void Window::setTitle(std::string_view title) {
    ownTitle = title;
    if (window) SDL_SetWindowTitle(sdl(window), ownTitle.c_str());
}

void Window::setMode(Mode mode) {
    shownMode = mode;
    if (!window) return;
    SDL_DisplayMode screen{};
    // The index is negative if SDL can't tell the screen; the first screen is used then.
    if (SDL_GetDesktopDisplayMode(std::max(0, SDL_GetWindowDisplayIndex(sdl(window))), &screen) == 0)
        SDL_SetWindowDisplayMode(sdl(window), &screen); // keep the screen's own resolution
    bool isFull = mode == Mode::FullScreen || mode == Mode::ExclusiveFullScreen;
    if (isFull && SDL_GetWindowFlags(sdl(window)) & SDL_WINDOW_HIDDEN) {
        // Without a window manager, the game itself has to make the window fill the screen.
        SDL_SetWindowPosition(sdl(window), 0, 0);
        SDL_SetWindowSize(sdl(window), screen.w, screen.h);
    }
    SDL_SetWindowFullscreen(sdl(window), mode == Mode::FullScreen            ? SDL_WINDOW_FULLSCREEN_DESKTOP
                                         : mode == Mode::ExclusiveFullScreen ? SDL_WINDOW_FULLSCREEN
                                                                             : 0);
    if (mode == Mode::Windowed) {
        SDL_RestoreWindow(sdl(window));
        Vec2i now;
        SDL_GetWindowSize(sdl(window), &now.x, &now.y);
        // A window that still covers the whole screen after leaving full screen gets a usual size
        // instead.
        if (now.x >= screen.w && now.y >= screen.h) setSize(usualSize());
    }
    if (mode == Mode::Maximised) SDL_MaximizeWindow(sdl(window));
}

void Window::setBorderless(bool value) {
    borderless = value;
    if (window) SDL_SetWindowBordered(sdl(window), SDL_bool(!value));
}

void Window::setSize(Vec2i size) {
    size = size.max({1, 1});
    if (window) return SDL_SetWindowSize(sdl(window), size.x, size.y); // an event reports the new size
    // Without a window no event will come, so the size changes and is reported here.
    if (std::exchange(pixels, size) != size) sizeChanged();
}
void Window::setLargestSize(Vec2i size) {
    if (window) SDL_SetWindowMaximumSize(sdl(window), size.x, size.y);
}

Vec2i Window::outerSize() const {
    int top = 0, left = 0, bottom = 0, right = 0;
    if (window) SDL_GetWindowBordersSize(sdl(window), &top, &left, &bottom, &right);
    return pixels + Vec2i(left + right, top + bottom);
}
Vec2i Window::screenSize() const {
    SDL_Rect screen{0, 0, REFERENCE_SIZE.x, REFERENCE_SIZE.y};
    if (window) SDL_GetDisplayBounds(std::max(0, SDL_GetWindowDisplayIndex(sdl(window))), &screen);
    return {screen.w, screen.h};
}

void Window::setVsync(bool on) {
    vsync = on;
    if (!context) return;
    // The swap interval belongs to the current context, so this one must be current first.
    use();
    SDL_GL_SetSwapInterval(on);
}

// Needs the context to be current. `open` relies on the renderer's name coming first.
std::string Window::card() const {
    if (!context) return "";
    auto text = [](GLenum name) { return std::string(reinterpret_cast<const char*>(glGetString(name))); };
    return text(GL_RENDERER) + " " + text(GL_VENDOR) + " (API: " + text(GL_VERSION) + ")";
}

void Window::use() {
    // Switching contexts can be slow, so it is left out if this one is already current.
    if (SDL_GL_GetCurrentContext() != context) SDL_GL_MakeCurrent(sdl(window), context);
}

void Window::show() {
    SDL_GL_SwapWindow(sdl(window));
    if (SDL_GetWindowFlags(sdl(window)) & SDL_WINDOW_HIDDEN)
        SDL_ShowWindow(sdl(window)); // shown with its first picture, so that players see no empty window
    wait();
    ++shown;
    uint64_t now = SDL_GetPerformanceCounter(), second = SDL_GetPerformanceFrequency();
    // The rate changes once at least a second has passed; until then, frames are just counted.
    if (now - secondBegan < second) return;
    rate = std::exchange(shown, 0);
    secondBegan = now;
}

// Waits for the next frame. It sleeps for most of the time and then watches the clock, as sleep isn't exact.
void Window::wait() {
    uint64_t second = SDL_GetPerformanceFrequency(), now = SDL_GetPerformanceCounter();
    if (cap > 0) {
        uint64_t due = lastShown + second / uint64_t(cap);
        // Sleeps if more than 2 ms remain, and 1 ms less than that: with 10 ms left it sleeps 9
        // and spends the rest in the loop below. The limit also keeps the subtraction from going
        // below 0.
        if (due > now + second / 500) SDL_Delay(uint32_t((due - now) * 1000 / second - 1));
        while ((now = SDL_GetPerformanceCounter()) < due) {
        }
    }
    // Counts from the actual time, not from `due`, so a late frame isn't followed by a rush of
    // short ones.
    lastShown = now;
}
