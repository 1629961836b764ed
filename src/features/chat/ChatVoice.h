#pragma once
#include "base/owner.h"
#include "platform/Microphone.h"
#include "platform/StreamPlayer.h"

#include <map>

// Records and plays the voice messages of the chat. A recording is stored as a file on a web server, and the line of
// the chat contains the file's address.
class ChatVoice : public Owner {
public:
    ~ChatVoice() override;

    // Called when the player taps a voice message: plays it, or stops it if it is playing. Several messages can play at
    // the same time. The music is silent while they do.
    void toggle(const std::string& url);
    bool isPlaying(const std::string& url) const { return tapped_.contains(url); }
    // Plays a message that has just arrived. The music goes on.
    void play(const std::string& url);

    // Starts recording. Returns false when there is no microphone.
    bool startRecord();
    // Stops recording and stores the file on the web server. Then `stored` is called with the file's address and the
    // length of the message in milliseconds. The address is empty if the file couldn't be stored. The next recording
    // can begin before that.
    void stopRecord(Callback stored);
    void cancelRecord();
    bool isRecord() const { return isRecord_; }

private:
    void removeEnded(const StreamPlayer* player);
    void sendFile(const Recording& recording, int64_t upload);
    void finishUpload(int64_t upload, const struct HttpAnswer& answer);
    void updateMusic();

    std::map<std::string, std::shared_ptr<StreamPlayer>>
        tapped_;                                         // the messages that the player has tapped, by address
    std::vector<std::shared_ptr<StreamPlayer>> others_;  // the messages that play by themselves
    struct Upload {
        Callback stored;
        double milliseconds = 0;
    };
    std::map<int64_t, Upload> uploads_;
    int64_t lastUpload_ = 0;
    bool isRecord_ = false;
};
