/*
 * Switches the window between a closed packet, a prize and an empty packet, all through look().
 */
#include "screens/panels/RedPacketView.h"

RedPacketView::RedPacketView(const std::string& title) {
    closeOther = false;
    titleLabel.text(title);
    click(openButton, &RedPacketView::open);
    click(nextButton, &RedPacketView::next);
}

void RedPacketView::showOpened(int32_t cid, int32_t count, const std::string& text) {
    // This makes `wonImage` visible, by which opened() knows that it must not replace the prize
    // with the next packet.
    look(false, true);
    prizeSlot.show(cid, count);
    textLabel.text(text);
}

void RedPacketView::showEmpty(const std::string& text) {
    look(false, false);
    textLabel.text(text);
}

void RedPacketView::look(bool isClosed, bool hasPrize) {
    showIf(isClosed, openButton, packetClip, packetImage);
    showIf(!isClosed, nextButton, textLabel);
    showIf(hasPrize, prizeSlot, wonImage);
}
