// Packs a drop's position, rotation, speed and id into 16 bytes by hand, and logs each step.
#pragma once
#include "engine/math/Transform.h"
#include "engine/scene/Node.h"

class PackedByteStreamSandbox : public Node {
    NODE(PackedByteStreamSandbox, Node)
public:
    static Bytes create_packed_carryable_stream(const Transform& transform, Vec2 linear_velocity);
    static void unpack_carryable_data(const Bytes& buffer);
    static std::string binary_string_with_length(int64_t number);
    void onReady() override;
};
