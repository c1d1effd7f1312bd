// The shutter before a seat in the cellar: it rolls up, and one sees who sits there.
//   shutter.belongTo(*this);    // whose children are Sprite, SpriteBackground and TarrowSprite
#pragma once

class AnimatedSprite;
class Node2D;
class Tarrow;

class SeatShutter {
public:
    void belongTo(Node2D& seat);
    void open(const Tarrow& sitting);
    void close();
    void flash(); // somebody is wanted there

private:
    void onFrame(int frame);
    void goOn();
    AnimatedSprite *sprite = nullptr, *guest = nullptr;
    Node2D* background = nullptr;
};
