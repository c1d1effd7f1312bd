// A grid as a picture to look at while mines are designed: layers by colour, harder rock darker, ore and
// chambers bright, open cells black.
#pragma once
#include "content/map/MapData.h"
#include "engine/render/Image.h"

Image pictureOf(const MapData& map, int pixelsPerCell = 6);
