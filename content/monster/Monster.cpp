#include "content/monster/Monster.h"
#include "content/effects/StepDust.h"
#include "content/monster/Record.h"
#include "content/monster/waves/Monsters.h"
#include "engine/core/Text.h"
#include "engine/physics/Shape.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Timer.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/Utils.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(Monster, c) {
    c.field("techId", &Monster::techId)
        .field("sprite", &Monster::sprite)
        .field("autoAimShouldLeadShot", &Monster::autoAimShouldLeadShot)
        .field("slime", &Monster::slime);
}

namespace {
constexpr double STAGGER_SECONDS = 0.5;
constexpr auto PLAIN_LOOK = "systems/style/materials/sprite_palette";
// A mark on those pictures of a monster that can flash and have an outline.
constexpr auto FLASHES = "flashes";
} // namespace

// ---- creation ----

void Monster::onReady() {
    if (teamId.empty()) { // `./look` shows it alone, without a battle
        sprite->play();
        return Style->init(this);
    }
    if (!createdDueToFullSync) readRules(); // for a player who joined late, the host has sent the values
    if (damageSource.empty()) damageSource = techId;
    join("lostL");
    join(teamId + "-monster");
    collectParts();
    init();
    sprite->setSpeed(pace()); // already now, as it may have to make up for lost time before its first step
    updateHitboxState();
    lastPosition = position();
    restChanged.connect(this, [this] { // ends the flashing in a pause, as the shader would go on with it
        if (isResting()) setLook("flash_magnitude", 0);
    });
    Style->init(this);
}

void Monster::readRules() {
    tier = int(Data->whole(techId, ".tier"));
    size = Data->text(techId, ".size");
    speedModifier = Data->ofOr(teamId, ".monstermodifiers.move_speed", 1.0).real();
    damageModifier = Data->ofOr(teamId, ".monstermodifiers.damage", 1.0).real();
    fullStunAt = Data->real(techId, ".fullStunThreshold");
    stunPriority = int(Data->whole(techId, ".stunpriority"));
    minStunLevel = Data->ofOr(techId, ".minStunLevel", 0.0).real();
    currentHealth = maxHealth =
        float(Data->real(techId, ".health") * Data->real(teamId, ".monstermodifiers.health"));
}

void Monster::collectParts() {
    sprite->frameShown.connect(this, [this](int frame) {
        if (!dead && !isHeld()) frameShown(frame);
    });
    for (auto end : {&sprite->finished, &sprite->looped})
        end->connect(this, [this] {
            if (dead)
                removeFreeBlocker();
            else if (!isHeld())
                animationEnded();
        });
    for (auto& node : children()) {
        std::string_view name = node->name();
        if (auto shape = as<Shape>(node.get()); shape && name.starts_with("Hitbox")) {
            name.remove_prefix(6);
            hitBoxes[lowerCase(name.substr(0, name.find_first_of("0123456789")))].push_back(shape);
        }
        if (auto sound = as<Sound>(node.get()); sound && name.starts_with("DieSound"))
            sound->soundDurationElapsed.connect(this, &Monster::removeFreeBlocker);
        if (auto picture = as<Drawn>(node.get())) {
            pictures.push_back(picture);
            if (!picture->material() || !picture->material()->hasInput("flash_rate")) continue;
            picture->setMark(FLASHES, true);
            picture->setMaterial(Material::load(PLAIN_LOOK));
        }
    }
}

// ---- a step ----

void Monster::physicsStep(double dt) {
    if (outlineFrames > 0 && --outlineFrames == 0) setLook("outline", 0);
    linearVelocity = linearVelocity.lerp((position() - lastPosition) / dt, 10 * dt);
    lastPosition = position();
    switchHitboxes();
    holdPictures();
    if (dead) {
        if (remainingFreeBlockers <= 0 && !isDying()) free();
        return;
    }
    if (!alive()) return setLook("flash_magnitude", 0);
    lived += dt;
    if (leaving) {
        leave(dt);
        return setLook("flash_magnitude", 0);
    }
    feelStun(dt);
    if (!sufferDamage(dt)) return;

    if (isHeld()) {
        currentStaggerDuration -= dt;
        if (isHeld()) return stagger();
        currentStaggerDuration = 0;
        // The host's monster entered an announced phase before the stun. So this copy enters that phase at
        // once, without finishing its present one.
        followHost(true);
        resumeAfterStagger();
    }
    // Phases that the host has sent don't age during a stun, as the host's monster stands still, too.
    for (auto& step : told) step.age += dt;
    followHost(false);
    subProcess(dt);
}

