#pragma once
#include "hongbaoUI.h"

// A red packet: closed until the player opens it, and then with what was in it. Monsters, guilds and recharging bring
// some.
class RedPacketView : public hongbaoUI {
public:
    explicit RedPacketView(const std::string& title);
    void startOver() override { gongxi.visible(false); }
    // Another one may be the next by now; what was won stays.
    void opened() final {
        if (!gongxi.visible()) {
            look(true, false);
            showPacket();
        }
    }

protected:
    virtual void showPacket() = 0;        // the one that can be opened next
    virtual void open() = 0;              // a tap on the button of the closed one
    virtual void next() { close("ok"); }  // and on that of the opened one

    void showOpened(int32_t cid, int32_t count, const std::string& text);
    void showEmpty(const std::string& text);  // others were faster

private:
    void look(bool isClosed, bool hasPrize);
};
