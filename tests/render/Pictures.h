// A program that draws without a screen, and the reference pictures that its results are compared with.
#pragma once
#include "engine/render/Camera.h"
#include "engine/render/Canvas.h"
#include "engine/render/Drawn.h"
#include "engine/render/Layer.h"
#include "engine/render/Renderer.h"
#include "engine/render/View.h"
#include "engine/render/Window.h"
#include "tests/Game.h"
#include <cstdlib>

class Drawing : public Program {
public:
    explicit Drawing(Vec2i size = {320, 180})
        : Program({.files = Files::besideProgram("kolv-tests"), .window = true, .seed = 1}) {
        log.listen([this](Log::Level level, std::string_view line) {
            if (level == Log::Level::Error) errors.emplace_back(line);
        });
        View::main().setSize(size, Vec2(size)); // one unit is one pixel, whatever the size of the window
    }
    ~Drawing() {
        for (auto& line : errors) FAIL_CHECK("not expected: " << line);
    }
    Image picture() {
        frame(0);
        return View::main().image();
    }
    std::vector<std::string> errors;
};

// True if the picture is that of tests/render/NAME.png. Graphics cards round slanting edges differently, so a
// few pixels may have the colour of a neighbour. A picture that differs is written into build/check/logs.
// Look at it, and copy it here if it shows what you wanted.
inline bool looksLike(const Image& drawn, const std::string& name) {
    auto& files = Program::current->settings.files;
    auto png = files.game.readBytes("tests/render/" + name + ".png");
    Image wanted = png ? Image::fromPng(*png).value_or(Image()) : Image();
    auto differ = [&](int x, int y, int wantedX, int wantedY) {
        Colour d = drawn.pixel(x, y) - wanted.pixel(wantedX, wantedY);
        return std::max({std::abs(d.r), std::abs(d.g), std::abs(d.b), std::abs(d.a)}) > 0.03;
    };
    int beside = 0, wrong = 0;
    for (int y = 0; y < drawn.height(); ++y)
        for (int x = 0; x < drawn.width(); ++x) {
            if (!differ(x, y, x, y)) continue;
            bool near = false;
            for (int i = 0; i < 9; ++i) near |= !differ(x, y, x + i % 3 - 1, y + i / 3 - 1);
            ++(near ? beside : wrong);
        }
    bool alike =
        wanted.size() == drawn.size() && wrong == 0 && beside * 400 <= drawn.width() * drawn.height();
    if (!alike) {
        Folder(files.made.root()).writeBytes("logs/" + name + ".png", drawn.toPng());
        MESSAGE(name << ": " << wrong << " pixels are wrong, " << beside << " are moved");
    }
    return alike;
}
