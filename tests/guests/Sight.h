// Records what one machine knows and shows of a run: all properties, and the picture, size, opacity and place
// of everything visible in the level. Two machines are compared over some time, as movements arrive late.
// Only values that they never had in common count as differences.
//   Sight host, guest;
//   ... host.look(), guest.look();          // each in its own program, a few times
//   CHECK(host.differences(guest).empty());
#pragma once
#include "content/shared/Carryable.h"
#include "engine/core/Text.h"
#include "engine/core/TextForm.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Label.h"
#include "systems/data/Data.h"
#include <map>
#include <set>

class Sight {
public:
    void look() {
        ++looks;
        if (Node* world = tree().root()->descendant("WorldViewport"))
            for (auto& below : world->children()) see(*below, below->name());
        for (auto [key, value] : Data->all())
            // some of these numbers grow with each step, so small differences don't count
            if (value.kind() == Value::Kind::Real)
                note("data " + std::string(key), "", {value.real() * STILL_ALIKE, 0});
            else
                note("data " + std::string(key), toText(value), {});
    }
    std::vector<std::string> differences(const Sight& other) const {
        std::vector<std::string> all;
        for (auto [here, there] : {std::pair(this, &other), {&other, this}}) {
            std::string missing; // everything below a missing node is left out
            for (auto& [name, seen] : here->things) {
                if (there->things.contains(name) || seen.times < here->looks) continue;
                if (!missing.empty() && name.starts_with(missing + "/")) continue;
                missing = name;
                all.push_back((here == this ? "only here: " : "only there: ") + name);
            }
        }
        for (auto& [name, here] : things)
            if (auto there = other.things.find(name); there != other.things.end())
                if (!here.isLike(there->second))
                    all.push_back(name + ": " + here.told() + " -- " + there->second.told());
        return all;
    }

private:
    // places may differ by this many pixels, and numbers in properties by 1
    static constexpr double STILL_ALIKE = 16;

    struct Seen {
        int times = 0;
        std::set<std::string> looks;
        Rect places;
        bool isLike(const Seen& other) const {
            return places.grown(STILL_ALIKE / 2).intersects(other.places.grown(STILL_ALIKE / 2)) &&
                   std::ranges::any_of(looks, [&](auto& look) { return other.looks.contains(look); });
        }
        std::string told() const {
            std::string text = toText(places.position) + " to " + toText(places.end());
            for (auto& look : looks) text += " | " + look;
            return text.substr(0, 200);
        }
    };
    void note(const std::string& name, const std::string& look, Vec2 place) {
        auto& seen = things[name];
        seen.places = seen.times ? seen.places.expanded(place) : Rect(place, {});
        seen.times = std::min(seen.times + 1, looks);
        seen.looks.insert(look);
    }
    void see(Node& node, const std::string& name) {
        // Effects that each machine makes with its own random numbers, or for its own views.
        static const Ids OWN =
            split("AmmoPath Arc BorderDecorations CarryInfluence BulletSmoke Claw CoopLight Debris "
                  "DirtParticle Focus Impact KunaiTrajectory KunaithrowVfx LightEffect LightNode "
                  "MuzzleFlash Parallax PathProbe RocketEngine ShellEmpty Shockwave Smoke Spark "
                  "SpriteBase TarrowCamera TileBreakParticles ViewportRocks Vignette WakeupCall "
                  "laser",
                  " ");
        if (node.isDying() ||
            std::ranges::any_of(OWN, [&](auto& own) { return node.name().find(own) != std::string::npos; }))
            return;
        if (auto item = node.as2D()) {
            if (!item->isVisible() || item->opacity() < 0.05) return;
            note(name,
                 lookOf(node) + formatted(" size %.1f %.1f opacity %.1f", item->scale().x, item->scale().y,
                                          item->opacity()),
                 item->globalPosition());
        }
        for (auto& below : node.children()) see(*below, name + "/" + nameOf(*below));
    }
    // Drops are named by type and id, as a machine that joins builds them in another order.
    static std::string nameOf(const Node& node) {
        auto drop = as<const Carryable>(&node);
        return drop ? drop->type + " " + std::to_string(drop->UID) : node.name();
    }
    static std::string lookOf(Node& node) {
        if (auto sprite = as<AnimatedSprite>(&node))
            return sprite->animation() +
                   (sprite->isPlaying() && sprite->animation() != "default" ? " plays" : "");
        if (auto sprite = as<Sprite>(&node))
            return (sprite->texture() ? sprite->texture()->path() : "") + " " +
                   std::to_string(sprite->shownFrame());
        if (auto sparks = as<Particles>(&node))
            return formatted("%s of %d for %.1f", sparks->isEmitting() ? "some" : "none", sparks->amount,
                             sparks->lifetime);
        if (auto label = as<Label>(&node)) return label->text();
        return "";
    }

    std::map<std::string, Seen> things;
    int looks = 0;
};
