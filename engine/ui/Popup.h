// A small window above all else in its view. It gets keys and pads first and has a focus of its own. It
// closes when the player clicks beside it, or when another control or another window takes the focus.
#pragma once
#include "engine/ui/PanelBox.h"

class Surface;

class Popup : public PanelBox {
    NODE(Popup, PanelBox)
public:
    Popup();
    void open();
    void close() { hide(); }
    bool isOpen() const { return opened; }
    Signal<> closed; // sent each time it is hidden, for any reason

protected:
    void onPresence() override;

private:
    friend class Interface;
    void checkOpen();
    Surface& surfaceBelow() const; // the Surface of its view
    bool opened = false;
};
