#include "content/kolv/Kolv.h"
#include "content/shared/Owned.h"

REGISTER(Kolv, c) { c.field("techId", &Kolv::techId).remote("autoheal", &Kolv::autoheal, FromHost); }

void Kolv::init() {
    Data->listen(this, teamId + ".kolv.baserepair");
    Data->listen(this, teamId + ".kolv.healthfractionrepair");
}

// A repair is an order: every write of a value is carried out, also of the same one again.
void Kolv::propertyChanged(const std::string& key, const Value&, const Value& newValue) {
    double repair = newValue.real();
    if (key.ends_with("healthfractionrepair")) repair *= Data->real(teamId, ".kolv.maxhealth");
    if (repair != 0) Data->changeKolvHealth(repair, teamId);
}

void Kolv::addGadget(Node* gadget, const std::string& ownerId, const std::string& slot) {
    if (auto owned = as<Owned>(gadget)) owned->teamId = ownerId;
    auto is = [&](std::string_view name) {
        return slot == name || slot == ownerId + "." + std::string(name);
    };
    if (is("primarygadget"))
        child("PrimaryGadgetContainer")->add(gadget);
    else if (is("cellar"))
        placeInCellar(gadget);
    else if (is("kolvsurface"))
        child("CupolaPath")->add(gadget);
    else if (is("kolvbackside"))
        child("BacksideContainer")->add(gadget);
    else
        Logger->error("cannost add gadget to kolv, unknown slot", "Kolv.addGadget",
                      Dict{{"slot", slot}, {"gadget", gadget->name()}});
}

// What stands left of the middle is mirrored.
void Kolv::placeInCellar(Node* gadget) {
    auto left = child<Node2D>("Cellar/ContainerLeft"), right = child<Node2D>("Cellar/ContainerRight");
    auto container = left->children().empty() ? left : right;
    auto placed = gadget->as2D();
    if (placed && container->position().x < 0) placed->setScale({-placed->scale().x, placed->scale().y});
    container->add(gadget);
}

void Kolv::autoheal() {
    if (auto effect = child<Node2D>("HealEffect")) effect->show();
}
