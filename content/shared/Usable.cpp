/*
 * Tracks the Tarrows in its area and derives `focussed` from them, which controls both the
 * highlight and whether presses reach the parent. Whatever changes the list or the parent's
 * usability has to lead to `updateFocus`, or both go by an outdated answer.
 */
#include "content/shared/Usable.h"
#include "content/shared/WeakList.h"
#include "content/tarrow/Tarrow.h"
#include "engine/render/Drawn.h"
#include "systems/style/Style.h"
#include <algorithm>

REGISTER(Usable, c) {
    c.field("visibleOnFocus", &Usable::visibleOnFocus).field("modulateOnFocus", &Usable::modulateOnFocus);
}

void Usable::onReady() {
    if (visibleOnFocus) {
        visibleOnFocus->hide();
        if (auto highlight = as<Drawn>(visibleOnFocus))
            highlight->setMaterial(Material::load("systems/style/materials/highlight"));
    } else if (!modulateOnFocus)
        modulateOnFocus = as<Node2D>(parent());
    parent()->join("usables");
    // Lets `update` get from the parent back to this area without knowing where it is in the
    // scene.
    parent()->setMark("usable", this);
}
void Usable::onLeave() {
    if (visibleOnFocus) visibleOnFocus->hide();
}

UsedByTarrows* Usable::used() const { return as<UsedByTarrows>(parent()); }
bool Usable::canFocusUse(Tarrow* tarrow) const { return used() && used()->canFocusUse(tarrow); }
bool Usable::isHeldAtOnce() const { return used() && used()->isHeldAtOnce(); }

void Usable::update(const Node& used) {
    if (auto usable = used.markedNode<Usable>("usable")) usable->updateFocus();
}

void Usable::focusUse(Tarrow* tarrow) {
    addOnce(inFocusArea, tarrow);
    updateFocus();
}
void Usable::unfocusUse(Tarrow* tarrow) {
    forget(inFocusArea, tarrow);
    updateFocus();
}
void Usable::updateFocus() {
    // One Tarrow that can use the parent is enough. Entries of freed Tarrows are skipped here and
    // dropped at the next `unfocusUse`.
    focussed = std::ranges::any_of(inFocusArea, [this](auto& each) { return each && canFocusUse(each); });
    if (visibleOnFocus)
        visibleOnFocus->setVisible(focussed);
    else if (modulateOnFocus)
        modulateOnFocus->setTint(focussed ? Style->FOCUS_MODULATE : Colour::WHITE);
}

// Uses the parent. Afterwards it may no longer be usable: then it isn't lit up any more.
bool Usable::useHit(Tarrow* tarrow) {
    // `focussed` may be due to another Tarrow in the area, so the parent gets the one that pressed
    // and reports whether anything was done.
    bool used = focussed && this->used() && this->used()->useHit(tarrow);
    if (used) updateFocus();
    return used;
}
bool Usable::useHold(Tarrow* tarrow) {
    bool used = focussed && this->used() && this->used()->useHold(tarrow);
    if (used) updateFocus();
    return used;
}
