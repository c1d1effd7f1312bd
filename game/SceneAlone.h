// Shows a single scene without a game, for developers, in the palette of the first world.
//   makeServices(program);
//   bool exists = showAlone("content/monster/walker/Walker");
#pragma once
#include <string>

// Puts the scene into the middle of the view. `zoom` 0: as large as it fits. False if there is no such scene.
bool showAlone(const std::string& scene, double zoom = 0);
