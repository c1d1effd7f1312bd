// The light of the mine at a place in the world. Without a lamp it is dim.
uniform sampler2D light_map;
uniform vec2 mine_corner, pixel_size;
const float UNLIT_BRIGHTNESS = 0.8, LAMP_BRIGHTNESS = 0.75;

vec3 brightness(vec3 light) { return vec3(UNLIT_BRIGHTNESS) + light * LAMP_BRIGHTNESS; }
vec3 litAt(vec2 world) { return brightness(texture(light_map, (world - mine_corner) / pixel_size).rgb); }
