// A scene without a game around it, in the palette of the first world: for whoever works on it.
//   makeServices(program);
//   bool stands = showAlone("content/monster/walker/Walker");
#pragma once
#include <string>

// A thing of the world comes into the middle of the view, as large as it fits unless `zoom` says otherwise.
bool showAlone(const std::string& scene, double zoom = 0);
