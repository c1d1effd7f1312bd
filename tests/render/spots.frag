// Draws spots of light, with place, size and brightness set by the test.
uniform vec4 spots[4];
uniform int count = 1;
uniform float strength = 0.25;
uniform sampler2D mask;
vec4 shade() {
    float light = 0.0;
    for (int i = 0; i < count; ++i) light += step(distance(place, spots[i].xy), spots[i].z) * spots[i].w;
    return vec4(vec3(light * strength) * texture(mask, uv).rgb, 1.0);
}
