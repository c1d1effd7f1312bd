// The music around the relic. On the way home, a second layer gets louder as the relic comes nearer; in the
// last wave, as the Kolv gets weaker. All layers of a piece run in step, including silent ones.
#include "content/gamemode/shared/RelicRun.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/Tarrow.h"
#include "engine/audio/Mixer.h"
#include "engine/audio/SoundPlayer.h"
#include "engine/core/Text.h"
#include "engine/scene/Tween.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/RunStage.h"
#include "game/Tarrows.h"
#include "systems/audio/Audio.h"

namespace {
constexpr double SILENT_DECIBELS = -60;
constexpr double FULL_MUSIC_DISTANCE = 500; // this near to home, all layers are at full volume

// The pieces that each kind of Tarrow has: an intro, its loop, a second layer, and two layers for the last
// wave.
constexpr const char* LAYERS[] = {"Relic Retrieval Layer 1 [intro]", "Relic Retrieval Layer 1 [loop]",
                                  "Relic Retrieval Layer 2 [loop]", "Final Push Layer 1 [loop]",
                                  "Final Push Layer 2 [loop]"};
std::string pieceOf(const std::string& tarrowId, const char* layer) {
    return "content/music/" + upperCase(tarrowId) + " " + layer;
}
// The kind of the team's first Tarrow. Its music plays if the relic is carried by something other than a
// Tarrow.
std::string firstKindOf(const std::string& teamId) {
    auto& tarrows = Tarrows->getAllOfTeam(teamId);
    return tarrows.empty() ? "" : tarrows[0]->techId;
}
} // namespace

void RelicRun::onBuilt() {
    intro = child<SoundPlayer>("RelicRetrievalLayer1Intro");
    layer1 = child<SoundPlayer>("RelicRetrievalLayer1Loop");
    layer2 = child<SoundPlayer>("RelicRetrievalLayer2Loop");
    desperation1 = child<SoundPlayer>("DesperationLayer1");
    desperation2 = child<SoundPlayer>("DesperationLayer2");
    for (SoundPlayer* player : {intro, layer1, layer2, desperation1, desperation2})
        player->setAwake(true); // music goes on in a pause
    intro->finished.connect(this, &RelicRun::onRelicRetrievalLayer1IntroFinished);
}

Tween& RelicRun::newFade(Weak<Tween>& fade) {
    if (fade) fade->kill();
    Tween& next = tween();
    fade = &next;
    return next;
}

// ---- the way home ----

void RelicRun::frame(double) {
    if (!started || relicRetrieved || hasEnded()) return;
    auto relics = tree().group("relic");
    auto relic = relics.empty() ? nullptr : as<Carryable>(relics[0]);
    if (!relic) return;
    double distance = relic->globalPosition().length();
    if (maxD == 0) maxD = distance;
    if (!relic->isCarried()) {
        if (musicPlaying) fadeRetrievalMusicOut();
        return;
    }
    if (!musicPlaying) {
        auto carrier = relic->carriedBy[0].get();
        auto tarrow = as<Tarrow>(carrier);
        fadeRetrievalMusicIn(tarrow ? tarrow->techId : firstKindOf(carrier->carryingTeam()));
    }
    double nearness = maxD > 0 ? clamp(1 - (distance - FULL_MUSIC_DISTANCE) / maxD, 0, 1) : 1;
    layer1->setVolume(SILENT_DECIBELS * (1 - mod3));
    layer2->setVolume(SILENT_DECIBELS * (1 - nearness * mod2));
}

void RelicRun::choosePieces(const std::string& tarrowId) {
    if (tarrowId == relicRetrievalMusicType || !mixer().has(pieceOf(tarrowId, LAYERS[0]))) return;
    relicRetrievalMusicType = tarrowId;
    SoundPlayer* players[] = {intro, layer1, layer2, desperation1, desperation2};
    for (size_t i = 0; i < std::size(players); ++i) players[i]->setStream(pieceOf(tarrowId, LAYERS[i]));
}

void RelicRun::fadeRetrievalMusicIn(const std::string& carrierKind) {
    choosePieces(carrierKind);
    musicPlaying = true;
    Level->stage->blockMusic = true;
    Audio->stopMusic();
    Audio->stopBattleMusic();
    if (!layer1->isPlaying()) {
        mod3 = 0;
        layer1->setVolume(SILENT_DECIBELS), layer2->setVolume(SILENT_DECIBELS);
        intro->play(), layer1->play(), layer2->play(); // the loops wait silently for the end of the intro
    }
    newFade(musicFade).to(intro, "volume", 0.0, 1).withIt().feed(0, 1, 1, [this](double share) {
        mod2 = share;
    });
}

// Fades the music out. All layers keep playing silently, so that they are in step when the relic is picked up
// again.
void RelicRun::fadeRetrievalMusicOut(double time) {
    musicPlaying = false;
    Level->stage->blockMusic = false;
    Tween& fade = newFade(musicFade);
    for (SoundPlayer* player : {intro, layer1, layer2})
        fade.to(player, "volume", SILENT_DECIBELS, time).withIt();
    fade.feed(mod2, 0, 1, [this](double share) { mod2 = share; });
}

// Notes that the intro is over, even if nobody carries the relic now: the next pick-up starts with the loop.
void RelicRun::onRelicRetrievalLayer1IntroFinished() {
    mod3 = 1;
    if (musicPlaying && !GameWorld->gameover) layer1->setVolume(0);
}

// ---- the last wave ----

void RelicRun::startDesperation() {
    if (desperation1->isPlaying()) return;
    if (relicRetrievalMusicType.empty())
        choosePieces(firstKindOf("team1")); // for machines that joined or loaded the run after the way home
    desperation1->setVolume(SILENT_DECIBELS), desperation2->setVolume(SILENT_DECIBELS);
    desperation1->play(), desperation2->play();
    newFade(desperationFade).to(desperation1, "volume", 0.0, 5);
}

void RelicRun::showDesperation(double health) {
    constexpr double FULL_HEALTH_DECIBELS = -40;
    double most = Data->of("team1.kolv.maxhealth").real();
    if (health <= 0 || Data->flag("team1.kolv.healthlocked"))
        fadeDesperationOut();
    else if (relicRetrieved && most > 0 && !hasEnded())
        desperation2->setVolume(FULL_HEALTH_DECIBELS * health / most);
}

void RelicRun::fadeDesperationOut(bool force) {
    if (desperationFade && !force) return;
    newFade(desperationFade)
        .to(desperation1, "volume", SILENT_DECIBELS, 2)
        .withIt()
        .to(desperation2, "volume", SILENT_DECIBELS, 2);
}
