#include "base/clock.h"
#include "base/lists.h"
#include "base/Pattern.h"
#include "base/text.h"
#include "features/chat/ChatControl.h"
#include "features/chat/events.h"
#include "features/chat/JiPinDiaoLuo.h"
#include "features/chat/messages.h"
#include "features/chat/noticeText.h"
#include "features/crossserver/castle/events.h"
#include "gamedata/ColorUtil.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/GameStatic.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "screens/alerts/alerts.h"
#include "screens/alerts/Toasts.h"
#include "screens/hooks.h"
#include "screens/panels/UIopenManager.h"
#include "screens/TaskDataManager.h"
#include "screens/widgets/TaskUtil.h"
#include "screens/widgets/UIeffadd.h"
#include "script/ScriptEvents.h"
#include "session/events.h"
#include "session/hud/events.h"
#include "velm/App.h"
#include "velm/DialogManager.h"
#include "velm/StageObj.h"
#include "world/entities/ThingSprite.h"
#include "world/notices/events.h"
#include "world/notices/Statues.h"

// Shows the announcements of the servers, which are here called notices. The text of a notice is a row of the table
// "language_client", or is sent by the server. Its tags, such as "{scid}", are replaced by the values in the message.
// Some notices also do something else, such as opening a window.

namespace {

// The notices that are more than a text. They are numbered by their rows in the table.
namespace Notice {
constexpr int32_t rareDrop = 103, bossAppears = 109, castleSignUp = 309, castleWon = 313, escort = 630,
                  guildBossKilled = 632, guildGuard = 633, duelBossesKilled = 645, statue = 673, newHero = 674,
                  effectForAll = 678, toGuild = 681, toGuildToo = 682, hidden = 690, auction = 718, chestIsGone = 743,
                  firstOfWar = 749, worldBoss = 753, lastOfWar = 754, bossIsDown = 757, bestEquipment = 843;
}

using enum NoticeColour;

// How a tag in the text of a notice is replaced.
struct Tag {
    std::string_view name;
    Html (*render)(Reader& values, Announced& announced);
};

// The name of an item, which opens its tip. An arrow follows if the item would be better than what the player wears.
Html itemLink(Reader& values, Announced& announced) {
    int32_t cid = values.get<int32_t>();
    announced.icid = cid;
    if (announced.notice == Notice::bestEquipment) {  // the value is a kind of equipment, and not an item
        constexpr int32_t kindsOfEquipment = 10116;
        std::string colour = ColorUtil::getColorStr(ColorUtil::getStrByColor(1));
        return colored(colour, "[" + languageList(kindsOfEquipment, cid) + "]");
    }
    const Value& row = table("item")[cid];
    if (row.isNull()) return "";
    std::string colour = ColorUtil::getColorStr(ColorUtil::getStrByColor(row.i("color")));
    Html link = href("[" + row.s("name") + "]", "pro," + std::to_string(cid), colour);
    auto item = MoreUtil::getVobycid(cid);
    bool isBetter = item && Hooks::isBetter(*item) != Better::None;
    return isBetter ? link + "@ti" : link;  // "@ti" becomes the arrow
}

// The link to the statue of a hero, by its scene: "scene,thing,x,y".
Html routeToStatue(Reader& values, Announced& announced) {
    int32_t scene = announced.notice == Notice::newHero ? announced.scene : values.get<int32_t>();
    switch (scene) {
        case MAP_CAMP: return "10200,800500484,164,90";
        case MAP_TOLVEK_B: return "10201,800500486,83,78";
        case MAP_THRONE: return "10300,800500485,128,120";
        default: return "";
    }
}

// An entry of a text that is a list. The value counts from 1.
template <int32_t list> Html entryOf(Reader& values, Announced&) {
    return languageList(list, values.get<int32_t>() - 1);
}
Html number(Reader& values, Announced&) { return std::to_string(values.get<int32_t>()); }
Html colouredNumber(Reader& values, Announced&) {
    int32_t number = values.get<int32_t>();
    session<GameStatic>().Hangjieshu = number;
    return inColour(Number, std::to_string(number));
}
Html nameOfSide(Reader& values, Announced&) {
    constexpr int32_t nameOfFirstSide = 215486;
    return language(nameOfFirstSide + values.get<int32_t>() - 1);
}

constexpr int32_t privileges = 215405, places = 10186, specialRings = 170033;  // texts that are lists

const Tag tags[] = {
    {"scid",
     [](Reader& values, Announced& announced) -> Html {
         announced.sname = table("scene")[values.get<int32_t>()].s("name");
         return announced.sname.empty() ? "" : inColour(Scene, announced.sname);
     }},
    {"mcid",
     [](Reader& values, Announced& announced) {
         announced.mid = values.get<int32_t>();
         announced.mname = table("robot")[announced.mid].s("name");
         return inColour(Monster, announced.mname);
     }},
    {"str",
     [](Reader& values, Announced& announced) {
         if (announced.notice != Notice::newHero) announced.pname = values.get<std::string>();
         return inColour(Player, announced.pname);
     }},
    {"cid", itemLink},
    {"chuan", routeToStatue},
    {"int", colouredNumber},
    {"num", colouredNumber},
    {"lingdi", nameOfSide},
    {"caiji", [](Reader& values, Announced&) -> Html { return table("grass")[values.get<int32_t>()].s("name"); }},
    {"tequan", entryOf<privileges>},
    {"weiwang", colouredNumber},
    {"paihang",
     [](Reader& values, Announced& announced) { return inColour(Plain, entryOf<places>(values, announced)); }},
    {"tid", entryOf<specialRings>},
    {"chenghao",
     [](Reader& values, Announced&) -> Html { return table("title")["title"][values.get<int32_t>()].s("name"); }},
    {"kcid", [](Reader& values, Announced&) -> Html { return table("skill")[values.get<int32_t>()].s("name"); }},
    {"gongxun",
     [](Reader& values, Announced&) -> Html {
         std::string names = table("title")["title"][values.get<int32_t>()].s("name");
         auto nameByRank = split(names, ',');
         auto rank = static_cast<size_t>(values.get<int32_t>() - 1);
         return rank < nameByRank.size() ? nameByRank[rank] : "";
     }},
    {"chengjiuname",
     [](Reader& values, Announced&) {
         return inColour(Player, table("achievement")[values.get<int32_t>()].s("name"));
     }},
};

}  // namespace

