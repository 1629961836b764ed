#include "platform/Sound.h"

#include "base/lists.h"
#include "base/report.h"
#include "platform/SoundCard.h"
#include "platform/Voice.h"

#include <SDL_mixer.h>

#include <vector>

namespace {

// A sound that is playing.
struct Playing {
    int id;
    int channel;  // of the mixer; `noChannel` if the sound has ended
    std::shared_ptr<Mix_Chunk> samples;
    Callback ended;
};
constexpr int noChannel = -1;
std::vector<Playing> playingSounds;
int lastId = 0;

// The mixer's channel on which a sound plays, or `noChannel` if the sound has ended.
int channelOf(int id) {
    for (const Playing& playing : playingSounds)
        if (playing.id == id) return playing.channel;
    return noChannel;
}

Mix_Chunk* decode(std::string_view file) {
    constexpr int freeSource = 1;
    return Mix_LoadWAV_RW(SDL_RWFromConstMem(file.data(), static_cast<int>(file.size())), freeSource);
}

}  // namespace

Sound::Sound(std::string_view file) {
    SoundCard::open();
    samples_.reset(isVoice(file) ? decode(voiceToWav(file)) : decode(file), Mix_FreeChunk);
}

// Returns an id for the other functions, or 0 if the sound can't be played.
int Sound::play(double volume, const Callback& ended, int times) {
    if (!samples_) return 0;
    constexpr int anyFreeChannel = -1;
    int repetitions = times - 1;
    int channel = Mix_PlayChannel(anyFreeChannel, samples_.get(), repetitions);
    if (channel == noChannel) return 0;
    Mix_Volume(channel, SoundCard::mixed(volume));
    // Another sound may have ended on this channel since the last poll(). The next poll() calls its callback.
    for (Playing& playing : playingSounds)
        if (playing.channel == channel) playing.channel = noChannel;
    ++lastId;
    playingSounds.push_back({.id = lastId, .channel = channel, .samples = samples_, .ended = ended});
    return lastId;
}

void Sound::stop(int id) {
    int channel = channelOf(id);
    if (channel != noChannel) Mix_HaltChannel(channel);
    drop(playingSounds, [&](const Playing& playing) { return playing.id == id; });
}

void Sound::volume(int id, double volume) {
    int channel = channelOf(id);
    if (channel != noChannel) Mix_Volume(channel, SoundCard::mixed(volume));
}

void Sound::poll() {
    // Asks the mixer only once for each sound, because another thread plays the sounds, and one can end at any moment.
    for (Playing& playing : playingSounds)
        if (playing.channel != noChannel && !Mix_Playing(playing.channel)) playing.channel = noChannel;
    auto hasEnded = [](const Playing& playing) { return playing.channel == noChannel; };
    std::vector<Callback> callbacks;
    for (const Playing& playing : playingSounds)
        if (hasEnded(playing)) callbacks.push_back(playing.ended);
    drop(playingSounds, hasEnded);
    // The callbacks run after the list has changed, because they may play or stop other sounds.
    for (const Callback& callback : callbacks) guarded("sound", [&] { callback(); });
}
