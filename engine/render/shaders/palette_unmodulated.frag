// Ignores the colours of all tints, but not their opacity.
#include "palette.glsl"
vec4 shade() { return inPalette(pixel()) * vec4(1, 1, 1, tint.a); }
