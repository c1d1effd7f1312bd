/*
 * Takes a converter through its states: idle, processing, opening, ready and back to idle. Presses
 * reach used(), and the host alone acts on them: convert() takes the price, frame() counts down,
 * opened() follows the end of the opening animation, and emitResources() lines up the pieces that
 * emitOne() lets out. On the host enter() makes these changes of state, shows them and reports
 * them to the synchronizer; a peer that reads a new state in keep() shows it too. Between
 * conversions repeat() serves the queue.
 */
#include "content/gadgets/converter/Converter.h"
#include "content/gadgets/converter/ConverterPopup.h"
#include "content/kolv/Kolv.h"
#include "content/map/drops/Drops.h"
#include "content/shared/StateSynchronizer.h"
#include "content/tarrow/Tarrow.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Sprite.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/achievements/Achievements.h"
#include "systems/audio/Audio.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"
#include "systems/telemetry/Backend.h"

REGISTER(Converter, c) {}

namespace {
constexpr double QUEUE_WAIT_SECONDS = 2, QUEUE_RETRY_SECONDS = 1;
constexpr double SECONDS_PER_PIECE_TO_HANDS = 0.1, SECONDS_PER_PIECE_TO_SHAFT = 0.8;
} // namespace

void Converter::onBuilt() {
    sprite = child<AnimatedSprite>("Sprite");
    sprite->finished.connect(this, &Converter::opened);
}
void Converter::onReady() {
    Style->init(this);
    show();
    Achievements->addIfOpen(this, "CONVERTER_USE", teamId);
}

bool Converter::isQueued() const {
    return bool(Data->ofOr(teamId, ".converter.queue", false)) &&
           bool(Data->ofOr(teamId, ".converter.queueselected", false));
}

// ---- presses ----

bool Converter::useHit(Tarrow* tarrow) {
    return state == State::READY ? use(tarrow, TAKE) : ConverterPopup::open(this, tarrow);
}

bool Converter::canUse(Tarrow*, int what) const {
    if (what == TAKE) return state == State::READY;
    if (what >= QUEUE_ON) return bool(Data->ofOr(teamId, ".converter.queue", false));
    // Here what is 1 to 5, as TAKE is 0 and QUEUE_ON is 6, so it is a valid row number for
    // Conversion::of().
    return state == State::IDLE && Conversion::of(ConversionType(what), teamId).enoughResources(teamId);
}
void Converter::refused(Tarrow*, int) { Audio->sound("gui_err"); }

void Converter::used(Tarrow* tarrow, int what) {
    if (!Network->isServer()) return; // clients get the result with the host's next state
    if (what >= QUEUE_ON)
        Data->apply(teamId, ".converter.queueselected", what == QUEUE_ON);
    else if (what == TAKE)
        emitResources(tarrow);
    else
        convert(ConversionType(what));
}

// ---- its work, on the host ----

void Converter::enter(State next) {
    state = next;
    show();
    child<StateSynchronizer>()->changed();
}

bool Converter::convert(ConversionType type) {
    Conversion chosen = Conversion::of(type, teamId);
    // repeat() comes here without asking canUse(), so the stock is checked again. NONE is not
    // offered and ends here too.
    if (!chosen.enoughResources(teamId)) return false;
    Data->changeByInt(teamId + ".inventory." + chosen.from, -chosen.resourcesIn);
    lastConversion = type;
    producedAmount = uint8_t(chosen.resourcesOut);
    processingCountdown = chosen.seconds(teamId);
    enter(State::PROCESSING);
    Backend->event(
        "converter",
        {{"from", chosen.from}, {"in", chosen.resourcesIn}, {"to", chosen.to}, {"out", chosen.resourcesOut}});
    return true;
}

void Converter::frame(double dt) {
    bool isHost = Network->isServer();
    // Stands before the pause check, so waiting pieces still come out during a soft pause.
    if (isHost && emitAmount > 0 && (emitDelay -= dt) <= 0) emitOne();
    if (GameWorld->softPaused(teamId)) return;
    if (state == State::PROCESSING) {
        // Clients count down as well, but stay at 0 until the host's next state arrives.
        processingCountdown = std::max(0.0, processingCountdown - dt * GameWorld->cycleSpeed);
        if (isHost && processingCountdown == 0) enter(State::OPENING);
    } else if (isHost && state != State::OPENING && (queueCooldown -= dt) <= 0)
        repeat();
}

