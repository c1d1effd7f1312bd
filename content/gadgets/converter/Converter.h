// A drum in the cellar that turns one resource into another. A player chooses the conversion, and any player
// of the team can take out the result. With the queue switched on, the same conversion starts again by
// itself.
#pragma once
#include "content/gadgets/CellarGadget.h"
#include "content/gadgets/converter/Conversion.h"
#include "content/shared/SharedUse.h"

class AnimatedSprite;

class Converter : public CellarGadget, public SharedUse {
    NODE(Converter, CellarGadget)
public:
    enum class State : uint8_t { IDLE, PROCESSING, OPENING, READY };
    State state = State::IDLE;
    double processingCountdown = 0; // seconds until the conversion is finished
    ConversionType lastConversion = ConversionType::NONE;

    // The ways to use a converter. Numbers between TAKE and QUEUE_ON start the conversion with that number.
    enum Press : uint8_t { TAKE, QUEUE_ON = uint8_t(ConversionType::IRON_TO_IRON) + 1, QUEUE_OFF, PRESSES };

    int uses() const override { return PRESSES; }
    bool canUse(Tarrow* tarrow, int what) const override;
    void used(Tarrow* tarrow, int what) override;
    void refused(Tarrow* tarrow, int what) override;
    bool canFocusUse(Tarrow*) override { return true; }
    bool useHit(Tarrow* tarrow) override; // hands out finished ore, or asks the player what to convert
    bool useHold(Tarrow*) override { return false; }
    void keep(SaveRecord& save) override;
    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

private:
    bool isQueued() const;
    void enter(State next);
    bool convert(ConversionType type);
    void repeat();
    void emitResources(Tarrow* tarrow);
    void emitOne();
    void opened();
    void show();

    uint8_t producedAmount = 0;
    double queueCooldown = 0; // seconds until the queue starts the next conversion
    // Finished pieces that still have to come out, one after the other.
    int emitAmount = 0;
    std::string emitResource;
    double emitDelay = 0.5;
    Weak<Tarrow> receiver; // none: the pieces fly into the shaft
    State shown = State::IDLE;
    AnimatedSprite* sprite = nullptr;
};
