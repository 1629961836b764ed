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
    int id, channel;
    std::shared_ptr<Mix_Chunk> samples;
    Callback ended;
};
std::vector<Playing> all;
int lastId = 0;

// The mixer's channel on which a sound plays. It is -1 if the sound has ended.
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
    constexpr int anyFreeChannel = -1;
    int repetitions = times - 1;
    int channel = samples_ ? Mix_PlayChannel(anyFreeChannel, samples_.get(), repetitions) : -1;
    if (channel < 0) return 0;
    Mix_Volume(channel, SoundCard::mixed(volume));
    // Another sound may have ended on this channel since the last poll(), which will call its callback.
    for (Playing& playing : all)
        if (playing.channel == channel) playing.channel = -1;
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