void Monster::followHost(bool atOnce) {
    constexpr double FAR_BEHIND_SECONDS = 0.5;
    if (told.empty()) return;
    atOnce |= told.front().age > FAR_BEHIND_SECONDS;
    if (!atOnce && !awaitsPhase()) return;
    if (atOnce) told.erase(told.begin(), told.end() - 1);
    Told next = std::move(told.front());
    told.erase(told.begin());
    auto in = PackedByteStream::fromBytes(std::move(next.buffer));
    remoteSetPhase(next.phase, in);
    makeUp(next.age);
}
void Monster::remoteSetPhase(int phase, PackedByteStream&) {
    Logger->error("no step of this kind is told by the host", "Monster.remote_set_phase",
                  Dict{{"kind", techId}, {"phase", phase}});
}

void Monster::makeUp(double time) {
    for (; time >= STEP && alive() && !dead && !leaving && !isHeld(); time -= STEP) {
        sprite->advance(STEP);
        subProcess(STEP);
    }
}

// Stops all animations of a fully stunned monster, except for "hit".
void Monster::holdPictures() {
    for (Drawn* picture : pictures)
        picture->setResting(!dead && isHeld() &&
                            !(picture == sprite && sprite->animation().starts_with("hit")));
}

void Monster::feelStun(double dt) {
    bool decides = Network->isServer();
    if (decides) {
        if (invulnerable) stunIntensity = 0;
        currentStunLevel = stunLevel();
    }
    if (currentStunLevel <= 0) {
        currentStaggerDuration = STAGGER_SECONDS;
        if (decides) stunIntensity = fullStunAt;
        sprite->setSpeed(1);
        flash(0, 0);
        if (!std::exchange(stunned, true)) {
            handleFullStun();
            // Stops the animation in this very step: if it ended now, no other one would follow it after the
            // stun.
            holdPictures();
        }
    } else {
        stunned = false;
        sprite->setSpeed(pace());
        flash(2, 0.8 - 0.8 * currentStunLevel);
    }
    if (decides) stunIntensity += (goalStunIntensity - stunIntensity) * 3 * dt;
    if (stunSustainSeconds > 0) {
        stunSustainSeconds -= dt;
        goalStunIntensity += (stunSustainLevel - goalStunIntensity) * 5 * dt;
    } else
        goalStunIntensity = std::abs(goalStunIntensity) < 0.1 ? 0 : goalStunIntensity * (1 - 10 * dt);
}

double Monster::shareTaken() const {
    return damageTaken * Data->real(teamId, ".monstermodifiers.damagetaken");
}
double Monster::deadlyDamage() const { return currentHealth / std::max(0.01, shareTaken()); }

bool Monster::sufferDamage(double dt) {
    if (damageSustainSeconds > 0) {
        damageSustainSeconds -= dt;
        receiveDamage += dt * damageSustainPerSecond;
    }
    if (receiveDamage <= 0) {
        timeSinceLastShotAt += dt;
        return true;
    }
    timeSinceLastShotAt = 0;
    double damage = std::exchange(receiveDamage, 0) * shareTaken();
    if (invulnerable) {
        if (Network->isServer()) stunIntensity = 0;
        return true;
    }
    loseHealth(damage);
    handleDamage();
    if (alive()) return true;
    perish();
    return false;
}

// Also reports the damage to `Monsters`, for which a battle without damage has stalled.
void Monster::loseHealth(double damage) {
    if (auto director = inOriginalSpawnPlan ? Monsters::of(teamId) : nullptr)
        director->monsterLostHealth(std::min(damage, double(currentHealth)));
    currentHealth -= float(damage);
    if (std::fabs(currentHealth) < 0.001) currentHealth = 0; // deadly damage may be rounded down
}

void Monster::hearHealth(float health) {
    if (health >= currentHealth) return;
    currentHealth = health;
    handleDamage();
}

// ---- hits ----

// The share of a stun that takes effect. In versus, the other team may have bought stun resistance for these
// monsters.
static double stunTaken(const std::string& teamId) {
    return Data->ofOr(teamId, ".monstermodifiers.minstunlevel", 1.0).real();
}

