#include "features/chat/ChatText.h"

#include "base/number.h"
#include "base/Pattern.h"
#include "base/text.h"
#include "engine/text/TextField.h"
#include "features/chat/ChatLinks.h"
#include "features/chat/ChatUtil.h"
#include "features/chat/ChatVoice.h"
#include "gamedata/UserData.h"
#include "script/Offer.h"
#include "script/RegExp.h"
#include "velm/Image.h"

namespace {

constexpr double headHeight = 46, badgeWidth = 68;  // the head has the badge of the channel and the speaker's name
constexpr double bubbleTail = 8, bubbleEdge = 6;
// The skins of the badges, by channel.
constexpr const char* badges[] = {"img_pdxt", "img_pdsj", "img_pdhh", "img_pdzd", "img_pdfj", "img_pdsl"};

std::string badgeOf(const ChatObjVO& line) {
    bool isFromCamp = line.type >= ChatObjVO::Camp && !line.severType;
    if (isFromCamp) return "png.liaotian.zy_" + std::to_string(line.zhenIndex + 1);
    return std::string("png.liaotian.") + badges[line.type <= ChatObjVO::Private ? line.type : 0];
}

// The picture of a face by its code, such as "/05".
std::shared_ptr<Image> getFace(const std::string& code) {
    auto face = make<Image>("png.liaotian.emotion." + std::to_string(toInt(toNumber(replaceAll(code, "/", "")))));
    face->setSize(30, 30);
    face->offsetY(.15);  // in the middle of the line
    return face;
}
constexpr const char* faceCodes = "/([01][0-9]|2[0-3])";
const OfferAs faces[] = {
    {"ChatFaceUtil.getFace", [](std::string code) -> std::shared_ptr<Owner> { return getFace(code); }},
    {"ChatFaceUtil.getRegExp", Told{[]() -> ScriptValue { return std::make_shared<RegExp>(faceCodes, "g"); }}},
};

// Replaces codes in the text by pictures, which are added to `field`. "/05" is a face. "@ti" is the arrow behind the
// name of an item that would be an improvement for the player.
std::string withPictures(const std::string& markup, TextField& field) {
    static const Pattern codes(std::string(faceCodes) + "|@ti");
    int count = 0;
    return codes.replace(markup, [&](std::string_view code) {
        bool isFace = code[0] == '/';
        auto picture = isFace ? getFace(std::string(code)) : make<Image>("png.comp.tisheng");
        std::string id = std::to_string(count++);
        field.addImgWithID(picture, id);
        return "<img src='" + id + "' width='" + (isFace ? "35" : "20") + "'/>";
    });
}

}  // namespace

ChatText::ChatText(Line line, double width, bool bubble) : lineWidth_(width), bubble_(bubble) {
    setVo(std::move(line));
}

void ChatText::setVo(Line line) {
    line_ = std::move(line);
    showText(ChatUtil::getChatstr(*line_));
}

void ChatText::showText(std::string markup) {
    bool isVoice = ChatUtil::voiceOf(line_->cont).has_value();
    removeAllChild();
    unheardMark_.reset();
    if (bubble_) showInBubble(std::move(markup), isVoice);
    else showInLine(std::move(markup), isVoice);
}

// The player's own private messages are at the right, all others at the left.
void ChatText::showInBubble(std::string markup, bool isVoice) {
    constexpr double margin = 12;
    bool isOwn = line_->type == ChatObjVO::Private && line_->sendName == myself().nickname;
    addHead(isOwn);
    UILabel& text = addText(std::move(markup), margin, headHeight + bubbleEdge, lineWidth_ - 2 * margin);
    if (isOwn) text.x(lineWidth_ - text.textWidth() - 10);
    else if (line_->center) text.x((lineWidth_ - text.textWidth()) / 2);
    if (isVoice) {
        addVoice(margin, headHeight, isOwn);
        height(headHeight + 40);
    } else {
        addBubble(text, isOwn);
        height(headHeight + text.textHeight() + 2 * bubbleEdge + 4);
    }
}

void ChatText::showInLine(std::string markup, bool isVoice) {
    std::string speaker = (ChatUtil::getChatTypeStr(*line_) + ChatUtil::getSendName(*line_)).markup;
    UILabel& text = addText(speaker + markup, 0, 0, lineWidth_);
    if (isVoice) addVoice(text.textWidth(), 2, false);
    height(text.textHeight() + 5);
}

