// Stands before every shader. A material's own is one function, the colour of a pixel:
//
//     uniform float strength;
//     vec4 shade() { return pixel() * tint * strength; }
//
// What it gives may lie outside 0 and 1; it is cut off here and then mixed with what lies below. Inputs of the
// material are uniforms of the same name; `sharp` reads one of their pictures without smoothing. A shader that
// leaves `uv` and `picture` alone goes to the card together with its neighbours.
//
// Two lines in a shader save work, if they are true:
//   #pragma coarse   Each pixel of the world has one colour, however many pixels of the screen it covers. The
//                    shader runs once for it, and gl_FragCoord counts from a multiple of 4: a pattern stays put.
//   #pragma opaque   Nothing shines through: what lies wholly behind it isn't drawn.
in vec2 uv;               // in the picture, 0 to 1
in vec4 tint;             // the colour it is drawn with, times its tints: any numbers
in vec2 place;            // in the world or the layer, in its pixels
uniform sampler2D picture;
uniform bool isView;      // a view's picture: its colours are multiplied by their opacity already
uniform sampler2D behind; // what this view shows so far, pixel by pixel
uniform float seconds;    // since the program started
out vec4 result;

vec4 pixelAsIs() { return texture(picture, uv); }
vec4 pixel() {
    vec4 c = pixelAsIs();
    return isView && c.a > 0.0 ? vec4(c.rgb / c.a, c.a) : c;
}

vec4 sharp(sampler2D from, vec2 where) {
    ivec2 size = textureSize(from, 0);
    return texelFetch(from, ivec2(floor(fract(where) * vec2(size))), 0);
}
vec4 pixelBehind() { return texelFetch(behind, ivec2(gl_FragCoord.xy), 0); }

vec4 finished(vec4 c) {
    c = clamp(c, 0.0, 1.0);
    return vec4(c.rgb * c.a, c.a);
}

#ifndef OWN_MAIN
vec4 shade();
void main() { result = finished(shade()); }
#endif
