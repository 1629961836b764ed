#pragma once
#include "features/chat/ChatText.h"
#include "velm/Panel.h"
#include "velm/VBox.h"

// The scrolling list with the lines of one channel. The newest line is at the bottom.
class ChatPanel : public Panel {
public:
    // The lines are `inset` pixels narrower than the panel, and `space` pixels apart. With `bubbles` each text is in a
    // speech bubble.
    ChatPanel(double width, double height, double inset = 35, double space = 5, bool bubbles = true);

    ChatText& appendMessage(const ChatText::Line& line);
    void clearAllMessage() { lines_.removeAllChild(); }
    void DeleteByName(const std::string& name);
    int maxDeleteNumber =
        60;  // if there are more lines, the oldest one is removed; with 0 only the newest one is shown

private:
    bool isAtEnd() const;
    void scrollToEnd();
    void hideLinesOutOfView();

    VBox& lines_ = addChild<VBox>();
    const double inset_;
    const bool bubbles_;
};
