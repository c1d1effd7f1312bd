// Connects a button with what it does, and plays the sound of a choice:
//   onPress(this, "ButtonSpeed1", [this] { setSpeed(0.2, 0.1); });
#pragma once
#include <functional>
#include <string_view>

class Node;

void onPress(Node* screen, std::string_view button, std::function<void()> act);
