#pragma once
#include "base/owner.h"
#include "platform/Microphone.h"
#include "platform/StreamPlayer.h"

#include <map>

// Voice messages: what players say is a file on a web server, and a line of the chat has its address.
class ChatVoice : public Owner {
public:
    ~ChatVoice() override;

    // A tap on a message plays it, also beside others, and a second one ends it. Meanwhile the music is silent.
    void toggle(const std::string& url);
    bool isPlaying(const std::string& url) const { return tapped_.contains(url); }
    // As it arrives, beside whatever else can be heard.
    void play(const std::string& url);

    // From pressing the button to letting go. `sent` hears the address and the milliseconds; an empty address when it
    // came to nothing. Several may be on their way.
    bool startRecord();
    void stopRecord(Callback sent);
    void cancelRecord();
    bool isRecord() const { return isRecord_; }

private:
    void updownFile(const Recording& recording, int64_t upload);
    void stored(int64_t upload, const struct HttpAnswer& answer);
    void hush();

    std::map<std::string, std::shared_ptr<StreamPlayer>> tapped_;  // by their addresses
    std::vector<std::shared_ptr<StreamPlayer>> others_;
    struct Upload {
        Callback sent;
        double milliseconds = 0;
    };
    std::map<int64_t, Upload> uploads_;
    int64_t lastUpload_ = 0;
    bool isRecord_ = false;
};
