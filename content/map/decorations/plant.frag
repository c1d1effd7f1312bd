// Plants in the mine: as dim as its rock, and bright near a lamp.
#include "palette.glsl"
#include "content/map/shaders/lit.glsl"

vec4 shade() {
    vec4 c = inPalette(pixel()) * tint;
    return vec4(c.rgb * litAt(place), c.a);
}
