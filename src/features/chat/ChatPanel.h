#pragma once
#include "features/chat/ChatText.h"
#include "velm/Panel.h"
#include "velm/VBox.h"

// The lines of one channel, the newest at its foot.
class ChatPanel : public Panel {
public:
    ChatPanel(double width, double height, double inset = 35, double space = 5, bool bubbles = true);

    ChatText& appendMessage(const ChatText::Line& line);
    void clearAllMessage() { lines_.removeAllChild(); }
    void DeleteByName(const std::string& name);
    int maxDeleteNumber = 60;  // with 0 the newest line stands alone

private:
    bool isAtEnd() const;
    void toEnd();
    void showWhatIsInSight();

    VBox& lines_ = addChild<VBox>();
    const double inset_;
    const bool bubbles_;
};
