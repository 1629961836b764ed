#include "features/chat/ChatUtil.h"

#include "base/lists.h"
#include "base/number.h"
#include "base/Pattern.h"
#include "base/text.h"
#include "config/GlobalConfig.h"
#include "features/chat/events.h"
#include "gamedata/ColorUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/serverOfRole.h"
#include "gamedata/UserData.h"
#include "screens/alerts/alerts.h"
#include "script/Offer.h"
#include "script/ScriptDetails.h"

namespace {

// The colours of the channels, and of the eight camps.
constexpr const char* typeColor[] = {"#ff7200", "#E8D382", "#33b7f4", "#40f433",
                                     "#dcd9c3", "#e753de", "#ff7200", "#ff7200"};
constexpr const char* zhenColor[] = {"#c7fcfb", "#dbfcc7", "#d8d7d2", "#fcd3c7",
                                     "#ffe6c2", "#c7d6fc", "#edc8f3", "#fcd3c7"};
constexpr const char* placeColor = "#f7eab7";
constexpr std::string_view voiceMark = "!@#record";

bool isFromCamp(const ChatObjVO& line) { return line.type >= ChatObjVO::Camp && !line.severType; }

const char* colorOf(const ChatObjVO& line) {
    if (isFromCamp(line)) return zhenColor[line.zhenIndex & 7];
    return typeColor[line.type & 7];
}

// A link that leads to a place. `kind` is "dw" for a place that a player shares, and "chuan" for a call for help.
Html placeLink(int32_t scene, int x, int y, const char* kind) {
    std::string data = std::to_string(scene) + "," + std::to_string(x) + "," + std::to_string(y) + ",&&" + kind;
    return hrefAndU(ChatUtil::placeName(scene, x, y), data, placeColor);
}

// Turns what a player has typed into markup. First link() replaces some parts of the text by links. Each link is
// stored, and a single placeholder character takes its place in the text. Then html() escapes the rest of the text, and
// puts the links in the places of their characters.
class SpokenText {
public:
    explicit SpokenText(std::string text) : text_(std::move(text)) {}

    // Calls `makeLink` for each part of the text that matches the pattern. If it returns nothing, the part stays plain
    // text.
    template <class F> void link(const Pattern& pattern, F makeLink) {
        text_ = pattern.replace(text_, [&](std::string_view found) {
            std::optional<Html> link = makeLink(found);
            return link ? store(std::move(*link)) : std::string(found);
        });
    }
    // Returns the whole text as markup.
    Html html() const {
        std::string markup, plainText;
        auto addPlainText = [&] {
            markup += escape(plainText);
            plainText.clear();
        };
        for (size_t at = 0; at < text_.size();) {
            char32_t character = nextCharacter(text_, at);
            bool isPlaceholder = character >= firstPlaceholder && character < firstPlaceholder + links_.size();
            if (isPlaceholder) {
                addPlainText();
                markup += links_[character - firstPlaceholder];
            } else appendCharacter(plainText, character);
        }
        addPlainText();
        return Html::of(markup);
    }

private:
    static constexpr char32_t firstPlaceholder = 0xF0000;  // a private character, which players can't type

    // A typed "\n" doesn't break the line. Otherwise a player could fake a line of the system.
    static std::string escape(const std::string& plainText) {
        return replaceAll(Html(plainText).markup, "\\", "&#92;");
    }
    std::string store(Html link) {
        std::string placeholder;
        appendCharacter(placeholder, firstPlaceholder + static_cast<char32_t>(links_.size()));
        links_.push_back(std::move(link.markup));
        return placeholder;
    }

