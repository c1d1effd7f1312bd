#include "palette.glsl"
vec4 shade() { return inPalette(pixel()) * tint; }
