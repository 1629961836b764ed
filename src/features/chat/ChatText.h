#pragma once
#include "gamedata/ChatObjVO.h"
#include "velm/Box.h"
#include "velm/Clip.h"
#include "velm/UILabel.h"

// One line of the chat. In the chat window the text is in a speech bubble below the name of the speaker. On the main
// screen it has no bubble, and follows the name.
class ChatText : public Box {
public:
    using Line = std::shared_ptr<const ChatObjVO>;
    ChatText(Line line, double width, bool bubble);

    const ChatObjVO& line() const { return *line_; }
    void setVo(Line line);
    void showText(std::string markup);  // replaces the text of the line

private:
    // `colour` is for the parts of the text whose colour isn't set by the markup.
    UILabel& addText(std::string markup, double x, double y, double width, uint32_t colour = 0xDCE0CB);
    void showInBubble(std::string markup, bool isVoice);
    void showInLine(std::string markup, bool isVoice);
    void addHead(bool isOwn);
    void addBadge(uint32_t colour);
    void addBubble(const UILabel& text, bool isOwn);
    void addVoice(double x, double y, bool isOwn);
    void playVoice();
    void showPlaying();
    void openLink(const std::string& data);

    Line line_;
    const double lineWidth_;
    const bool bubble_;
    std::shared_ptr<UIBase3D> unheardMark_;  // beside a voice message that the player hasn't heard yet
    std::shared_ptr<Clip> playingClip_;      // an animation on the bar of a voice message while it is played
};
