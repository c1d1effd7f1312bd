// The pixels of a texture, for code that reads them. `Texture::image` is empty for pictures from files: these
// are only read when they are first drawn, and then lie on the graphics card alone.
#pragma once
#include "engine/render/Texture.h"

Image pixelsOf(const Texture& texture); // reads the file each time
std::optional<Vec2i>
sizeOfPng(const Bytes& png); // from the head of the file; none if it is no usable picture
// True if the picture can be read. Unpacks nothing, as a small file may hold a picture of 64 MB.
bool isWholePng(const Bytes& png);
