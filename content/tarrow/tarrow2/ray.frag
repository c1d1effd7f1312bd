// A ray with a bright core. Light runs along it into the implosion.
uniform float speed, scale;

vec4 shade() {
    float pulse = fract(uv.x * 4.0 / scale + seconds * speed);
    bool core = abs(uv.y - 0.5) < 0.2;
    vec3 colour = core ? mix(tint.rgb, vec3(1.0), 0.8) : tint.rgb;
    return vec4(colour, core || pulse < 0.6 ? tint.a : tint.a * 0.45);
}
