// The picture walks along its line, towards what it leads to.
#include "palette.glsl"

vec4 shade() { return inPalette(sharp(picture, vec2(fract(uv.x - seconds * 0.7), uv.y))) * tint; }
