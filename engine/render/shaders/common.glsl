// The beginning of every .frag file. A material's own shader is one function, which gives the colour of a
// pixel:
//
//     uniform float strength;
//     vec4 shade() { return pixel() * tint * strength; }
//
// The result is limited to 0 to 1 and then mixed with what lies below. Inputs of the material are uniforms of
// the same name; `sharp` reads one of their pictures without smoothing. Shaders that don't use `uv` or
// `picture` themselves are faster, as their pictures can lie in an atlas.
//
// Two lines in a shader save time, if they are true:
//   #pragma coarse   Each pixel of the world has one colour, however many pixels of the screen it covers. The
//                    shader runs once for it. gl_FragCoord counts from a multiple of 4 such pixels, so that
//                    patterns don't move with the camera.
//   #pragma opaque   Nothing shines through, so nodes that are wholly behind it needn't be drawn.
in vec2 uv;               // place on the picture, 0 to 1
in vec4 tint;             // the node's colour and tints; may be any numbers
in vec2 place;            // pixels in the world or layer
uniform sampler2D picture;
uniform bool isView;      // true for the picture of a view, whose colours are multiplied by their opacity
uniform sampler2D behind; // the picture of this view so far
uniform float seconds;    // time since the program started, without the pauses of what it draws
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
