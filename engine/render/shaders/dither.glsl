// A threshold between 0 and 1 for each pixel, in a pattern of 4 x 4. Added to a brightness before it is
// rounded down, it mixes the pixels of neighbouring steps.
const float DITHER[16] = float[](0.0, 8.0, 2.0, 10.0, 12.0, 4.0, 14.0, 6.0, 3.0, 11.0, 1.0, 9.0, 15.0, 7.0, 13.0, 5.0);

float ditherAt(vec2 pixel) {
    ivec2 at = ivec2(floor(pixel)) & 3;
    return (DITHER[at.x + at.y * 4] + 0.5) / 16.0;
}