void Converter::repeat() {
    queueCooldown = QUEUE_RETRY_SECONDS;
    if (isQueued()) {
        // The old result must leave first, as convert() overwrites producedAmount.
        if (state == State::READY) emitResources(nullptr);
        convert(lastConversion);
    } else if (state == State::IDLE && lastConversion != ConversionType::NONE) {
        // Forgets the conversion, so that a queue switched on later doesn't start it again. As it
        // is NONE from then on, this is reported just once.
        lastConversion = ConversionType::NONE;
        child<StateSynchronizer>()->changed();
    }
}

void Converter::opened() {
    // The signal isn't tied to one animation, so the state has to tell whether the drum was
    // opening.
    if (state != State::OPENING || !Network->isServer()) return;
    queueCooldown = QUEUE_WAIT_SECONDS;
    enter(State::READY);
}

// Pieces of another resource that are still waiting come out first.
void Converter::emitResources(Tarrow* tarrow) {
    std::string resource = Conversion::of(lastConversion, teamId).to;
    while (emitAmount > 0 && emitResource != resource) emitOne();
    emitResource = resource;
    // Pieces of the same resource add up: 3 left over and 5 new make 8, and these all go to the
    // new receiver.
    emitAmount += producedAmount;
    emitDelay = 0;
    receiver = tarrow;
    queueCooldown = QUEUE_WAIT_SECONDS;
    enter(State::IDLE);
    Backend->event("gadget_used", {{"gadget", "converter"}});
}

void Converter::emitOne() {
    --emitAmount;
    // Ten pieces take about 1 second to a player's hands and 8 seconds to the shaft.
    emitDelay = receiver ? SECONDS_PER_PIECE_TO_HANDS : SECONDS_PER_PIECE_TO_SHAFT;
    if (receiver) return handOut(emitResource, receiver);
    Vec2 from = descendant<Node2D>("Output")->globalPosition();
    // The sign points the push towards the Kolv, and a greater distance makes it stronger.
    double toMiddle = Level->getKolv(teamId)->globalPosition().x - from.x;
    Level->drops->networkSpawn({.type = emitResource,
                                .position = from,
                                .impulse = {toMiddle, Program::current->random.real(-20, 20)},
                                .gravityScale = 0,
                                .linearDamp = 1});
}

// ---- on every peer ----

void Converter::show() {
    // In the order of State, like SOUNDS below, which has no entry for READY.
    constexpr const char* ANIMATIONS[] = {"idle", "active", "release", "ready"};
    sprite->ensure(ANIMATIONS[size_t(state)]);
    auto output = child<Sprite>("OutputIcon");
    output->setVisible(state == State::READY);
    if (state == State::READY)
        output->setTexture(Texture::load("content/icons/icon_" + Conversion::of(lastConversion, teamId).to));
    auto working = child<Sound>("WorkingSound");
    state == State::PROCESSING ? working->startIfNotPlaying() : working->stopIfPlaying();

    // show() also runs when the state is the same as before, and then no sound may start.
    if (std::exchange(shown, state) == state) return;
    constexpr const char* SOUNDS[] = {"TakenSound", "StartSound", "FinishedSound"};
    if (state != State::READY) child<Sound>(SOUNDS[size_t(state)])->startSound();
}

void Converter::keep(SaveRecord& save) {
    CellarGadget::keep(save);
    save("state", state, State::READY)("processingCountdown", processingCountdown);
    save("producedAmount", producedAmount)("lastConversion", lastConversion, ConversionType::IRON_TO_IRON);
    // The receiver isn't kept, so pieces that a new converter loads fly into the shaft.
    save.forSaves("emitAmount", emitAmount).forSaves("emitResource", emitResource);
    // Before the node is in the tree, showing is left to onReady().
    if (save.isReading() && isInTree()) show();
}
