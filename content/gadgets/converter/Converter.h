// A drum in the cellar that turns one resource into another. Somebody chooses what, and somebody takes it
// out; with its queue it does the same again by itself.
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
    double processingCountdown = 0; // seconds
    ConversionType lastConversion = ConversionType::NONE;

    // What a press means: take the pieces out, begin the conversion of that number, or switch the queue.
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
    double queueCooldown = 0; // seconds until it goes on by itself
    // Pieces that still come out, one after the other.
    int emitAmount = 0;
    std::string emitResource;
    double emitDelay = 0.5;
    Weak<Tarrow> receiver; // none: it flies out
    State shown = State::IDLE;
    AnimatedSprite* sprite = nullptr;
};