    std::string text_;
    std::vector<std::string> links_;
};

// All numbers in a text: {300, 12, 7} for "scene 300 (12,7)".
std::vector<int32_t> numbersIn(std::string_view text) {
    std::vector<int32_t> numbers;
    for (size_t at = 0; at < text.size();) {
        size_t end = at;
        while (end < text.size() && std::isdigit(static_cast<unsigned char>(text[end]))) ++end;
        if (end > at) numbers.push_back(toInt(toNumber(text.substr(at, end - at))));
        at = end + 1;
    }
    return numbers;
}

// Turns places into links. The first pattern matches a place that a player shares, as dingWeiStr() writes it. The
// second one matches the place in a call for help: "|300|12|7|&&pos".
void linkPlaces(SpokenText& text) {
    static const Pattern sharedPlace(
        "(<[^<>]*>)*<a href ?= ?['\"]event:[0-9]+,[0-9]+,[0-9]+,(&|&amp;){2}dw['\"]>[^<]*</a>(</[a-z]+>)*");
    static const Pattern callForHelp("\\|[0-9]+\\|[0-9]+\\|[0-9]+\\|&&pos\\|?");
    text.link(sharedPlace, [](std::string_view found) -> std::optional<Html> {
        auto sceneXY = numbersIn(found.substr(found.find("event:")));
        return placeLink(sceneXY[0], sceneXY[1], sceneXY[2], "dw");
    });
    text.link(callForHelp, [](std::string_view found) -> std::optional<Html> {
        auto sceneXY = numbersIn(found);
        return placeLink(sceneXY[0], sceneXY[1], sceneXY[2], "chuan");
    });
}

// Turns the names of items that the speaker shows, such as "[金创药]", into links to their tips.
void linkItems(SpokenText& text, const ChatObjVO& line) {
    static const Pattern nameInBrackets("\\[[^\\[\\]]*\\]");
    auto items = line.Flauntarr;
    text.link(nameInBrackets, [&](std::string_view found) -> std::optional<Html> {
        std::string_view name = found.substr(1, found.size() - 2);
        auto item = std::ranges::find_if(
            items, [&](const ChatObjVO::Flaunt& shown) { return table("item")[shown.cid]["name"].view() == name; });
        if (item == items.end()) return {};
        const Value& row = table("item")[item->cid];
        std::string color = ColorUtil::getColorStr(ColorUtil::getStrByColor(row.i("color")));
        Html link = colored(color, "[" + href(row.s("name"), std::to_string(item->id), color) + "]");
        // The item goes to the end of the list, so that the next link is for another item of the same name.
        std::rotate(item, item + 1, items.end());
        return link;
    });
}

// For each channel, the second from which on the player can send the next voice message there.
std::array<int64_t, 8> voiceTimes;

}  // namespace

Html ChatUtil::getChatstr(const ChatObjVO& line) {
    if (voiceOf(line.cont)) return Html::of("");
    if (!line.isSpoken()) return colored(colorOf(line), Html::of(line.cont));
    SpokenText text(line.cont);
    linkPlaces(text);
    if (line.isisFlaunt) linkItems(text, line);
    return colored(colorOf(line), text.html());
}

Html ChatUtil::getSendName(const ChatObjVO& line) {
    Html name("");
    if (line.type != ChatObjVO::System && line.isSpoken())
        name = line.sex == 1 ? colored("#5abdd5", "♂") : colored("#ec7cce", "♀");
    if (line.vip) name = name + colored("#42cf1c", "[VIP" + std::to_string(line.vip) + "]");
    if (line.sendName.empty()) return name;
    std::string speaker = "[" + line.sendName + "]:";
    bool isOwn = line.type == ChatObjVO::Private && line.sendName == myself().nickname;
    return name + (isOwn ? href(speaker, "user", "#ffff00") : hrefAndU(speaker, "user", "#ffff00"));
}

std::string ChatUtil::channelName(const ChatObjVO& line) {
    constexpr int32_t campNames = 2154194, channelNames = 10187;
    if (isFromCamp(line)) return languageList(campNames, line.zhenIndex);
    return languageList(channelNames, line.type >= ChatObjVO::Camp ? 0 : line.type);
}

Html ChatUtil::getChatTypeStr(const ChatObjVO& line) { return colored(colorOf(line), "[" + channelName(line) + "]:"); }

std::string ChatUtil::placeName(int32_t scene, int x, int y) {
    return table("scene")[scene].s("name") + "(" + std::to_string(x) + "," + std::to_string(y) + ")";
}

// Other clients search for exactly these characters, see linkPlaces().
std::string ChatUtil::dingWeiStr(int32_t scene, int x, int y) {
    std::string place = std::to_string(scene) + "," + std::to_string(x) + "," + std::to_string(y);
    return "<u><font color='" + std::string(placeColor) + "'><a href=\"event:" + place + ",&&dw\">" +
           Html(placeName(scene, x, y)).markup + "</a></font></u>";
}

