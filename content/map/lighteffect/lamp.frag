// A lamp's light on the picture of the mine: bright in its middle, then softer from ring to ring. The rings
// are dithered, like the tones of the pictures.
const float RINGS = 7.0;
const float DITHER[16] = float[](0.0, 8.0, 2.0, 10.0, 12.0, 4.0, 14.0, 6.0, 3.0, 11.0, 1.0, 9.0, 15.0, 7.0, 13.0, 5.0);

vec4 shade() {
    // uv: offset from the lamp; its length is 1 at the reach
    float light = tint.a * (1.0 - smoothstep(0.1, 1.0, length(uv)));
    ivec2 at = ivec2(floor(place)) & 3;
    float woven = (DITHER[at.x + at.y * 4] + 0.5) / 16.0;
    return vec4(tint.rgb, floor(light * RINGS + woven) / RINGS);
}
