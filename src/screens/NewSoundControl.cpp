#include "screens/NewSoundControl.h"

#include "base/tasks.h"
#include "config/Setting.h"
#include "engine/io/FileStreamUrlLoader.h"
#include "gamedata/UrlManager.h"
#include "platform/Music.h"
#include "platform/Sound.h"
#include "platform/SoundCard.h"

namespace {

constexpr int musicGap = 1000;  // milliseconds of silence before the music is repeated

}  // namespace

// A sound effect. It can be played before its file is loaded: then it starts as soon as it can.
struct NewSoundControl::Effect : Owner {
    explicit Effect(const std::string& url) : url(url) {
        SoundCard::open();  // the sound is decoded into the format of the sound card
        loader->load({url}, then(&Effect::loaded));
    }

    void loaded() {
        if (!loader->data.ok) {
            ended(url);
            return getInstance().loadingFailed(loader->data, url);
        }
        runBeside([file = std::move(loader->data.bytes)] { return std::make_shared<Sound>(file); },
                  then(&Effect::decoded));
        loader.reset();
    }
    void decoded(const std::shared_ptr<Sound>& decodedSound) {
        sound = decodedSound;
        if (isWaiting) play();
    }
    void play() {
        isWaiting = !sound;
        if (isWaiting) return;
        playing = sound->play(Setting::soundVolume * .01, then([this] { ended(url); }));
        if (!playing) ended(url);
    }

    const std::string url;
    std::shared_ptr<FileStreamUrlLoader> loader = make<FileStreamUrlLoader>();
    std::shared_ptr<Sound> sound;
    Callback ended;
    bool isWaiting = false;  // starts when it is decoded
    int playing = 0;         // the number of the last playback, for Sound::stop
};

NewSoundControl& NewSoundControl::getInstance() {
    static const auto one = make<NewSoundControl>();
    return *one;
}

void NewSoundControl::playMusic(const std::string& url) {
    if (url == wantedMusic_) return;
    wantedMusic_ = url;
    musicStart();
}

void NewSoundControl::musicStart() {
    clearTimer(&NewSoundControl::play);
    Music::stop();
    loader_.reset();  // may still be loading the previous music
    bool isSilent = !isMusicOn_ || !isSoundOn_ || Setting::musicVolume <= 0;
    if (isSilent || wantedMusic_.empty() || missing_.contains(wantedMusic_)) return;
    if (loadedMusic_ == wantedMusic_) return play();
    loader_ = make<FileStreamUrlLoader>();
    loader_->load({wantedMusic_}, then(&NewSoundControl::musicLoaded));
}

void NewSoundControl::musicLoaded() {
    if (!loader_->data.ok) return loadingFailed(loader_->data, std::exchange(wantedMusic_, ""));
    bytes_ = std::make_shared<std::string>(std::move(loader_->data.bytes));
    loadedMusic_ = wantedMusic_;
    musicStart();
}

// Remembers files that don't exist, so that they aren't requested again. After any other error the next call tries
// again.
void NewSoundControl::loadingFailed(const FileData& data, const std::string& url) {
    if (data.missing) missing_.insert(url);
    effects_.erase(url);
}

void NewSoundControl::play() {
    Music::play(bytes_, Setting::musicVolume * .01, 0, then([this] { doOnce(musicGap, &NewSoundControl::play); }));
}

void NewSoundControl::changeMusicVal() {
    if (Music::position() && Setting::musicVolume > 0) Music::volume(Setting::musicVolume * .01);
    else musicStart();
}

void NewSoundControl::setMusciValue(int value) {
    bool on = value > 0;
    if (isMusicOn_ == on) return;
    isMusicOn_ = on;
    musicStart();
}

void NewSoundControl::setSoundOpen(bool on) {
    if (isSoundOn_ == on) return;
    isSoundOn_ = on;
    musicStart();
}

void NewSoundControl::playAudio(const std::string& name) { playSound(UrlManager::getAudioMusic(name)); }

bool NewSoundControl::playSound(const std::string& url, Callback ended) {
    if (Setting::soundVolume <= 0 || !isSoundOn_ || missing_.contains(url)) return false;
    std::shared_ptr<Effect>& effect = effects_[url];
    if (!effect) effect = make<Effect>(url);
    // If the caller passes no callback, the callback of an earlier caller is kept, because that caller still waits for
    // the end of this sound.
    if (ended.alive()) effect->ended = std::move(ended);
    effect->play();
    return true;
}

void NewSoundControl::closeRecord(const std::string& url) {
    auto effect = effects_.find(url);
    if (effect == effects_.end()) return;
    Sound::stop(effect->second->playing);
    effects_.erase(effect);
}

bool NewSoundControl::isPlayerRecord(const std::string& url) const {
    auto effect = effects_.find(url);
    return effect != effects_.end() && effect->second->playing;
}

void NewSoundControl::closeAll() {
    std::erase_if(effects_, [](const auto& effect) { return !effect.second->isWaiting; });
    closeMousic();
}
