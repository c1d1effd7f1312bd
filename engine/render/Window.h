// The window on the screen, and the way to the graphics card. A program without one (tests, servers) has its
// size all the same, so that views and layouts work there too.
#pragma once
#include "engine/core/Signal.h"
#include "engine/math/Vec2.h"
#include "engine/scene/Program.h"

constexpr Vec2i REFERENCE_SIZE{1920, 1080}; // every picture shows at least this much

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
    Vec2i outerSize() const;  // with its frame and title
    Vec2i screenSize() const; // of the screen that it is on
    bool hasFocus() const { return focus; }

    void setVsync(bool on);
    bool hasVsync() const { return vsync; }
    int frameCap() const { return cap; } // most pictures a second; 0: as many as it can
    void setFrameCap(int frames) { cap = frames; }
    int framesPerSecond() const { return rate; } // those shown in the last second

    Signal<> sizeChanged, focusLost, focusRegained;
    Signal<> closeAsked; // by the player; quits where nobody listens

    std::string card() const; // the graphics card, its maker and interface; empty without a window

    void events() override;
    void use();  // the card draws for this window from here on
    void show(); // the finished picture; waits for vsync and the frame cap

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
    uint64_t lastShown = 0, secondBegan = 0; // by the machine's own counter
};
