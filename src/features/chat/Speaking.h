#pragma once
#include "gamedata/ChatObjVO.h"
#include "script/session.h"

#include <map>

class UIBase3D;

// What a button does that is held to speak, on the main screen and in the chat window. When it is let go, "spoken"
// tells what was said and for whom, as soon as it is stored. Several messages may be on their way.
class Speaking : public Owner {
public:
    // Whether he may speak there, or is told why not.
    static bool checkChannel(int32_t channel);

    // False when nobody would hear him.
    bool press(int32_t channel, const std::string& partner = {});
    void release();
    void leave();  // the finger has gone aside: nothing is said
    bool isSending() const { return !said_.empty(); }

    int32_t isHangHui = 0;  // the channel that a script has chosen for the next message

private:
    void record();
    bool letGo();
    void stored(int64_t message, const std::string& url, double milliseconds);

    std::shared_ptr<UIBase3D> sign_;
    int32_t channel_ = 0;
    std::string partner_;
    std::map<int64_t, ChatObjVO> said_;  // in their order, until they are stored
    int64_t last_ = 0;
};
