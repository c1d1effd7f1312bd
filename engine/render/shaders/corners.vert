layout(location = 0) in vec2 cornerPlace;
layout(location = 1) in vec2 cornerUv;
layout(location = 2) in vec4 cornerColour;
uniform mat3x2 toScreen;
out vec2 uv, place;
out vec4 tint;

void main() {
    uv = cornerUv;
    place = cornerPlace;
    tint = cornerColour;
    gl_Position = vec4(toScreen * vec3(cornerPlace, 1), 0, 1);
}
