#pragma once
#include "base/owner.h"

#include <map>
#include <memory>
#include <set>
#include <string>

class FileStreamUrlLoader;

// The game's music, and the short sounds over it, as loud as the player wants them. Files that are missing are silent.
class NewSoundControl : public Owner {
public:
    static NewSoundControl& getInstance();

    // The music of a place, by its address: it plays on and on, until that of another takes its place. "" ends it.
    void playMusic(const std::string& url);
    void closeMousic() { playMusic(""); }
    // The player has changed its volume.
    void changeMusicVal();
    // 0 keeps the music silent, because somebody speaks. With another value it begins anew.
    void setMusciValue(int value);
    // Nothing sounds while the game is in the background.
    void setSoundOpen(bool on);

    // A sound by its name, such as "buy"; or by its address: then `ended` takes that when the sound has come to its
    // end or can't be played. False when it isn't even tried.
    void playAudio(const std::string& name);
    bool playSound(const std::string& url, Callback ended = {});
    void closeRecord(const std::string& url);           // it stops
    bool isPlayerRecord(const std::string& url) const;  // it was played, and its bytes are here
    // The scene is left. What sounds at this moment comes to its end.
    void closeAll();

private:
    struct Effect;

    void musicStart();
    void musicCame();
    void failed(const struct FileData& data, const std::string& url);
    void play();

    std::string lastMusic_, loaded_;  // the one that is wanted, and the one whose bytes are here
    std::shared_ptr<const std::string> bytes_;
    std::shared_ptr<FileStreamUrlLoader> loader_;
    std::map<std::string, std::shared_ptr<Effect>> soundDic_;
    std::set<std::string> errArr_;  // addresses of files that don't exist
    bool openMusic_ = true, open_ = true;
};