void Monster::hit(const std::string& source, double damage, double stun, bool immediateStun) {
    if (!hittable) return;
    stun *= stunTaken(teamId);
    GameWorld->trackedDamageDealtByTeamId[teamId][source] += damage;
    receiveDamage += damage;
    goalStunIntensity = std::max(goalStunIntensity, stun);
    if (immediateStun && Network->isServer()) stunIntensity = goalStunIntensity;
}

double Monster::stunLevel() const { return clamp(1 - stunIntensity / fullStunAt, minStunLevel, 1); }

void Monster::sustainStun(double level, double time) {
    if (!canBeHit()) return;
    hit("", 0, level, true);
    stunSustainSeconds = std::max(stunSustainSeconds, time);
    if (stunSustainLevel != STUN_LVL) stunSustainLevel = level * (level == STUN_LVL ? 1 : stunTaken(teamId));
}

// Hits the monster after `delay`, and then every `interval` seconds, `times` - 1 times in all. Without a
// delay it is also hit at once.
void Monster::sustainIntervalDamage(const std::string& source, double damage, double stun, double interval,
                                    int times, double delay) {
    if (!canBeHit()) return;
    if (times <= 0) {
        if (intervalTimer) std::exchange(intervalTimer, nullptr)->free();
        return;
    }
    bool isNew = !intervalTimer;
    if (isNew) intervalTimer = add(make<Timer>());
    intervalTimer->oneShot = intervalTimer->onSteps = true;
    intervalTimer->timeout.disconnect(this);
    intervalTimer->timeout.connect(
        this, [=, this] { sustainIntervalDamage(source, damage, stun, interval, times - 1); });
    if (delay <= 0) hit(source, damage, stun, true);
    intervalTimer->start(isNew ? delay : interval);
}

void Monster::kolvReflectsDamage(double returnedDamage, double, double, double duration) {
    if (returnedDamage <= 0) return;
    if (duration > 0)
        damageSustainPerSecond = returnedDamage / duration, damageSustainSeconds = duration;
    else
        receiveDamage += returnedDamage;
}

// ---- death ----

void Monster::die() {
    if (std::exchange(dead, true)) return;
    sprite->setSpeed(1);
    died();
    setHittable(false);
    quit("monster");
    if (size == "large") InputSystem->shake(50, 0.4, 8, globalPosition());
    if (slime <= 0) return;
    auto remains = makeScene<StepDust>("content/monster/Remains");
    remains->amount = slime;
    remains->setPosition(position() + centerPosition);
    parent()->add(remains);
}

// Lets the monster leave when the game is lost. This ends a stun, or the monster would stay there frozen.
void Monster::onGameLost() {
    if (!alive() || dead || leaving) return;
    leaving = true;
    stunned = false;
    currentStaggerDuration = 0;
    sprite->setSpeed(1);
    startLeaving();
}

// ---- hitboxes ----

void Monster::animation(std::string_view name) {
    bool changes = sprite->animation() != name;
    sprite->play(name);
    if (changes) updateHitboxState();
}
void Monster::setHittable(bool flag) {
    if (std::exchange(hittable, flag) != flag) updateHitboxState();
}

std::string_view Monster::hitArea() const { return sprite->animation(); }

// New hitboxes are switched on one step before the old ones go off, so that a beam or area that touches the
// monster never loses it in between.
void Monster::updateHitboxState() {
    toSwitchOn.clear(), toSwitchOff.clear();
    auto active = hitBoxes.find(std::string(hitArea()));
    if (active == hitBoxes.end()) active = hitBoxes.find("default");
    for (auto group = hitBoxes.begin(); group != hitBoxes.end(); ++group) {
        bool on = hittable && group == active;
        auto& list = on ? toSwitchOn : toSwitchOff;
        list.insert(list.end(), group->second.begin(), group->second.end());
    }
    if (active != hitBoxes.end()) centerPosition = active->second.back()->position();
    shouldUpdateHitbox = true;
}
void Monster::switchHitboxes() {
    bool on = !toSwitchOn.empty();
    for (Shape* shape : std::exchange(on ? toSwitchOn : toSwitchOff, {})) shape->setOff(!on);
}

Vec2 Monster::getHitboxCenter() const {
    Vec2 sum;
    int count = 0;
    for (auto& [name, shapes] : hitBoxes)
        for (Shape* shape : shapes)
            if (!shape->isOff()) sum += shape->globalPosition(), ++count;
    return count ? sum / count : globalPosition();
}

