#include "platform/SoundCard.h"

#include "base/Log.h"
#include "base/number.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <cstdlib>

namespace {

bool isOpen = false, isSilent = false;

bool openMixer() {
    constexpr int samplesPerSecond = 44100, stereo = 2, samplesPerBuffer = 1024;
    return Mix_OpenAudio(samplesPerSecond, AUDIO_S16SYS, stereo, samplesPerBuffer) == 0;
}

}  // namespace

void SoundCard::open() {
    if (isOpen) return;
    // Loads the decoders now, because sounds are decoded on several threads, and these must not load them.
    Mix_Init(MIX_INIT_MP3 | MIX_INIT_OGG);
    if (!openMixer()) {
        Log::log("no sound:", SDL_GetError());
        // Replaces the driver that has found no sound card by one that plays into nothing.
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, "dummy", SDL_HINT_OVERRIDE);
        isSilent = true;
        openMixer();
    }
    Mix_AllocateChannels(channels);
    isOpen = true;
    // Closes the device when the program ends. A static variable is set only once, however often the device is opened.
    static const int registered = std::atexit(close);
    static_cast<void>(registered);
}

void SoundCard::close() {
    if (!isOpen) return;
    Mix_CloseAudio();
    Mix_Quit();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    SDL_ResetHint(SDL_HINT_AUDIODRIVER);
    isOpen = isSilent = false;
}

bool SoundCard::works() { return isOpen && !isSilent; }

int SoundCard::mixed(double volume) { return toInt(std::clamp(volume, 0.0, 1.0) * MIX_MAX_VOLUME + 0.5); }
