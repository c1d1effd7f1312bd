// Packs a drop's position, rotation, speed and id into 16 bytes by hand, and logs each step.
#pragma once
#include "engine/math/Transform.h"
#include "engine/scene/Node.h"

class PackedByteStreamSandbox : public Node {
    NODE(PackedByteStreamSandbox, Node)
public:
    static Bytes createPackedCarryableStream(const Transform& transform, Vec2 linearVelocity);
    static void unpackCarryableData(const Bytes& buffer);
    static std::string binaryStringWithLength(int64_t number);
    void onReady() override;
};
