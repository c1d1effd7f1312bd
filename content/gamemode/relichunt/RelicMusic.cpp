// The nearer the relic comes to its Kolv, the fuller its music; the worse the Kolv stands, the fuller that of
// the last wave. All layers of a piece run in step, the silent ones too.
#include "content/gamemode/relichunt/Relichunt.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/Tarrow.h"
#include "engine/audio/Mixer.h"
#include "engine/audio/SoundPlayer.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/RunStage.h"
#include "systems/audio/Audio.h"
#include "systems/deprecatedtween/DeprecatedTween.h"

namespace {
constexpr double SILENT = -60; // decibels
constexpr double NEAR = 500;   // pixels from home, where nothing is missing any more

// By the kind of the first to carry it: intro, its loop, the second layer, and the two of the last wave.
const std::pair<std::string_view, std::array<const char*, 5>> STREAMS[] = {
    {"tarrow1",
     {"content/music/TARROW1 Relic Retrieval Layer 1 [intro]",
      "content/music/TARROW1 Relic Retrieval Layer 1 [loop]",
      "content/music/TARROW1 Relic Retrieval Layer 2 [loop]",
      "content/music/LASER Desperation Layer 1 [loop]", "content/music/LASER Desperation Layer 2 [loop]"}},
    {"tarrow2",
     {"content/music/TARROW2 Relic Retrieval Layer 1 [intro]",
      "content/music/TARROW2 Relic Retrieval Layer 1 [loop]",
      "content/music/TARROW2 Relic Retrieval Layer 2 [loop]",
      "content/music/TARROW2 Final Push Layer 1 [loop]", "content/music/TARROW2 Final Push Layer 2 [loop]"}},
    {"tarrow3",
     {"content/music/tarrow3/tarrow3_relic_layer1_intro", "content/music/tarrow3/tarrow3_relic_layer1_loop",
      "content/music/tarrow3/tarrow3_relic_layer2_loop",
      "content/music/tarrow3/tarrow3_final_wave_layer1_loop",
      "content/music/tarrow3/tarrow3_final_wave_layer2_loop"}},
    {"tarrow4",
     {"content/music/tarrow4/tarrow4_relic_layer1_intro", "content/music/tarrow4/tarrow4_relic_layer1_loop",
      "content/music/tarrow4/tarrow4_relic_layer2_loop",
      "content/music/tarrow4/tarrow4_final_wave_layer1_loop",
      "content/music/tarrow4/tarrow4_final_wave_layer2_loop"}}};
} // namespace

void Relichunt::onBuilt() {
    intro = child<SoundPlayer>("RelicRetrievalLayer1Intro");
    layer1 = child<SoundPlayer>("RelicRetrievalLayer1Loop");
    layer2 = child<SoundPlayer>("RelicRetrievalLayer2Loop");
    desperation1 = child<SoundPlayer>("DesperationLayer1");
    desperation2 = child<SoundPlayer>("DesperationLayer2");
    musicTween = child<DeprecatedTween>("MusicTween");
    desperationTween = child<DeprecatedTween>("DesperationTween");
    scriptTween = child<DeprecatedTween>("ScriptTween");
    intro->finished.connect(this, &Relichunt::_on_RelicRetrievalLayer1Intro_finished);
}

// ---- the way home ----

void Relichunt::frame(double) {
    if (!started || relicRetrieved || ended) return;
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
        auto carrier = as<Tarrow>(relic->carriedBy[0].get());
        fadeRetrievalMusicIn(carrier ? carrier->techId : "");
    }
    double nearness = maxD > 0 ? clamp(1 - (distance - NEAR) / maxD, 0, 1) : 1;
    layer1->setVolume(SILENT * (1 - mod3));
    layer2->setVolume(SILENT * (1 - nearness * mod2));
}

void Relichunt::fadeRetrievalMusicIn(const std::string& carrierKind) {
    auto row = std::ranges::find(STREAMS, carrierKind, [](auto& row) { return row.first; });
    if (carrierKind != relicRetrievalMusicType && row != std::end(STREAMS) && mixer().has(row->second[0])) {
        relicRetrievalMusicType = carrierKind;
        SoundPlayer* players[] = {intro, layer1, layer2, desperation1, desperation2};
        for (size_t i = 0; i < std::size(players); ++i) players[i]->setStream(row->second[i]);
    }
    musicPlaying = true;
    as<RunStage>(Level->stage)->blockMusic = true;
    Audio->stopMusic();
    Audio->stopBattleMusic();
    if (!layer1->isPlaying()) {
        mod3 = 0;
        layer1->setVolume(SILENT), layer2->setVolume(SILENT);
        intro->play(), layer1->play(), layer2->play(); // the loops wait silently for the end of the intro
    }
    musicTween->remove_all();
    musicTween->interpolate_property(intro, "volume", intro->volume(), 0, 1, Easing::Linear, Way::In);
    musicTween->interpolate_method(
        this, [this](const Value& share) { mod2 = share.real(); }, 0.0, 1.0, 1, Easing::Linear, Way::In);
    musicTween->start();
}

// They run on in silence, so that they are in step when somebody takes it up again.
void Relichunt::fadeRetrievalMusicOut(double time) {
    musicPlaying = false;
    as<RunStage>(Level->stage)->blockMusic = false;
    musicTween->remove_all();
    for (SoundPlayer* player : {intro, layer1, layer2})
        musicTween->interpolate_property(player, "volume", player->volume(), SILENT, time, Easing::Linear,
                                         Way::In);
    musicTween->interpolate_method(
        this, [this](const Value& share) { mod2 = share.real(); }, mod2, 0.0, 1, Easing::Linear, Way::In);
    musicTween->start();
}

// Also when nobody hears it just then: whoever takes the relic up later hears the loop.
void Relichunt::_on_RelicRetrievalLayer1Intro_finished() {
    mod3 = 1;
    if (musicPlaying && !GameWorld->gameover) layer1->setVolume(0);
}

// ---- the last wave ----

void Relichunt::startDesperation() {
    if (desperation1->isPlaying()) return;
    desperation1->setVolume(SILENT), desperation2->setVolume(SILENT);
    desperation1->play(), desperation2->play();
    desperationTween->interpolate_property(desperation1, "volume", SILENT, 0, 5);
    desperationTween->start();
}

void Relichunt::showDesperation(double health) {
    constexpr double BARELY = -40;
    double most = Data->of("team1.kolv.maxhealth").real();
    if (health <= 0 || Data->flag("team1.kolv.healthlocked"))
        fadeDesperationOut();
    else if (relicRetrieved && most > 0)
        desperation2->setVolume(BARELY * health / most);
}

void Relichunt::fadeDesperationOut(bool force) {
    if (force) desperationTween->remove_all();
    if (desperationTween->is_active()) return;
    for (SoundPlayer* player : {desperation1, desperation2})
        desperationTween->interpolate_property(player, "volume", player->volume(), SILENT, 2);
    desperationTween->start();
}
