#pragma once
#include "gamedata/ChatObjVO.h"
#include "script/session.h"

#include <map>

class UIBase3D;

// Records a voice message while the player holds a button, on the main screen or in the chat window. When he releases
// it, the message is stored on the web server, and then the event "spoken" is raised with it. The player can record the
// next message before that.
class Speaking : public Owner {
public:
    // Whether the player can speak on this channel. If not, he is told why.
    static bool checkChannel(int32_t channel);

    // Begins a message. `partner` is the receiver of a private one. Returns false, after the player was told why, when
    // he can't speak there now.
    bool press(int32_t channel, const std::string& partner = {});
    void release();  // ends the message and sends it
    void leave();    // the finger has left the button: cancels the message
    bool isSending() const { return !unstored_.empty(); }

    int32_t isHangHui = 0;  // the channel that a script has chosen for the next message; 0 if it hasn't

private:
    void record();
    bool endPress();
    void sendStored(int64_t number, const std::string& url, double milliseconds);

    std::shared_ptr<UIBase3D> hint_;  // is shown while the button is held
    int32_t channel_ = 0;
    std::string partner_;
    std::map<int64_t, ChatObjVO> unstored_;  // the messages that aren't stored yet, by their numbers
    int64_t lastMessage_ = 0;
};