int32_t ChatUtil::getZhenIndex(int64_t role) {
    constexpr int32_t camps = 8;
    auto camp = static_cast<int32_t>(serverOfRole(role) % camps);  // from 1; the last one is 0
    return camp ? camp - 1 : camps - 1;
}

bool ChatUtil::isShowZhen() {
    constexpr int campScenes = 25;  // the row that lists them
    return any(table("fight_sundry")[campScenes].items(),
               [](const Value& scene) { return scene.i() == myself().sceneId; });
}

bool ChatUtil::meliaotime(int32_t channel, Tell tell) {
    constexpr int32_t tooSoon = -102;
    bool isPauseOver = GlobalConfig::serverSeconds() >= voiceTimes[channel & 7];
    if (!isPauseOver && tell) AlertCode(tooSoon);
    return isPauseOver;
}

void ChatUtil::setLiaoTime(int32_t channel) {
    int64_t pause = 0;  // in seconds
    if (channel == ChatObjVO::World) pause = 15;
    if (channel == ChatObjVO::Near) pause = 10;
    voiceTimes[channel & 7] = GlobalConfig::secondsAfter(pause);
}

std::string ChatUtil::voiceText(const std::string& url, double milliseconds) {
    return std::string(voiceMark) + "$true$" + url + "$" + std::to_string(static_cast<int64_t>(milliseconds));
}

std::optional<ChatUtil::Voice> ChatUtil::voiceOf(std::string_view text) {
    if (text.find(voiceMark) == text.npos) return {};
    auto parts = split(text, '$');
    if (parts.size() < 4) return {};
    return Voice{std::string(parts[2]), toInt(std::ceil(toNumber(parts.back()) / 1000))};
}

// For scripts.
static const Offer<&ChatUtil::getZhenIndex, &ChatUtil::isShowZhen, &ChatUtil::meliaotime, &ChatUtil::setLiaoTime>
    chatRules;
static const OfferRecord<ChatObjVO> chatLine;
// Scripts find the data of a voice message and the names of shown items in additional fields of a line.
static void addFields(ScriptObject& line, int) {
    auto voice = ChatUtil::voiceOf(line.get("cont").text());
    line.set("isRecord", voice.has_value());
    if (voice) {
        line.set("recordUrl", voice->url);
        line.set("recordTime", voice->seconds * 1000);
    }
    ScriptDetails::each(line.get("Flauntarr"), [](ScriptObject& item, int) {
        item.set("name", table("item")[item.get("cid").whole()].s("name"));
    });
}
static const ScriptDetails voiceLines({"addchat", "addprivatechat", "MobileZhuKongChat", "sendtoFamliyChat", "spoken",
                                       "startSendChat"},
                                      [](const ScriptArgs& values) { ScriptDetails::each(values[0], addFields); });
static const OfferAs chatTexts[] = {
    {"ChatUtil.getSendName", [](ChatObjVO line) { return ChatUtil::getSendName(line).markup; }},
    {"ChatUtil.getChatTypeStr",
     [](int32_t channel) { return ChatUtil::getChatTypeStr({.type = channel, .severType = 1}).markup; }},
    {"ChatUtil.getZhenChatTypeStr",
     [](int32_t camp) { return ChatUtil::getChatTypeStr({.type = ChatObjVO::Camp, .zhenIndex = camp}).markup; }},
    {"ChatUtil.dingWeiStr",
     [](std::string data, std::string text) { return hrefAndU(Html::of(text), data, placeColor).markup; }},
    {"ChatUtil.addFamilyChatobj", [](ChatObjVO line) { SendEvent(Events::sendtoFamliyChat, line); }},
    {"ChatUtil.addPriavte", [](ChatObjVO line) { SendEvent(Events::addprivatechat, line); }},
    {"ChatUtil.SflauntVo", [](int32_t id) { SendEvent(Events::s_flauntinfo, id); }},
    {"ChatUtil.TypeColor", &typeColor},
    {"ChatUtil.ZhenColor", &zhenColor},
    {"ChatUtil.getZhenName",
     [](int32_t camp) { return ChatUtil::channelName({.type = ChatObjVO::Camp, .zhenIndex = camp}); }},
};
