#include "engine/render/Camera.h"
#include "engine/render/View.h"

REGISTER(Camera, c) {
    c.field("zoom", &Camera::zoom, &Camera::setZoom).field("offset", &Camera::offset, &Camera::setOffset);
}

// By signals, so that a game's camera may override the moments without a thought of this.
Camera::Camera() {
    entered.connect(this, &Camera::comeIn);
    leaving.connect(this, &Camera::goOut);
}

void Camera::comeIn() {
    shownBy = &View::of(this);
    shownBy->cameras.push_back(this);
}
void Camera::goOut() {
    if (shownBy) std::erase(shownBy->cameras, this);
    shownBy = nullptr;
}

void Camera::setZoom(Vec2 zoom) {
    constexpr double LEAST = 0.0001; // at 0 there is no way back from the screen to the world
    magnified = zoom.max({LEAST, LEAST});
}

View& Camera::view() const { return View::of(this); }
bool Camera::isCurrent() const { return shownBy && shownBy->camera() == this; }

void Camera::makeCurrent() {
    if (!shownBy) return;
    auto& cameras = shownBy->cameras;
    auto self = std::ranges::find(cameras, this);
    std::rotate(cameras.begin(), self, self + 1);
}