// An unknown tag is replaced by a number.
std::string checkSeverStr(const std::string& text, Reader& values, Announced& announced) {
    static const Pattern tagInBraces("\\{[a-zA-Z]+\\}");
    std::string filled = tagInBraces.replace(text, [&](std::string_view found) {
        std::string_view name = found.substr(1, found.size() - 2);
        const Tag* tag = std::ranges::find(tags, name, &Tag::name);
        bool isKnown = tag != std::end(tags);
        Html value = isKnown ? tag->render(values, announced) : number(values, announced);
        return value.markup;
    });
    return inColour(Plain, Html::of(filled));
}

namespace {

// Replaces places such as "(scene,thing,x,y)" by links with the name of the thing.
std::string withRoutes(std::string text) { return TaskUtil::RegTrakName(std::move(text), "#00ff00"); }

// Some notices are only shown from a certain day after the opening of the server on.
bool isDayReached(const Value& row) { return DateUtil::kfDayNum() + 1 >= row.i("kaifu_day"); }

bool isIn(int32_t id, int32_t from, int32_t to) { return id >= from && id <= to; }

const ScriptEvent<> r_paodianclose("r_paodianclose");

// Some notices open a window. The panels "hangshouwei" and "DiaoXiang" exist only in packages.
void openWindow(const Announced& announced) {
    int32_t id = announced.notice;
    bool isOwnEscort = id == Notice::escort && announced.guild && announced.guild == myself().familyId;
    if (isOwnEscort) {
        bool hasEscortTask = !session<TaskDataManager>().getTaskType(TaskTrackItemVO::T_chargeDart).empty();
        if (!hasEscortTask) UIopenManager::Open({"hangdartcanjia"});
    }
    if (id == Notice::guildBossKilled && myself().familyId)
        UIopenManager::Open({.type = "hangboss", .action = MenuParams::OPEN, .tag = session<GameStatic>().Hangjieshu});
    if (id == Notice::guildGuard) UIopenManager::Open({.type = "hangshouwei", .action = MenuParams::OPEN});
    if (id == Notice::duelBossesKilled) UIopenManager::Open({.type = "jidouwancheng", .action = MenuParams::OPEN});
}

// Raises events for the notices of activities: other parts of the game follow an activity by its notices.
void raiseEvents(int32_t id) {
    if (isIn(id, 510, 673)) SendEvent(Events::UPDATE_HUODONG_PROMPT);
    if (isIn(id, 300, 673) || isIn(id, 733, 740)) SendEvent(Events::update_huodongtishi, id);
    if (id == Notice::chestIsGone) SendEvent(Events::baoxiangpos, 0, 0);
    constexpr int32_t endsOfActivities[] = {304, 313, 330, 338};
    if (has(endsOfActivities, id)) SendEvent(r_paodianclose);
}

void keepHero(const Announced& announced, int64_t hero) {
    Statue* statue = findIn(session<Statues>().diaoxiangArr, announced.scene, &Statue::scenId);
    if (statue) {
        statue->jueId = hero;
        statue->names = announced.pname;
    }
    if (UIopenManager::isOpen("DiaoXiang")) SendEvent(Events::s_diaoxiang);
}

// Reads the values at the beginning of some messages that don't belong into the text, and keeps them or raises an event
// with them. Returns the text of the notice, which is another one when a guild has won the castle.
std::string readExtraValues(const std::string& text, Reader& values, Announced& announced) {
    switch (announced.notice) {
        case Notice::castleSignUp: SendEvent(Events::mayApply, values.get<int32_t>()); break;
        case Notice::escort: announced.guild = values.get<int64_t>(); break;
        case Notice::newHero:
            announced.pname = values.get<std::string>();
            announced.scene = values.get<int32_t>();
            keepHero(announced, values.get<int64_t>());
            break;
        case Notice::castleWon: {
            constexpr int32_t guildHasWon = 180701;
            auto leader = values.get<std::string>(), guild = values.get<std::string>();
            SendEvent(Events::castleWon, leader, guild);
            return language(guildHasWon, Html(guild).markup);
        }
    }
    return text;
}

// Shows fireworks when the monster of the New Year (年兽) appears, and when a player gets a rare item from it.
void playFireworks(const Announced& announced) {
    constexpr int32_t newYearMonster = 500911147;
    constexpr double pause = 5000;
    static double lastTime = -pause;
    bool isReason = announced.notice == Notice::rareDrop || announced.notice == Notice::bossAppears;
    if (!isReason || announced.mid != newYearMonster) return;
    if (CacheTimer::time - lastTime < pause) return;
    lastTime = CacheTimer::time;
    UIeffadd::playOnceEff("yanhua", App::dialog->getTopBox(), StageObj::stageWidth() / 2, StageObj::stageHeight() / 2);
}

ChatObjVO serverLine(std::string text) {
    ChatObjVO line;
    line.severType = 1;
    line.cont = std::move(text);
    return line;
}

}  // namespace

