// The shutter in front of a seat in the cellar. It rolls up to show the seated player.
//   shutter.belongTo(*this);    // this node has the children Sprite, SpriteBackground and TarrowSprite
#pragma once

class AnimatedSprite;
class Node2D;
class Tarrow;

class SeatShutter {
public:
    void belongTo(Node2D& seat);
    void open(const Tarrow& sitting);
    void close();
    void flash(); // blinks, to call a player to the seat during a wave

private:
    void onFrame(int frame);
    void goOn();
    AnimatedSprite *sprite = nullptr, *guest = nullptr;
    Node2D* background = nullptr;
};
