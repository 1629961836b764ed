#include "platform/Music.h"

#include "base/number.h"
#include "base/report.h"
#include "platform/SoundCard.h"

#include <SDL_mixer.h>

namespace {

std::shared_ptr<const std::string> bytes;  // the file; the mixer reads from it while the music plays
Mix_Music* music = nullptr;
Callback atEnd;

}  // namespace

bool Music::play(std::shared_ptr<const std::string> file, double volume, int start, const Callback& ended) {
    stop();
    SoundCard::open();
    bytes = std::move(file);
    constexpr int freeSource = 1;
    SDL_RWops* source = SDL_RWFromConstMem(bytes->data(), static_cast<int>(bytes->size()));
    music = Mix_LoadMUS_RW(source, freeSource);
    if (!music) return false;
    Mix_VolumeMusic(SoundCard::mixed(volume));
    constexpr int once = 1, withoutFading = 0;
    bool hasFailed = Mix_FadeInMusicPos(music, once, withoutFading, start / 1000.0) != 0;
    if (hasFailed) {
        stop();
        return false;
    }
    atEnd = ended;
    return true;
}

void Music::stop() {
    if (music) Mix_FreeMusic(std::exchange(music, nullptr));
    atEnd = {};
}

void Music::volume(double volume) { Mix_VolumeMusic(SoundCard::mixed(volume)); }

int Music::position() { return music ? toInt(Mix_GetMusicPosition(music) * 1000) : 0; }

void Music::poll() {
    if (!music || Mix_PlayingMusic()) return;
    Callback ended = atEnd;  // stop() clears `atEnd`
    stop();
    guarded("music", [&] { ended(); });
}
