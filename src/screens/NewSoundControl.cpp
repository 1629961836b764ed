#include "screens/NewSoundControl.h"

#include "base/tasks.h"
#include "config/Setting.h"
#include "engine/io/FileStreamUrlLoader.h"
#include "gamedata/UrlManager.h"
#include "platform/Music.h"
#include "platform/Sound.h"
#include "platform/SoundCard.h"

namespace {

constexpr int musicGap = 1000;  // milliseconds of silence before it begins again

}  // namespace

// A short sound. One may ask for it before its file has come.
struct NewSoundControl::Effect : Owner {
    explicit Effect(const std::string& url) : url(url) {
        SoundCard::open();  // its format is that of the samples
        loader->load({url}, then(&Effect::came));
    }

    void came() {
        if (!loader->data.ok) {
            ended(url);
            return getInstance().failed(loader->data, url);
        }
        runBeside([file = std::move(loader->data.bytes)] { return std::make_shared<Sound>(file); },
                  then(&Effect::decoded));
        loader.reset();
    }
    void decoded(const std::shared_ptr<Sound>& made) {
        sound = made;
        if (isWanted) play();
    }
    void play() {
        isWanted = !sound;
        if (!sound) return;
        playing = sound->play(Setting::soundVolume * .01, then([this] { ended(url); }));
        if (!playing) ended(url);
    }

    const std::string url;
    std::shared_ptr<FileStreamUrlLoader> loader = make<FileStreamUrlLoader>();
    std::shared_ptr<Sound> sound;
    Callback ended;
    bool isWanted = false;
    int playing = 0;  // the last one
};

NewSoundControl& NewSoundControl::getInstance() {
    static const auto one = make<NewSoundControl>();
    return *one;
}

void NewSoundControl::playMusic(const std::string& url) {
    if (url == lastMusic_) return;
    lastMusic_ = url;
    musicStart();
}

void NewSoundControl::musicStart() {
    clearTimer(&NewSoundControl::play);
    Music::stop();
    loader_.reset();  // what still comes is another one's
    if (lastMusic_.empty() || errArr_.contains(lastMusic_) || !openMusic_ || !open_ || Setting::musicVolume <= 0)
        return;
    if (loaded_ == lastMusic_) return play();
    loader_ = make<FileStreamUrlLoader>();
    loader_->load({lastMusic_}, then(&NewSoundControl::musicCame));
}

void NewSoundControl::musicCame() {
    if (!loader_->data.ok) return failed(loader_->data, std::exchange(lastMusic_, ""));
    bytes_ = std::make_shared<std::string>(std::move(loader_->data.bytes));
    loaded_ = lastMusic_;
    musicStart();
}

// What doesn't exist isn't asked for again; anything else may come the next time.
void NewSoundControl::failed(const FileData& data, const std::string& url) {
    if (data.missing) errArr_.insert(url);
    soundDic_.erase(url);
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
    if (openMusic_ != on) {
        openMusic_ = on;
        musicStart();
    }
}

void NewSoundControl::setSoundOpen(bool on) {
    if (open_ != on) {
        open_ = on;
        musicStart();
    }
}

void NewSoundControl::playAudio(const std::string& name) { playSound(UrlManager::getAudioMusic(name)); }

bool NewSoundControl::playSound(const std::string& url, Callback ended) {
    if (Setting::soundVolume <= 0 || !open_ || errArr_.contains(url)) return false;
    std::shared_ptr<Effect>& effect = soundDic_[url];
    if (!effect) effect = make<Effect>(url);
    if (ended.alive()) effect->ended = std::move(ended);  // who waits hears of it also when somebody else plays it
    effect->play();
    return true;
}

void NewSoundControl::closeRecord(const std::string& url) {
    auto effect = soundDic_.find(url);
    if (effect == soundDic_.end()) return;
    Sound::stop(effect->second->playing);
    soundDic_.erase(effect);
}

bool NewSoundControl::isPlayerRecord(const std::string& url) const {
    auto effect = soundDic_.find(url);
    return effect != soundDic_.end() && effect->second->playing;
}

void NewSoundControl::closeAll() {
    std::erase_if(soundDic_, [](const auto& effect) { return !effect.second->isWanted; });
    closeMousic();
}
