// Streaks that hide the rock while a camera flies to the other end of a teleport.
uniform vec4 color = vec4(1.0);
uniform float strength = 0.0; // share of the view that the streaks cover
uniform float fade_value = 0.0; // strength of a haze over the whole view
uniform float speed = 1.0; // direction: 1 is down, -1 up
const vec2 STREAKS = vec2(240.0, 5.0); // number across and along the view

float chance(vec2 at) { return fract(sin(dot(at, vec2(12.9898, 78.233))) * 43758.5453); }

vec4 shade() {
    float column = floor(uv.x * STREAKS.x), pace = 1.5 + chance(vec2(column, 1.0)) * 2.5;
    float along = uv.y * STREAKS.y * (0.4 + chance(vec2(column, 2.0))) + seconds * speed * pace * -4.0;
    float streak = chance(vec2(column, floor(along)));
    float body = smoothstep(0.0, 0.3, fract(along)) * smoothstep(1.0, 0.5, fract(along));
    float middle = 1.0 - abs(uv.x - 0.5) * 0.6;
    float covered = step(1.0 - strength * middle, streak) * (0.55 + 0.45 * body);
    return vec4(color.rgb * (0.6 + 0.6 * streak * body), max(covered, fade_value * 2.0));
}
