// Reads keyboard, mouse and pads through SDL and passes their events to Input. Only exists with a window.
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
    std::vector<Pad> pads; // the index is the pad's number
    void* picture = nullptr;
};

// SDL has one numbering for the places of keys and another for their letters. Key has a single one for both.
Key placeOf(int scancode);
int scancodeOf(Key place);