void ChatControl::listenToNotices() {
    chat_.reply(chatNoticeCame, *this, &ChatControl::showNotice);
    reply(rareDropCame, *this, &ChatControl::showCampNotice);
    reply(outdoneInVilla, *this, &ChatControl::showVillaNotice);
}

// The kind of a notice decides where it is shown. Notices up to kind 5 bring their text with them. All others name a
// row of the table.
void ChatControl::showNotice(const Message& message) {
    Reader values(message.body);
    auto kind = values.get<int32_t>();
    bool hasText = kind <= 5;
    int32_t id = hasText ? 0 : values.get<int32_t>();
    const Value& row = table("language_client")[id];
    std::string text = hasText ? values.get<std::string>() : row.s("str");
    if (id == Notice::effectForAll) session<ThingSprite>().playUserLianZhi("lianzhiyb");
    if (text.empty() || !isDayReached(row)) return;
    raiseEvents(id);
    if (id == Notice::bossIsDown) {  // only updates the list of bosses, without a text
        auto scene = values.get<int32_t>(), boss = values.get<int32_t>();
        return SendEvent(Events::boss_died, scene, boss);
    }
    bool isFromOtherScene = isIn(id, Notice::firstOfWar, Notice::lastOfWar) && myself().sceneId != MAP_PELMAR_WAR;
    if (id == Notice::hidden || isFromOtherScene) return;
    if (id == Notice::worldBoss) alertView(Banner::WL_Boss, 200);

    Announced announced{.notice = id};
    text = readExtraValues(text, values, announced);
    text = withRoutes(checkSeverStr(text, values, announced));
    openWindow(announced);
    playFireworks(announced);
    if (id == Notice::rareDrop) showRareDrop(announced.pname, announced.sname, announced.mname, announced.icid);

    bool isBanner = hasText ? kind == 1 || kind == 4 : row.i("type") == 1, isToast = row.i("type") == 3;
    bool isInChat = kind % 100 != 10 && kind != 1 && kind != 2;
    if (isBanner) SendEvent(Events::sendsevergonggao, centerGong(text));
    if (isToast) NewErrFangDa::push(centerGong(text));
    if (!isInChat) return;
    ChatObjVO line = serverLine(TaskUtil::regView(text, "#00FF00"));
    if (id == Notice::toGuild || id == Notice::toGuildToo) line.type = ChatObjVO::Guild;
    if (id == Notice::auction)
        line.otherName = table("item")[announced.icid].s("name");  // a tap searches for this item
    view_.returnChat(line);
}

void ChatControl::showCampNotice(const Message& message) {
    Reader values(message.body);
    bool isForOneCamp = values.get<int32_t>() != 0;
    const Value& row = table("language_client")[values.get<int32_t>()];
    Announced announced;
    ChatObjVO line = serverLine(checkSeverStr(row.s("str"), values, announced));
    line.type = isForOneCamp ? ChatObjVO::Camp : ChatObjVO::AllCamps;
    view_.returnChat(line);
}

// Another player is the admired hero now, whose statue stands in the scene.
void ChatControl::showVillaNotice(const Message& message) {
    Reader values(message.body);
    Announced announced;
    std::string text = table("language_client")[Notice::statue].s("str");
    view_.returnChat(serverLine(withRoutes(checkSeverStr(text, values, announced))));
}
