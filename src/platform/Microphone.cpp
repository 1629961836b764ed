#include "platform/Microphone.h"

#include "platform/SoundCard.h"
#include "platform/Voice.h"

#include <SDL.h>

#include <optional>

namespace {

SDL_AudioDeviceID device = 0;      // 0 while nothing is recorded
std::optional<VoiceWriter> voice;  // compresses the recording

}  // namespace

bool Microphone::start() {
    stop();
    SoundCard::open();
    if (!SoundCard::works()) return false;
    SDL_AudioSpec wanted{};
    wanted.freq = voiceRate;
    wanted.format = AUDIO_S16SYS;
    wanted.channels = 1;
    wanted.samples = 512;  // in the device's buffer
    constexpr int forRecording = 1, withoutChanges = 0, goOn = 0;
    device = SDL_OpenAudioDevice(nullptr, forRecording, &wanted, nullptr, withoutChanges);
    if (!device) return false;
    voice.emplace();
    SDL_PauseAudioDevice(device, goOn);  // a device is paused when it is opened
    return true;
}

Recording Microphone::stop() {
    if (!device) return {};
    SDL_PauseAudioDevice(device, 1);
    poll();
    SDL_CloseAudioDevice(std::exchange(device, 0));
    Recording recording{std::move(voice->file), voice->seconds()};
    voice.reset();
    return recording;
}

void Microphone::poll() {
    if (!device) return;
    int16_t samples[4096];
    while (uint32_t size = SDL_DequeueAudio(device, samples, sizeof samples)) voice->add({samples, size / 2});
}