// ---- look ----

void Monster::aim(bool force) {
    if (!hittable && !force) return;
    outlineFrames = 2;
    setLook("outline", 1);
}
void Monster::flash(double rate, double magnitude) {
    setLook("flash_magnitude", magnitude);
    if (magnitude > 0) setLook("flash_rate", rate);
}
// A monster has a material of its own only while it flashes or has an outline. All others share one material,
// so that the renderer can draw them together.
void Monster::setLook(std::string_view input, double value) {
    auto look = sprite->material();
    if (!look || !look->hasInput(input)) {
        if (value == 0) return;
        Material lit = *Material::load("content/monster/body");
        if (auto palette = look ? look->find("palette") : nullptr) lit.set("palette", *palette);
        look = Shared<Material>(std::move(lit));
    }
    look->set(input, value);
    if (look->get<double>("flash_magnitude") == 0 && look->get<double>("outline") == 0)
        look = Material::load(PLAIN_LOOK);
    for (Drawn* picture : pictures)
        if (picture->hasMark(FLASHES)) picture->setMaterial(look);
}

// Turns the monster with all its parts to the left, or with `flip` false back to the right, as painted.
void Monster::setFlip(bool flip, bool force) {
    if (sprite->flipX == flip && !force) return;
    for (auto& node : children()) {
        Node2D* part = node->as2D();
        if (!part) continue;
        part->setPosition({-part->position().x, part->position().y});
        part->setRotation(-part->rotation());
        if (auto picture = as<AnySprite>(part)) picture->flipX = flip;
        if (auto dust = as<Particles>(part)) dust->settings.own().direction.x *= -1;
        if (auto shape = as<Shape>(part); shape && !shape->polygon().empty()) {
            auto points = shape->polygon();
            for (Vec2& point : points) point.x = -point.x;
            shape->setPolygon(points);
        }
    }
}

int Monster::harm(std::string_view rule) {
    constexpr double MOST_DAMAGE = 1e9; // a corrupt packet may have set any `damageModifier`
    harmLeft = clamp(harmLeft + Data->real(techId, rule) * damageModifier, 0, MOST_DAMAGE);
    int whole = int(harmLeft);
    harmLeft -= whole;
    return whole;
}

void Monster::playSound(std::string_view name) const {
    if (auto sound = child<Sound>(name)) sound->startSound();
}

// ---- for peers that join ----

Bytes Monster::getFullSyncData() {
    PackedByteStream out;
    Record r(out, false);
    record(r);
    return out.data;
}
bool Monster::setFullSyncData(PackedByteStream& in) {
    createdDueToFullSync = true;
    Record r(in, true);
    record(r);
    return r.ok();
}

void Monster::record(Record& r) {
    Vec2 place = globalPosition();
    double turn = globalRotation();
    int order = drawOrder();
    bool flipped = sprite->flipX;
    r.byte(type), r.text(teamId), r.whole(tier), r.whole(stunPriority), r.text(size), r.whole(counter);
    r.text(damageSource), r.flag(invulnerable), r.real(receiveDamage), r.real(timeSinceLastShotAt);
    r.real(goalStunIntensity), r.real(minStunLevel), r.real(stunIntensity), r.real(fullStunAt),
        r.share(headCount);
    r.flag(leaving), r.flag(dead), r.flag(stunned), r.flag(hitSoundPlayed), r.flag(inOriginalSpawnPlan);
    r.real(damageSustainPerSecond), r.real(damageSustainSeconds), r.real(stunSustainSeconds),
        r.real(stunSustainLevel);
    r.real(currentHealth), r.real(maxHealth), r.real(currentStaggerDuration), r.flag(hittable),
        r.flag(shouldUpdateHitbox);
    r.whole(outlineFrames), r.whole(remainingFreeBlockers), r.real(speedModifier), r.real(damageModifier);
    r.vector(centerPosition), r.vector(linearVelocity), r.vector(lastPosition), r.real(currentStunLevel),
        r.id(UID);
    r.real(born), r.real(lived), r.dice(dice), r.vector(place), r.real(turn), r.whole(order), r.flag(flipped);
    if (!r.reads) return Utils::encodeAnimatedSprite2dState(r.bytes, *sprite);
    setPosition(place), setRotation(turn), setDrawOrder(order), setFlip(flipped);
    Utils::decodeAnimatedSprite2dState(r.bytes, *sprite);
}
