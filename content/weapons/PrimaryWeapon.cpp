/*
 * Turns the pointer's position into steering, and carries hits from the peer with authority to the
 * host. There, hitMonster() strikes the local monster at once and, on a client, also notes the hit
 * in `hitMonsterUIDs`. getHitData() packs and empties that list, and setHitData() unpacks it on
 * the host and strikes the monsters with the same UIDs.
 */
#include "content/weapons/PrimaryWeapon.h"
#include "content/kolv/Foes.h"
#include "engine/net/Net.h"
#include "engine/render/Texture.h"
#include "systems/Utils.h"
#include "systems/network/Network.h"
#include "systems/network/PackedByteStream.h"
#include "systems/options/Options.h"
#include <cmath>

REGISTER(PrimaryWeapon, c) {}

bool PrimaryWeapon::isMine() const { return authority() == Network->peerId(); }
void PrimaryWeapon::showToAll(const Call& call) {
    Network->rpcForStates(call, {LOADOUT_STAGE_SYNC, LEVEL_STAGE_SYNC}, HERE_TOO);
}

// ---- aiming with the mouse ----

bool PrimaryWeapon::followsPointer(Vec2 mouseGlobal) const {
    return Options->useMouseKolvGameplay && !Options->useGamepad(deviceId) && !showcaseMode &&
           !nearly(mouseGlobal, Vec2());
}
Vec2 PrimaryWeapon::goalOf(Vec2 mouseGlobal) const {
    auto rider = as<const PathRider>(this);
    if (!rider || !rider->inverse) return mouseGlobal;
    // With the Kolv at x = 100, a pointer at 130 becomes a goal at 70.
    return {2 * Utils::getKolvPosition(teamId).x - mouseGlobal.x, mouseGlobal.y};
}
// Turns by the shorter way, but never below the Kolv.
bool PrimaryWeapon::steerToPointer(Vec2 mouseGlobal, const Node2D& barrel, double eagerness, double& speed) {
    if (!followsPointer(mouseGlobal)) return false;
    Vec2 aim = goalOf(mouseGlobal) - barrel.globalPosition();
    // A barrel with rotation 0 points up, while angles of vectors count from the x axis; hence the
    // quarter turn.
    double turn = wrapAngle(aim.angle() - (barrel.rotation() - PI / 2));
    // A barrel at 100 degrees to the right of upright and a goal 100 degrees to the left are 160
    // degrees apart by the lower way. Subtracting a full turn gives -200, which leads over the
    // top.
    if (aim.x < 0 && turn > PI / 2) turn -= TAU;
    if (aim.x > 0 && turn < -PI / 2) turn += TAU;
    double steering = clamp(turn * eagerness, -1, 1);
    // Also true when it starts from rest, as the sign of 0 differs from that of any steering.
    if (steering != 0 && sign(steering) != sign(move.x)) speed = 0;
    move.x = float(steering);
    return true;
}

// ---- hits ----

void PrimaryWeapon::hitMonster(Hittable* monster, std::string source, double damage, double stun) {
    // Other peers run the same shot, but their copies must do no damage, or it would count several
    // times.
    if (!isMine()) return;
    monster->hit(source, damage, stun);
    if (!monster->canBeHit() || Network->isServer()) return;
    int64_t uid = monster->monsterId();
    auto same = std::ranges::find_if(hitMonsterUIDs,
                                     [&](const Hit& hit) { return hit.uid == uid && hit.source == source; });
    if (same == hitMonsterUIDs.end())
        hitMonsterUIDs.push_back({uid, std::move(source), damage, stun});
    else // joins a hit that the host doesn't know yet
        same->damage += damage, same->stun = std::max(same->stun, stun);
}

Bytes PrimaryWeapon::getHitData() {
    PackedByteStream out;
    // Emptied while packing, so that no hit is sent twice.
    auto hits = std::exchange(hitMonsterUIDs, {});
    out.encodeU16(int64_t(hits.size()));
    // setHitData() must read the fields in this same order and with the same widths.
    for (auto& hit : hits) {
        out.encodeU32(hit.uid);
        out.encodeVar(hit.source);
        out.encodeFloat(hit.damage);
        out.encodeFloat(hit.stun);
    }
    return out.data;
}

// Every damage source of a weapon has an icon with its name, for the statistics after a run. A name without
// an icon was forged.
static bool isSource(const std::string& name) {
    // Without dots and slashes, a name can't lead to a texture outside the icon folder.
    return name.find_first_of("./") == name.npos && Texture::exists("content/icons/" + name);
}

// Applies the hits that a client has sent. Their monsters may have died in the meantime.
void PrimaryWeapon::setHitData(const Bytes& bytes) const {
    auto makesSense = [](double strength) { return std::isfinite(strength) && strength >= 0; };
    auto in = PackedByteStream::fromBytes(bytes);
    std::vector<Hit> hits;
    bool sane = true;
    // The count comes from the packet and may promise more than it holds; the first entry that
    // fails ends the loop.
    for (int left = in.decodeU16(); left > 0 && sane; --left) {
        Hit hit{.uid = in.decodeU32()};
        Value source = in.decodeVar();
        hit.source = source.text();
        hit.damage = in.decodeFloat();
        hit.stun = in.decodeFloat();
        sane = in.ok() && isSource(hit.source) && makesSense(hit.damage) && makesSense(hit.stun);
        hits.push_back(std::move(hit));
    }
    if (!sane || !in.ok()) return net().refuse("the hits of a weapon", "they make no sense");

    auto director = WaveDirector::of(teamId);
    if (!director) return;
    for (auto& hit : hits)
        if (auto monster = director->getMonster(hit.uid)) monster->hit(hit.source, hit.damage, hit.stun);
}
