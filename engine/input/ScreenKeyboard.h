// The on-screen keyboard of handheld devices.
#pragma once
#include "engine/math/Rect.h"

void openScreenKeyboard(const Rect& field); // `field`: the text field, which it leaves visible
void closeScreenKeyboard();
bool isTextHeard(); // do typed letters arrive? On a handheld only while its keyboard is open
