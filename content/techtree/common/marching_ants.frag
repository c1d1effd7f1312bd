// Moves the picture along its line, toward the upgrade to which it leads.
#include "palette.glsl"

vec4 shade() { return inPalette(sharp(picture, vec2(fract(uv.x - seconds * 0.7), uv.y))) * tint; }
