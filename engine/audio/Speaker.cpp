/*
 * Opens the default sound device through SDL, which then asks the Mix for each block; if that
 * fails, the program goes on with a warning.
 */
#include "engine/audio/Speaker.h"
#include "engine/scene/Program.h"
#include <SDL.h>

constexpr int BLOCK_SAMPLES = 512; // samples that the device asks for at a time: 11 ms

Speaker::Speaker(Mix& mix) {
    SDL_AudioSpec wanted{
        .freq = SAMPLES_PER_SECOND, .format = AUDIO_F32SYS, .channels = 2, .samples = BLOCK_SAMPLES};
    // SDL keeps this bare pointer, so the Mix must outlive the Speaker.
    wanted.userdata = &mix;
    wanted.callback = [](void* self, Uint8* to, int bytes) {
        // 4096 bytes are 512 pairs of floats.
        static_cast<Mix*>(self)->render(reinterpret_cast<float*>(to), size_t(bytes) / (2 * sizeof(float)));
    };
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) == 0) device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (device)
        SDL_PauseAudioDevice(device, 0);
    else
        Program::current->log.warn(std::string("no sound: ") + SDL_GetError());
}
Speaker::~Speaker() {
    if (device) SDL_CloseAudioDevice(device);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}
