// A short effect that plays once and ends: where a sphere hits, and where it is cut.
#include "engine/render/AnimatedSprite.h"
#include "systems/style/Style.h"

class PassingSprite : public AnimatedSprite {
    NODE(PassingSprite, AnimatedSprite)
public:
    void onReady() override {
        Style->init(this);
        finished.connect(this, &PassingSprite::free);
    }
};
REGISTER(PassingSprite, c) {}
