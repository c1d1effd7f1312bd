// Draws the tree once a frame: every view from one pass over the nodes. Without a window it only tells that
// it would.
#pragma once
#include "engine/core/Signal.h"
#include "engine/render/Image.h"
#include "engine/scene/Program.h"

class Texture;
class View;
class Window;

class Renderer : public Room {
public:
    Renderer();
    ~Renderer() override;

    Signal<> beforeDraw; // the last moment to change the picture

    struct Figures {
        int drawCalls = 0, views = 0;
        double preparing = 0, drawing = 0; // milliseconds: our own work, and handing it to the card
    };
    const Figures& figures() const { return last; } // of the last picture

    bool onlyOnce = false; // passes over views that are drawn always: nobody looks at them just now

    void draw(double share) override;

private:
    friend class View;
    View& main();
    Image read(const Texture& texture);

    struct Picture;
    Window& window;
    std::vector<View*> views;
    std::unique_ptr<View> mainView;
    std::unique_ptr<Picture> picture; // what it works with, once there is a window
    Figures last;
};
