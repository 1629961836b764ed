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
    listen(*vScrollBar(), UIEvent::change, &ChatPanel::hideLinesOutOfView);
}

// Called whenever the panel was scrolled. Lines out of view would take as long to draw as the others.
void ChatPanel::hideLinesOutOfView() {
    double top = vScrollBar()->value();
    for (const auto& child : lines_.children()) {
        auto& line = static_cast<ChatText&>(*child);
        line.visible(line.y() < top + height() && line.y() + line.height() > top);
    }
}

// Adds a line at the bottom. The panel scrolls to it, unless the player has scrolled up to read older lines. To his own
// lines it always scrolls.
ChatText& ChatPanel::appendMessage(const ChatText::Line& line) {
    bool showsOneLine = maxDeleteNumber == 0, isOwn = line->sendName == myself().nickname;
    bool scrolls = !showsOneLine && (isAtEnd() || isOwn);
    if (scrolls) doFrameOnce(3, &ChatPanel::scrollToEnd);
    if (showsOneLine) {
        clearAllMessage();
        scrollTo();
    } else if (lines_.numChildren() > maxDeleteNumber) {
        double removedHeight = lines_.getChildAt(1)->y();
        lines_.removeChildAt(0);
        if (!scrolls) scrollTo(0, std::max(vScrollBar()->value() - removedHeight, 0.));  // keeps the view in place
    }
    return lines_.add<ChatText>(line, width() - inset_, bubbles_);
}

void ChatPanel::DeleteByName(const std::string& name) {
    for (int i = lines_.numChildren(); i-- > 0;)
        if (static_cast<ChatText*>(lines_.getChildAt(i))->line().sendName == name) lines_.removeChildAt(i);
}

bool ChatPanel::isAtEnd() const { return vScrollBar()->value() >= vScrollBar()->max() - 1; }

void ChatPanel::scrollToEnd() {
    if (!isAtEnd()) Taps::appeared(*this);  // a tap may still be meant for the line that was there before
    scrollTo(0, vScrollBar()->max());
}

// The player for whom a tap on the name of the line opens the menu. In a private message of the player himself that is
// the receiver. Null for a line of the game itself.
static ScriptValue speakerOf(const ChatObjVO& line) {
    if (!line.id || line.sendName.empty()) return nullptr;
    bool isOwn = line.type == ChatObjVO::Private && line.sendName == myself().nickname;
    auto speaker = std::make_shared<ScriptMap>();
    speaker->set("id", toScript(line.id));
    speaker->set("name", isOwn ? line.otherName : line.sendName);
    speaker->set("sex", line.sex);
    speaker->set("vip", line.vip);
    speaker->set("lvl", line.lvl);
    speaker->set("faction", line.faction);
    if (line.type != ChatObjVO::Private) speaker->set("otherStr", line.otherName);
    std::vector<int32_t> items;
    for (const ChatObjVO::Flaunt& item : line.Flauntarr) items.push_back(item.id);
    if (line.isisFlaunt) speaker->set("Flauntarr", toScript(items));
    return ScriptValue(std::move(speaker));
}
// The rest of this file lets scripts make their own chat panels: new ChatPanel(300, 200).appendMessage(new ChatVO(1,
// "text")).

// Returns a line with the additional fields that scripts know, such as its markup in `msg`.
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
static ChatText::Line lineOf(const ScriptValue& scriptLine) {
    return std::make_shared<const ChatObjVO>(fromScript<ChatObjVO>(scriptLine));
}
// Scripts can show another text than the player has said, by the field `msg`.
static void showOwnText(ChatText& text, const ScriptValue& scriptLine) {
    ScriptValue markup = scriptLine.get("msg");
    if (markup.isText()) text.showText(markup.text());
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
         showOwnText(*text, line);
         return text;
     },
     5, false},
    {"ChatPanel.new",
     [](double width, double height, ScriptValue, ScriptValue, double inset, double space,
        bool bubbles) -> std::shared_ptr<Owner> { return make<ChatPanel>(width, height, inset, space, bubbles); },
     nullptr, nullptr, 10, 5, false},
};
static void append(ChatPanel& list, ScriptValue line) { showOwnText(list.appendMessage(lineOf(line)), line); }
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
         showOwnText(text, line);
     }},
    {"getTextWidth", [](ChatText& text) { return text.width(); }},
};
static const OfferProperty partsOfLine[] = {
    {"chatvo", [](ChatText& text) { return shownLine(text.line()); }},
    {"Text", [](ChatText& text) { return ChatUtil::getChatstr(text.line()).markup; }, &ChatText::showText},
};
static const OfferProperty limit("maxDeleteNumber", &ChatPanel::maxDeleteNumber);
