// Draws all views once a frame, in a single pass over the nodes. Without a window it draws nothing.
#pragma once
#include "engine/render/Image.h"
#include "engine/scene/Program.h"

class Texture;
class View;
class Window;

class Renderer : public Room {
public:
    Renderer();
    ~Renderer() override;

    struct Figures {
        int drawCalls = 0, views = 0;
        double preparing = 0, drawing = 0; // milliseconds: recording, then sending to the graphics card
    };
    const Figures& figures() const { return last; } // figures of the last frame

    bool onlyOnce = false; // true: draws only views with Draws::Once, to save time while nobody looks
    bool usesCard = true;  // false: pictures are prepared but not drawn, so that a bench can time this alone

    void draw(double share) override;

private:
    friend class View;
    View& main();
    void drawPrepared();
    Image read(const Texture& texture);

    struct Picture;
    Window& window;
    std::vector<View*> views;
    std::unique_ptr<View> mainView;
    std::unique_ptr<Picture> picture; // buffers of the window's picture; null without a window
    Figures last;
};
