#pragma once
#include "gamedata/ChatObjVO.h"
#include "velm/Box.h"
#include "velm/Clip.h"
#include "velm/UILabel.h"

// One line of the chat: in the window it stands in a bubble below its speaker, on the main screen behind him.
class ChatText : public Box {
public:
    using Line = std::shared_ptr<const ChatObjVO>;
    ChatText(Line line, double width, bool bubble);

    const ChatObjVO& line() const { return *line_; }
    void setVo(Line line);
    void showText(std::string markup);  // in place of what was said

private:
    // The colour is for what the markup doesn't colour.
    UILabel& addText(std::string markup, double x, double y, double width, uint32_t colour = 0xDCE0CB);
    void addHead(bool isOwn);
    void addBubble(const UILabel& text, bool isOwn);
    void addVoice(double x, double y, bool isOwn);
    void playVoice();
    void showPlaying();
    void linkTapped(const std::string& data);

    Line line_;
    const double lineWidth_;
    const bool bubble_;
    std::shared_ptr<UIBase3D> unheard_;
    std::shared_ptr<Clip> playing_;  // runs over the bar while it is heard
};
