#include "features/chat/ChatPanel.h"

#include "base/text.h"
#include "features/chat/ChatUtil.h"
#include "gamedata/UserData.h"
#include "script/Offer.h"
#include "velm/ScrollBar.h"
#include "velm/Taps.h"

ChatPanel::ChatPanel(double width, double height, double inset, double space, bool bubbles)
    : inset_(inset), bubbles_(bubbles) {
    setSize(width, height);
    vScrollBarSkin("1");
    lines_.space(space);
    listen(*vScrollBar(), UIEvent::change, &ChatPanel::showWhatIsInSight);
}

// Called whenever something has moved. The rest would take as long to draw.
void ChatPanel::showWhatIsInSight() {
    double top = vScrollBar()->value();
    for (const auto& child : lines_.children()) {
        auto& line = static_cast<ChatText&>(*child);
        line.visible(line.y() < top + height() && line.y() + line.height() > top);
    }
}

ChatText& ChatPanel::appendMessage(const ChatText::Line& line) {
    bool isFollowed = maxDeleteNumber && (isAtEnd() || line->sendName == myself().nickname);
    if (isFollowed) doFrameOnce(3, &ChatPanel::toEnd);
    if (!maxDeleteNumber) {
        clearAllMessage();
        scrollTo();
    } else if (lines_.numChildren() > maxDeleteNumber) {
        double gone = lines_.getChildAt(1)->y();
        lines_.removeChildAt(0);
        if (!isFollowed) scrollTo(0, std::max(vScrollBar()->value() - gone, 0.));
    }
    return lines_.add<ChatText>(line, width() - inset_, bubbles_);
}

void ChatPanel::DeleteByName(const std::string& name) {
    for (int i = lines_.numChildren(); i-- > 0;)
        if (static_cast<ChatText*>(lines_.getChildAt(i))->line().sendName == name) lines_.removeChildAt(i);
}

// Whoever reads what was said before stays there.
bool ChatPanel::isAtEnd() const { return vScrollBar()->value() >= vScrollBar()->max() - 1; }

void ChatPanel::toEnd() {
    if (!isAtEnd()) Taps::appeared(*this);  // another line lies there by now
    scrollTo(0, vScrollBar()->max());
}

// Whom a tap on the name is for.
static ScriptValue speakerOf(const ChatObjVO& line) {
    if (!line.id || line.sendName.empty()) return nullptr;
    bool isOwn = line.type == ChatObjVO::Private && line.sendName == myself().nickname;
    auto who = std::make_shared<ScriptMap>();
    who->set("id", toScript(line.id));
    who->set("name", isOwn ? line.otherName : line.sendName);
    who->set("sex", line.sex);
    who->set("vip", line.vip);
    who->set("lvl", line.lvl);
    who->set("faction", line.faction);
    if (line.type != ChatObjVO::Private) who->set("otherStr", line.otherName);
    std::vector<int32_t> items;
    for (const ChatObjVO::Flaunt& item : line.Flauntarr) items.push_back(item.id);
    if (line.isisFlaunt) who->set("Flauntarr", toScript(items));
    return ScriptValue(std::move(who));
}
// Scripts have lists of lines as well: new ChatPanel(300, 200).appendMessage(new ChatVO(1, "text")).
static ScriptValue shownLine(ChatObjVO line) {
    ScriptValue shown = toScript(line);
    ScriptObject& record = *shown.object();
    record.set("msg", ChatUtil::getChatstr(line).markup);
    record.set("vo", toScript(line));
    record.set("data", speakerOf(line));
    record.set("isrecord", ChatUtil::voiceOf(line.cont).has_value());
    std::vector<std::string> parts;
    for (std::string_view part : split(line.cont, '$')) parts.emplace_back(part);
    record.set("recordDataArr", toScript(parts));
    return shown;
}
static ChatText::Line lineOf(const ScriptValue& told) {
    return std::make_shared<const ChatObjVO>(fromScript<ChatObjVO>(told));
}
// What it reads may be theirs, beside what somebody has said.
static void showOwn(ChatText& text, const ScriptValue& told) {
    if (ScriptValue own = told.get("msg"); own.isText()) text.showText(own.text());
}
static const OfferAs linesOfScripts[] = {
    {"ChatUtil.getChatVo", shownLine},
    {"ChatVO.new",
     [](int32_t type, std::string text, bool, ScriptValue speaker, std::optional<ChatObjVO> said) {
         ScriptValue line = shownLine(said.value_or(ChatObjVO{.type = type, .cont = text}));
         if (said && !text.empty()) {
             line.object()->set("type", type);
             line.object()->set("msg", text);
         }
         if (!speaker.isNothing()) line.object()->set("data", speaker);
         return line;
     },
     true, nullptr, nullptr},
    {"ChatText.new",
     [](double width, ScriptValue line, ScriptValue, bool bubble) -> std::shared_ptr<Owner> {
         auto text = make<ChatText>(lineOf(line), width, bubble);
         showOwn(*text, line);
         return text;
     },
     5, false},
    {"ChatPanel.new",
     [](double width, double height, ScriptValue, ScriptValue, double inset, double space,
        bool bubbles) -> std::shared_ptr<Owner> { return make<ChatPanel>(width, height, inset, space, bubbles); },
     nullptr, nullptr, 10, 5, false},
};
static void append(ChatPanel& list, ScriptValue line) { showOwn(list.appendMessage(lineOf(line)), line); }
static const OfferMember listOfLines[] = {
    {"appendMessage", append},
    {"setNewMessage",
     [](ChatPanel& list, std::vector<ScriptValue> lines) {
         list.clearAllMessage();
         for (const ScriptValue& line : lines) append(list, line);
     }},
    {"clearAllMessage", &ChatPanel::clearAllMessage},
    {"DeleteByName", &ChatPanel::DeleteByName},
    {"setVo",
     [](ChatText& text, ScriptValue line) {
         text.setVo(lineOf(line));
         showOwn(text, line);
     }},
    {"getTextWidth", [](ChatText& text) { return text.width(); }},
};
static const OfferProperty partsOfLine[] = {
    {"chatvo", [](ChatText& text) { return shownLine(text.line()); }},
    {"Text", [](ChatText& text) { return ChatUtil::getChatstr(text.line()).markup; }, &ChatText::showText},
};
static const OfferProperty limit("maxDeleteNumber", &ChatPanel::maxDeleteNumber);
