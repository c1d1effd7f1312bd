// A small window over all else in its view. It has a focus of its own and gets keys and pads first; a press
// beside it or another control's grab of the focus closes it.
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
    Signal<> closed; // after each hiding, whatever the cause

protected:
    void onPresence() override;

private:
    friend class Interface;
    void checkOpen();
    Surface& surfaceBelow() const; // of the view
    bool opened = false;
};
