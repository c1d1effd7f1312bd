// Takes nothing but its opacity from the tints.
#include "palette.glsl"
vec4 shade() { return inPalette(pixel()) * vec4(1, 1, 1, tint.a); }
