// How many seconds a wave is held back. `strength` is given in breaks between waves. Those get longer during
// a run, but the delay grows less.
#pragma once

inline double waveDelay(double strength, double timeBetweenWaves) {
    return strength * (0.3 * timeBetweenWaves + 0.7 * 60);
}
