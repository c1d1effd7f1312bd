// The on-screen keyboard of handheld devices.
#pragma once
#include "engine/math/Rect.h"

// `field`: the text field, which the keyboard leaves visible. Returns false if the system has none.
bool openScreenKeyboard(const Rect& field);
void closeScreenKeyboard();
bool isTextHeard(); // do typed letters arrive? On a handheld only while its keyboard is open