// Adds a label for a text with links and pictures.
UILabel& ChatText::addText(std::string markup, double x, double y, double width, uint32_t colour) {
    auto& text = add<UILabel>();
    text.setPosition(x, y);
    text.isHtml(true);
    text.wordWrap(true);
    text.size(20);
    text.color(colour);
    text.leading(5);
    text.width(width);
    text.text(withPictures(markup, text.nativeText));
    text.height(text.textHeight());
    text.nativeText.onLink(then(&ChatText::openLink));
    return text;
}

// Adds the badge of the channel and the name of the speaker. The player's own private messages have no badge, and his
// name is at the right.
void ChatText::addHead(bool isOwn) {
    constexpr uint32_t colour = 0xF8EFDA;
    constexpr double gap = 6;
    if (!isOwn) addBadge(colour);
    if (line_->sendName.empty()) return;
    double x = isOwn ? 0 : badgeWidth + gap, mostWidth = lineWidth_ - badgeWidth - gap;
    UILabel& speaker = addText(ChatUtil::getSendName(*line_), x, 8, mostWidth, colour);
    if (isOwn) speaker.x(lineWidth_ - speaker.textWidth());
}

void ChatText::addBadge(uint32_t colour) {
    add<Image>(badgeOf(*line_)).y(2);
    auto& name = add<UILabel>();
    name.size(20);
    name.color(colour);
    name.align("center");
    name.setPosition(0, 5);
    name.setSize(badgeWidth, 30);
    name.text(ChatUtil::channelName(*line_));
}

void ChatText::addBubble(const UILabel& text, bool isOwn) {
    auto bubble = make<Image>("png.liaotian.liaotian_qp");
    bubble->sizeGrid({30, 30, 15, 5});
    bubble->setSize(text.textWidth() + 24, text.textHeight() + bubbleTail + 2 * bubbleEdge);
    bubble->setPosition(isOwn ? lineWidth_ + 5 : text.x() - 12, headHeight - bubbleTail);
    if (isOwn) bubble->scaleX(-bubble->scaleX());
    addChildAt(bubble, 0);
}

// Adds the bar of a voice message, which plays it when the player taps it. The length of the bar shows how long the
// message is.
void ChatText::addVoice(double x, double y, bool isOwn) {
    int32_t seconds = ChatUtil::voiceOf(line_->cont)->seconds;
    double length = std::min(80 + 10. * seconds, 300.);
    if (isOwn) x = lineWidth_ - length - 10;

    auto& bar = add<Image>("png.comp.yuyingtiao");
    bar.sizeGrid({50, 0, 10, 0});
    bar.setSize(length, 34);
    bar.setPosition(x, y);
    bar.uirect = Rectangle{0, 0, length, 34};
    click(bar, &ChatText::playVoice);

    // An animation, which is only visible while the message is played.
    playingClip_ = make<Clip>("png.comp.clip_bofang", 4, 3);
    playingClip_->setPosition(x + 15, y);
    playingClip_->mouseEnabled = false;
    playingClip_->visible(false);
    playingClip_->autoPlay(true);
    addChild(playingClip_);

    auto& duration = add<UILabel>();
    duration.size(22);
    duration.align("right");
    duration.setPosition(x + length - 70, y + 3);
    duration.setSize(60, 28);
    duration.text(std::to_string(seconds) + "\"");

    bool isOwnMessage = line_->sendName == myself().nickname;
    if (isOwnMessage) return;
    unheardMark_ = make<Image>("png.comp.gantanhao");
    unheardMark_->setPosition(x + length + 2, y + 2);
    addChild(unheardMark_);
}

void ChatText::playVoice() {
    if (unheardMark_) {
        unheardMark_->removeSelf();
        unheardMark_.reset();
    }
    session<ChatVoice>().toggle(ChatUtil::voiceOf(line_->cont)->url);
    showPlaying();
}

// Shows the animation until the message has ended.
void ChatText::showPlaying() {
    constexpr int pause = 100;
    playingClip_->visible(session<ChatVoice>().isPlaying(ChatUtil::voiceOf(line_->cont)->url));
    if (playingClip_->visible()) doOnce(pause, &ChatText::showPlaying);
}

void ChatText::openLink(const std::string& data) { exeChatLink(data, *line_); }
