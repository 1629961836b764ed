#pragma once
#include "hongbaoUI.h"

// The window of a red packet, a gift that the player opens with a tap. Then it shows what was in the packet. Players
// get packets from monsters, from their guild and for buying ingots.
class RedPacketView : public hongbaoUI {
public:
    explicit RedPacketView(const std::string& title);
    void startOver() override { wonImage.visible(false); }
    // Shows the next closed packet. A prize that the player is still looking at stays.
    void opened() final {
        if (!wonImage.visible()) {
            look(true, false);
            showPacket();
        }
    }

protected:
    virtual void showPacket() = 0;        // fills the window with the packet that can be opened next
    virtual void open() = 0;              // a tap on the button of the closed packet
    virtual void next() { close("ok"); }  // a tap on the button below the prize

    void showOpened(int32_t cid, int32_t count, const std::string& text);
    void showEmpty(const std::string& text);  // other players have taken everything

private:
    void look(bool isClosed, bool hasPrize);
};
