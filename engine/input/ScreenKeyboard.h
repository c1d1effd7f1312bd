// The on-screen keyboard of handheld devices.
#pragma once
#include "engine/math/Rect.h"

void openScreenKeyboard(const Rect& field); // the text field, in the main view, which stays visible
void closeScreenKeyboard();
bool isTextHeard(); // false on a handheld until its keyboard has been open, even with real keys
