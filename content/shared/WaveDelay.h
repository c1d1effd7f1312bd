// How long a wave is held back, in seconds. Strength is told in breaks, which grow longer in a run; the delay
// grows less.
#pragma once

inline double waveDelay(double strength, double timeBetweenWaves) {
    return strength * (0.3 * timeBetweenWaves + 0.7 * 60);
}
