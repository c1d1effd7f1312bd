/*
 * Lists a camera with its view while it is in the tree; the order of that list decides which
 * camera is current.
 */
#include "engine/render/Camera.h"
#include "engine/render/View.h"

REGISTER(Camera, c) {
    c.field("zoom", &Camera::zoom, &Camera::setZoom).field("offset", &Camera::offset, &Camera::setOffset);
}

void Camera::onPresence() {
    if (isInTree() == bool(shownBy)) return;
    if (shownBy) std::erase(shownBy->cameras, this);
    shownBy = isInTree() ? &View::of(this) : nullptr;
    if (shownBy) shownBy->cameras.push_back(this);
}

void Camera::setZoom(Vec2 zoom) {
    constexpr double LEAST_ZOOM = 0.0001; // 0 has no inverse, which screen positions need
    magnified = zoom.max({LEAST_ZOOM, LEAST_ZOOM});
}

View& Camera::view() const { return View::of(this); }
bool Camera::isCurrent() const { return shownBy && shownBy->camera() == this; }

void Camera::makeCurrent() {
    if (!shownBy) return;
    auto& cameras = shownBy->cameras;
    auto self = std::ranges::find(cameras, this);
    // Brings this camera to the front and keeps the order of the others, so the former first comes
    // next.
    std::rotate(cameras.begin(), self, self + 1);
}
