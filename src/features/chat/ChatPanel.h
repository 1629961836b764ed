#pragma once
#include "features/chat/ChatText.h"
#include "velm/Panel.h"
#include "velm/VBox.h"

// The lines of one channel, the newest at its foot.
class ChatPanel : public Panel {
public:
    ChatPanel(double width, double height);

    void appendMessage(const ChatText::Line& line);
    void DeleteByName(const std::string& name);

private:
    bool isAtEnd() const;
    void toEnd();

    VBox& lines_ = addChild<VBox>();
};
