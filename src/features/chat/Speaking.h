#pragma once
#include "gamedata/ChatObjVO.h"
#include "script/session.h"

class UIBase3D;

// What a button does that is held to speak. When it is let go, "spoken" tells what was said and for whom. One message
// is on its way at a time.
class Speaking : public Owner {
public:
    void press(int32_t channel, const std::string& partner = {});
    void release();
    void leave();  // the finger has gone aside: nothing is said
    bool isSending() const { return isSending_; }

    int32_t isHangHui = 0;  // the channel that a script has chosen for the next message

private:
    void record();
    bool letGo();
    void stored(const std::string& url, double milliseconds);

    std::shared_ptr<UIBase3D> sign_;
    ChatObjVO said_;
    bool isSending_ = false;
};
