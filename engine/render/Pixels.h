// The pixels of a texture, for code that reads them. Once a picture from a file lies in an atlas, its own pixels are
// forgotten to save memory: then `Texture::image` is empty, and this reads the file again.
#pragma once
#include "engine/render/Texture.h"

Image pixelsOf(const Texture& texture);
