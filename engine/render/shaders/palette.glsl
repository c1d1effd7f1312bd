// Pictures are painted in index colours: red is 8 times the column and blue 20 times the row of a cell in the
// palette. Its cells are 10 pixels wide. Colours beyond its 32 columns and 12 rows, such as white, stay the
// same.
uniform sampler2D palette;

vec4 inPalette(vec4 c) {
    ivec2 cell = ivec2(floor(c.rb * 255.0 / vec2(8.0, 20.0) + 0.5));
    if (cell.x > 31 || cell.y > 11 || textureSize(palette, 0).x < 320) return c;
    return vec4(texelFetch(palette, cell * 10 + 5, 0).rgb, c.a);
}
