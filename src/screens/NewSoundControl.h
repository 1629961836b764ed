#pragma once
#include "base/owner.h"

#include <map>
#include <memory>
#include <set>
#include <string>

class FileStreamUrlLoader;

// Plays the music and the sound effects of the game, with the volumes that the player has set. A missing file is
// skipped silently.
class NewSoundControl : public Owner {
public:
    static NewSoundControl& getInstance();

    // Repeats this music until another one is played. An empty address stops the music.
    void playMusic(const std::string& url);
    void closeMousic() { playMusic(""); }
    // Applies the music volume from the settings, after the player has changed it.
    void changeMusicVal();
    // 0 stops the music while a voice message is recorded or played. Any other value starts it again from its
    // beginning.
    void setMusciValue(int value);
    // Switches all sound off while the game is in the background.
    void setSoundOpen(bool on);

    // Plays a sound effect by its name, such as "buy".
    void playAudio(const std::string& name);
    // Plays a sound file. `ended` is called with its address when the sound has ended or can't be played. Returns
    // false, and never calls `ended`, when sounds are off or the file is known to be missing.
    bool playSound(const std::string& url, Callback ended = {});
    void closeRecord(const std::string& url);           // stops this sound
    bool isPlayerRecord(const std::string& url) const;  // whether this sound was played and is still loaded
    // Called when the player leaves a scene: stops the music and unloads the sounds. Those that play at the moment
    // still play to their end.
    void closeAll();

private:
    struct Effect;

    void musicStart();
    void musicLoaded();
    void loadingFailed(const struct FileData& data, const std::string& url);
    void play();

    std::string wantedMusic_, loadedMusic_;  // addresses; `bytes_` has the file of the loaded one
    std::shared_ptr<const std::string> bytes_;
    std::shared_ptr<FileStreamUrlLoader> loader_;
    std::map<std::string, std::shared_ptr<Effect>> effects_;  // by their addresses
    std::set<std::string> missing_;                           // addresses of files that don't exist
    bool isMusicOn_ = true, isSoundOn_ = true;
};
