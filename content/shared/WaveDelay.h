// How many seconds a wave is held back. With a strength of 1, a break of 60 seconds between waves becomes
// twice as long. Breaks grow during a run, but the delay grows more slowly.
#pragma once

inline double waveDelay(double strength, double timeBetweenWaves) {
    return strength * (0.3 * timeBetweenWaves + 0.7 * 60);
}
