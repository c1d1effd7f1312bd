// The real devices behind Input, through SDL. Only a program with a window has them.
#pragma once
#include "engine/input/Input.h"

class Devices {
public:
    explicit Devices(Input& input);
    ~Devices();
    Devices(const Devices&) = delete;

    void poll();
    Key inLayout(Key physical) const;
    void rumble(int pad, double weak, double strong, double seconds);
    void showPointer(bool shown);
    void setPointerPicture(Vec2i size, std::span<const uint8_t> pixels, Vec2 hotSpot);
    std::string clipboard() const;
    void setClipboard(const std::string& text);

private:
    struct Pad;
    void plugIn(int index);
    void unplug(int instance);
    int numberOf(int instance) const;

    Input& input;
    std::vector<Pad> pads; // their place is their number
    void* picture = nullptr;
};

// SDL numbers the places of keys apart from what the layout has there; here both share one numbering.
Key placeOf(int scancode);
int scancodeOf(Key place);
