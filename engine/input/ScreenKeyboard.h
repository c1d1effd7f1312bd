// The keyboard that a handheld shows on its screen, for whoever has no keys.
#pragma once
#include "engine/math/Rect.h"

void openScreenKeyboard(const Rect& field); // in the main view; it stays in sight
void closeScreenKeyboard();
bool isTextHeard(); // on a handheld not before it has been open, whatever keys are plugged in
