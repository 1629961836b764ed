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
#include "gamedata/UserData.h"
#include "screens/alerts/alerts.h"
#include "script/Offer.h"
#include "script/ScriptDetails.h"

namespace {

constexpr const char* typeColor[] = {"#ff7200", "#E8D382", "#33b7f4", "#40f433",
                                     "#dcd9c3", "#e753de", "#ff7200", "#ff7200"};
constexpr const char* zhenColor[] = {"#c7fcfb", "#dbfcc7", "#d8d7d2", "#fcd3c7",
                                     "#ffe6c2", "#c7d6fc", "#edc8f3", "#fcd3c7"};
constexpr const char* placeColor = "#f7eab7";
constexpr std::string_view voiceMark = "!@#record";
constexpr int campScenes = 25;

bool isOfCamp(const ChatObjVO& line) { return line.type >= ChatObjVO::Camp && !line.severType; }

const char* colorOf(const ChatObjVO& line) {
    if (isOfCamp(line)) return zhenColor[line.zhenIndex & 7];
    return typeColor[line.type & 7];
}

Html placeLink(int32_t scene, int x, int y, const char* mark) {
    std::string data = std::to_string(scene) + "," + std::to_string(x) + "," + std::to_string(y) + ",&&" + mark;
    return hrefAndU(ChatUtil::placeName(scene, x, y), data, placeColor);
}

// Plain text with some parts of it turned into markup. Each of them is kept aside, and a character that no text has
// stands in its place until the rest has become markup.
class SpokenText {
public:
    explicit SpokenText(std::string text) : text_(std::move(text)) {}

    // `f` makes markup of what it finds, or nothing.
    template <class F> void link(const Pattern& pattern, F f) {
        text_ = pattern.replace(text_, [&](std::string_view found) {
            std::optional<Html> html = f(found);
            return html ? keep(std::move(*html)) : std::string(found);
        });
    }
    Html html() const {
        std::string markup, plain;
        // What he typed as "\" and "n" breaks no line: the next one could pass for the system's.
        auto flush = [&] { markup += replaceAll(Html(std::exchange(plain, {})).markup, "\\", "&#92;"); };
        for (size_t at = 0; at < text_.size();) {
            char32_t character = nextCharacter(text_, at);
            if (character >= first && character < first + kept_.size()) {
                flush();
                markup += kept_[character - first];
            } else appendCharacter(plain, character);
        }
        flush();
        return Html::of(markup);
    }

private:
    static constexpr char32_t first = 0xF0000;  // for private use, and in no font

    std::string keep(Html html) {
        std::string place;
        appendCharacter(place, first + static_cast<char32_t>(kept_.size()));
        kept_.push_back(std::move(html.markup));
        return place;
    }

    std::string text_;
    std::vector<std::string> kept_;
};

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

// What a client sends for a place that its player shares, and for a call for help.
void linkPlaces(SpokenText& text) {
    static const Pattern shared(
        "(<[^<>]*>)*<a href ?= ?['\"]event:[0-9]+,[0-9]+,[0-9]+,(&|&amp;){2}dw['\"]>[^<]*</a>(</[a-z]+>)*");
    static const Pattern called("\\|[0-9]+\\|[0-9]+\\|[0-9]+\\|&&pos\\|?");
    text.link(shared, [](std::string_view found) -> std::optional<Html> {
        auto numbers = numbersIn(found.substr(found.find("event:")));
        return placeLink(numbers[0], numbers[1], numbers[2], "dw");
    });
    text.link(called, [](std::string_view found) -> std::optional<Html> {
        auto numbers = numbersIn(found);
        return placeLink(numbers[0], numbers[1], numbers[2], "chuan");
    });
}

void linkItems(SpokenText& text, const ChatObjVO& line) {
    static const Pattern bracketed("\\[[^\\[\\]]*\\]");
    auto items = line.Flauntarr;  // two rings of one name may differ: each of them has its turn
    text.link(bracketed, [&](std::string_view found) -> std::optional<Html> {
        auto nameOf = [](const ChatObjVO::Flaunt& item) { return table("item")[item.cid]["name"].view(); };
        auto item = std::ranges::find(items, found.substr(1, found.size() - 2), nameOf);
        if (item == items.end()) return {};
        const Value& row = table("item")[item->cid];
        std::string color = ColorUtil::getColorStr(ColorUtil::getStrByColor(row.i("color")));
        Html link = colored(color, "[" + href(row.s("name"), std::to_string(item->id), color) + "]");
        std::rotate(item, item + 1, items.end());
        return link;
    });
}

std::array<int64_t, 8> voiceTimes;  // the second from which a channel takes a voice again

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
    std::string said = "[" + line.sendName + "]:";
    bool isOwn = line.type == ChatObjVO::Private && line.sendName == myself().nickname;
    return name + (isOwn ? href(said, "user", "#ffff00") : hrefAndU(said, "user", "#ffff00"));
}

std::string ChatUtil::channelName(const ChatObjVO& line) {
    if (isOfCamp(line)) return languageList(2154194, line.zhenIndex);
    return languageList(10187, line.type >= ChatObjVO::Camp ? 0 : line.type);
}

Html ChatUtil::getChatTypeStr(const ChatObjVO& line) { return colored(colorOf(line), "[" + channelName(line) + "]:"); }

std::string ChatUtil::placeName(int32_t scene, int x, int y) {
    return table("scene")[scene].s("name") + "(" + std::to_string(x) + "," + std::to_string(y) + ")";
}

// Other clients look for just these characters.
std::string ChatUtil::dingWeiStr(int32_t scene, int x, int y) {
    std::string place = std::to_string(scene) + "," + std::to_string(x) + "," + std::to_string(y);
    return "<u><font color='" + std::string(placeColor) + "'><a href=\"event:" + place + ",&&dw\">" +
           Html(placeName(scene, x, y)).markup + "</a></font></u>";
}

int32_t ChatUtil::getZhenIndex(int64_t role) {
    auto n = static_cast<int32_t>(role / 100000 % 8);
    return n ? n - 1 : 7;
}

bool ChatUtil::isShowZhen() {
    return any(table("fight_sundry")[campScenes].items(),
               [](const Value& scene) { return scene.i() == myself().sceneId; });
}

bool ChatUtil::meliaotime(int32_t channel, Tell tell) {
    bool isFree = GlobalConfig::serverSeconds() >= voiceTimes[channel & 7];
    if (!isFree && tell) AlertCode(-102);
    return isFree;
}

void ChatUtil::setLiaoTime(int32_t channel) {
    int64_t pause = channel == ChatObjVO::World ? 15 : channel == ChatObjVO::Near ? 10 : 0;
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

// Markup of a line for scripts, which may have made it themselves.
static const Offer<&ChatUtil::getZhenIndex, &ChatUtil::isShowZhen, &ChatUtil::meliaotime, &ChatUtil::setLiaoTime>
    chatRules;
static const OfferRecord<ChatObjVO> chatLine;
static void addMore(ScriptObject& line, int) {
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
                                      [](const ScriptArgs& values) { ScriptDetails::each(values[0], addMore); });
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
