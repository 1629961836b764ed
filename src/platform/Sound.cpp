#include "platform/Sound.h"

#include "base/lists.h"
#include "base/report.h"
#include "platform/SoundCard.h"
#include "platform/Voice.h"

#include <SDL_mixer.h>

#include <vector>

namespace {

struct Playing {
    int id, channel;
    std::shared_ptr<Mix_Chunk> samples;
    Callback ended;
};
std::vector<Playing> all;
int lastId = 0;

// The channel a sound plays on, -1 when it has ended.
int channelOf(int id) {
    for (const Playing& playing : all)
        if (playing.id == id) return playing.channel;
    return -1;
}

Mix_Chunk* decode(std::string_view file) {
    return Mix_LoadWAV_RW(SDL_RWFromConstMem(file.data(), static_cast<int>(file.size())), 1);
}

}  // namespace

Sound::Sound(std::string_view file) {
    SoundCard::open();
    samples_.reset(isVoice(file) ? decode(voiceToWav(file)) : decode(file), Mix_FreeChunk);
}

int Sound::play(double volume, const Callback& ended, int times) {
    int channel = samples_ ? Mix_PlayChannel(-1, samples_.get(), times - 1) : -1;
    if (channel < 0) return 0;
    Mix_Volume(channel, SoundCard::mixed(volume));
    for (Playing& playing : all)
        if (playing.channel == channel) playing.channel = -1;  // it has ended, and the frame hasn't noticed yet
    all.push_back({++lastId, channel, samples_, ended});
    return lastId;
}

void Sound::stop(int id) {
    if (int channel = channelOf(id); channel >= 0) Mix_HaltChannel(channel);
    drop(all, [&](const Playing& playing) { return playing.id == id; });
}

void Sound::volume(int id, double volume) {
    if (int channel = channelOf(id); channel >= 0) Mix_Volume(channel, SoundCard::mixed(volume));
}

void Sound::poll() {
    std::vector<Callback> ended;
    drop(all, [&](const Playing& playing) {
        if (playing.channel >= 0 && Mix_Playing(playing.channel)) return false;
        ended.push_back(playing.ended);
        return true;
    });
    for (const Callback& callback : ended) guarded("sound", [&] { callback(); });
}
