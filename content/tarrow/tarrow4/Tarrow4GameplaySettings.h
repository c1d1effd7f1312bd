// The fixed numbers of the fourth Tarrow: for its arms, its way of digging, its holes. Numbers that upgrades
// change stand in properties.yaml. Units are pixels and seconds.
#pragma once
#include "engine/math/Numbers.h"

struct Tarrow4GameplaySettings {
    // ---- carrying and moving ----
    static constexpr int MAX_CARRY = 3;
    static constexpr double SPEED_BUFF_SCALE = 2.3;
    static constexpr double GRAVITY = 400, MAX_FALL_SPEED = 200, AIR_CONTROL_SPEED = 200;
    static constexpr double TENTACLE_MOVE_SPEED_SCALE = 8, TENTACLE_MOVE_SPEED_MAX = 1200;
    static constexpr double TENTACLE_LENGTH_CONSTRAINT_BUFFER = 5;
    static constexpr double MOVE_ACCELERATION = 3, MOVE_DECELERATION = 6;
    static constexpr double THROW_FORCE = 150;

    // ---- digging ----
    static constexpr double MINING_SEARCH_MAX_DISTANCE = 50;
    static constexpr double MINING_POSITION_SPEED_MULTIPLIER_MIN = 1.2,
                            MINING_POSITION_SPEED_MULTIPLIER_MAX = 1.6;
    static constexpr double MINING_POSITION_OFFSET = 24; // from the tile's middle
    static constexpr double MINING_OSCILLATION_SPEED = 12, MINING_OSCILLATION_AMPLITUDE = 2;

    // ---- chips that fly off where a claw grips or lets go ----
    struct ClawMark {
        int sparks, dirt;
        double IMPULSE_MIN, IMPULSE_MAX, SCALE;
    };
    static constexpr ClawMark ATTACH{1, 1, 15, 50, 0.5}, DETACH{1, 1, 10, 40, 0.35};
    static constexpr ClawMark METAL_ATTACH{3, 0, 20, 60, 0.4}, METAL_DETACH{2, 0, 15, 50, 0.3};

    // ---- holes for goblins ----
    static constexpr int HOLE_TOTAL_PUNCHES = 6;
    static constexpr double HOLE_PUNCH_BASE_INTERVAL = 0.35, HOLE_SPAWN_PUNCH_DURATION = 0.25;
    static constexpr double HOLE_PUNCH_HIT_PERCENT = 0.6, HOLE_PUNCH_PITCH = 0.5;
    static constexpr double HOLE_CANCEL_DISTANCE = 24;
    static constexpr double HOLE_RETREAT_DISTANCE = 16, HOLE_RETREAT_TIMEOUT = 0.2;
    static constexpr double SURFACE_PUNCH_SPEED_SCALE = 1.2;
    static constexpr int SQUAD_TRIGGER_KNOCK_COUNT = 3;
    static constexpr double SQUAD_TRIGGER_RANGE = 48;
};
