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

constexpr double headHeight = 46, badgeWidth = 68;
constexpr double tail = 8, edge = 6;  // of a bubble
constexpr const char* badges[] = {"img_pdxt", "img_pdsj", "img_pdhh", "img_pdzd", "img_pdfj", "img_pdsl"};

std::string badgeOf(const ChatObjVO& line) {
    if (line.type >= ChatObjVO::Camp && !line.severType) return "png.liaotian.zy_" + std::to_string(line.zhenIndex + 1);
    return std::string("png.liaotian.") + badges[line.type <= ChatObjVO::Private ? line.type : 0];
}

// Of a sign like "/05".
std::shared_ptr<Image> getFace(const std::string& code) {
    auto face = make<Image>("png.liaotian.emotion." + std::to_string(toInt(toNumber(replaceAll(code, "/", "")))));
    face->setSize(30, 30);
    face->offsetY(.15);  // in the middle of the line
    return face;
}
constexpr const char* faceSigns = "/([01][0-9]|2[0-3])";
const OfferAs faces[] = {
    {"ChatFaceUtil.getFace", [](std::string code) -> std::shared_ptr<Owner> { return getFace(code); }},
    {"ChatFaceUtil.getRegExp", Told{[]() -> ScriptValue { return std::make_shared<RegExp>(faceSigns, "g"); }}},
};

// Pictures for the signs that stand for them: "/05" is a face, and "@ti" the arrow behind what is an improvement.
std::string withPictures(const std::string& markup, TextField& field) {
    static const Pattern signs(std::string(faceSigns) + "|@ti");
    int count = 0;
    return signs.replace(markup, [&](std::string_view sign) {
        bool isFace = sign[0] == '/';
        auto picture = isFace ? getFace(std::string(sign)) : make<Image>("png.comp.tisheng");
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
    double width = lineWidth_;
    bool bubble = bubble_, isOwn = bubble && line_->type == ChatObjVO::Private && line_->sendName == myself().nickname;
    bool isVoice = ChatUtil::voiceOf(line_->cont).has_value();
    removeAllChild();
    unheard_.reset();
    if (bubble) addHead(isOwn);
    else markup = (ChatUtil::getChatTypeStr(*line_) + ChatUtil::getSendName(*line_)).markup + markup;

    UILabel& text =
        addText(std::move(markup), bubble ? 12 : 0, bubble ? headHeight + edge : 0, width - (bubble ? 24 : 0));
    if (isOwn) text.x(width - text.textWidth() - 10);
    else if (bubble && line_->center) text.x((width - text.textWidth()) / 2);
    if (isVoice) addVoice(bubble ? 12 : text.textWidth(), bubble ? headHeight : 2, isOwn);
    else if (bubble) addBubble(text, isOwn);
    height(isVoice && bubble ? headHeight + 40 : text.textHeight() + (bubble ? headHeight + 2 * edge + 4 : 5));
}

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
    text.nativeText.onLink(then(&ChatText::linkTapped));
    return text;
}

// The channel's badge, and who speaks.
void ChatText::addHead(bool isOwn) {
    if (!isOwn) {
        add<Image>(badgeOf(*line_)).y(2);
        auto& name = add<UILabel>();
        name.size(20);
        name.color(0xF8EFDA);
        name.align("center");
        name.setPosition(0, 5);
        name.setSize(badgeWidth, 30);
        name.text(ChatUtil::channelName(*line_));
    }
    if (line_->sendName.empty()) return;
    UILabel& speaker =
        addText(ChatUtil::getSendName(*line_), isOwn ? 0 : badgeWidth + 6, 8, lineWidth_ - badgeWidth - 6, 0xF8EFDA);
    if (isOwn) speaker.x(lineWidth_ - speaker.textWidth());
}

void ChatText::addBubble(const UILabel& text, bool isOwn) {
    auto ground = make<Image>("png.liaotian.liaotian_qp");
    ground->sizeGrid({30, 30, 15, 5});
    ground->setSize(text.textWidth() + 24, text.textHeight() + tail + 2 * edge);
    ground->setPosition(isOwn ? lineWidth_ + 5 : text.x() - 12, headHeight - tail);
    if (isOwn) ground->scaleX(-ground->scaleX());
    addChildAt(ground, 0);
}

// As long as what was said.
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
    playing_ = make<Clip>("png.comp.clip_bofang", 4, 3);
    playing_->setPosition(x + 15, y);
    playing_->mouseEnabled = false;
    playing_->visible(false);
    playing_->autoPlay(true);
    addChild(playing_);
    auto& duration = add<UILabel>();
    duration.size(22);
    duration.align("right");
    duration.setPosition(x + length - 70, y + 3);
    duration.setSize(60, 28);
    duration.text(std::to_string(seconds) + "\"");
    if (line_->sendName == myself().nickname) return;
    unheard_ = make<Image>("png.comp.gantanhao");
    unheard_->setPosition(x + length + 2, y + 2);
    addChild(unheard_);
}

void ChatText::playVoice() {
    if (unheard_) {
        unheard_->removeSelf();
        unheard_.reset();
    }
    session<ChatVoice>().toggle(ChatUtil::voiceOf(line_->cont)->url);
    showPlaying();
}

void ChatText::showPlaying() {
    constexpr int often = 100;
    playing_->visible(session<ChatVoice>().isPlaying(ChatUtil::voiceOf(line_->cont)->url));
    if (playing_->visible()) doOnce(often, &ChatText::showPlaying);
}

void ChatText::linkTapped(const std::string& data) { exeChatLink(data, *line_); }
