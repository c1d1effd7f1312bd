// The window on the screen, with access to the graphics card. A program without a window (tests, servers)
// still has a window size, so that views and layouts work.
#pragma once
#include "engine/core/Signal.h"
#include "engine/math/Vec2.h"
#include "engine/scene/Program.h"

constexpr Vec2i REFERENCE_SIZE{1920, 1080}; // the window shows at least this many units of the interface

class Window : public Room {
public:
    enum class Mode : uint8_t { Windowed, Maximised, FullScreen, ExclusiveFullScreen };

    Window();
    ~Window() override;
    bool isOpen() const { return context; }

    const std::string& title() const { return ownTitle; }
    void setTitle(std::string_view title);
    Mode mode() const { return shownMode; }
    void setMode(Mode mode);
    bool isBorderless() const { return borderless; }
    void setBorderless(bool borderless);

    Vec2i size() const { return pixels; }
    void setSize(Vec2i size);
    void setLargestSize(Vec2i size);
    Vec2i outerSize() const;  // including frame and title bar
    Vec2i screenSize() const; // size of the screen that the window is on
    bool hasFocus() const { return focus; }

    void setVsync(bool on);
    bool hasVsync() const { return vsync; }
    int frameCap() const { return cap; } // most frames a second; 0: no limit
    void setFrameCap(int frames) { cap = frames; }
    int framesPerSecond() const { return rate; } // measured during the last second

    Signal<> sizeChanged, focusLost, focusRegained;
    Signal<> closeAsked; // the player closes the window; if nothing is connected, the program quits

    std::string card() const; // name, maker and driver of the graphics card; empty without a window

    void events() override;
    void use();  // the graphics card now draws for this window
    void show(); // shows the finished frame; waits for vsync and the frame cap

private:
    struct Watch;
    void open();
    void wait();

    void *window = nullptr, *context = nullptr;
    std::unique_ptr<Watch> watch;
    std::string ownTitle = "Kolv";
    Mode shownMode = Mode::Windowed;
    Vec2i pixels = REFERENCE_SIZE;
    bool borderless = false, vsync = false, focus = true;
    int cap = 0, rate = 0, shown = 0;
    uint64_t lastShown = 0, secondBegan = 0; // ticks of SDL_GetPerformanceCounter
};
