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

// What the servers announce: the text of a row of "language_client" (or one that comes along), with values in the
// places of its tags.

namespace {

constexpr int32_t rareDrop = 103, bossComes = 109, signUp = 309, castleWon = 313, escort = 630, statue = 673,
                  newHero = 674, everybody = 678, bossSoon = 757;

using enum NoticeColour;

struct Tag {
    std::string_view name;
    Html (*render)(Reader& values, Announced& told);
};

Html itemLink(Reader& values, Announced& told) {
    constexpr int32_t placeOfEquipment = 843;
    int32_t cid = told.icid = values.get<int32_t>();
    if (told.notice == placeOfEquipment)
        return colored(ColorUtil::getColorStr(ColorUtil::getStrByColor(1)), "[" + languageList(10116, told.icid) + "]");
    const Value& row = table("item")[cid];
    if (row.isNull()) return "";
    std::string colour = ColorUtil::getColorStr(ColorUtil::getStrByColor(row.i("color")));
    Html link = href("[" + row.s("name") + "]", "pro," + std::to_string(cid), colour);
    auto item = MoreUtil::getVobycid(cid);
    return item && Hooks::isBetter(*item) != Better::None ? link + "@ti" : link;
}

// A place to go to, by the scene that is told.
Html routeTo(Reader& values, Announced& told) {
    switch (told.notice == newHero ? told.scene : values.get<int32_t>()) {
        case MAP_CAMP: return "10200,800500484,164,90";
        case MAP_TOLVEK_B: return "10201,800500486,83,78";
        case MAP_THRONE: return "10300,800500485,128,120";
        default: return "";
    }
}

template <int32_t list> Html entryOf(Reader& values, Announced&) {
    return languageList(list, values.get<int32_t>() - 1);
}
Html number(Reader& values, Announced&) { return std::to_string(values.get<int32_t>()); }
Html colouredNumber(Reader& values, Announced&) {
    int32_t last = session<GameStatic>().Hangjieshu = values.get<int32_t>();
    return inColour(Number, std::to_string(last));
}

const Tag tags[] = {
    {"scid",
     [](Reader& values, Announced& told) -> Html {
         told.sname = table("scene")[values.get<int32_t>()].s("name");
         return told.sname.empty() ? "" : inColour(Scene, told.sname);
     }},
    {"mcid",
     [](Reader& values, Announced& told) {
         told.mid = values.get<int32_t>();
         told.mname = table("robot")[told.mid].s("name");
         return inColour(Monster, told.mname);
     }},
    {"str",
     [](Reader& values, Announced& told) {
         if (told.notice != newHero) told.pname = values.get<std::string>();
         return inColour(Player, told.pname);
     }},
    {"cid", itemLink},
    {"chuan", routeTo},
    {"int", colouredNumber},
    {"num", colouredNumber},
    {"lingdi", [](Reader& values, Announced&) -> Html { return language(215486 + values.get<int32_t>() - 1); }},
    {"caiji", [](Reader& values, Announced&) -> Html { return table("grass")[values.get<int32_t>()].s("name"); }},
    {"tequan", entryOf<215405>},
    {"weiwang", colouredNumber},
    {"paihang", [](Reader& values, Announced& told) { return inColour(Plain, entryOf<10186>(values, told)); }},
    {"tid", entryOf<170033>},
    {"chenghao",
     [](Reader& values, Announced&) -> Html { return table("title")["title"][values.get<int32_t>()].s("name"); }},
    {"kcid", [](Reader& values, Announced&) -> Html { return table("skill")[values.get<int32_t>()].s("name"); }},
    {"gongxun",
     [](Reader& values, Announced&) -> Html {
         std::string names = table("title")["title"][values.get<int32_t>()].s("name");
         auto all = split(names, ',');
         auto place = static_cast<size_t>(values.get<int32_t>() - 1);
         return place < all.size() ? all[place] : "";
     }},
    {"chengjiuname",
     [](Reader& values, Announced&) {
         return inColour(Player, table("achievement")[values.get<int32_t>()].s("name"));
     }},
};

}  // namespace

std::string checkSeverStr(const std::string& text, Reader& values, Announced& told) {
    static const Pattern tagged("\\{[a-zA-Z]+\\}");
    std::string filled = tagged.replace(text, [&](std::string_view found) {
        const Tag* tag = std::ranges::find(tags, found.substr(1, found.size() - 2), &Tag::name);
        return (tag == std::end(tags) ? number : tag->render)(values, told).markup;
    });
    return inColour(Plain, Html::of(filled));
}

namespace {

// "(scene,thing,x,y)" becomes a link there, by the name of the thing.
std::string withRoutes(std::string text) { return TaskUtil::RegTrakName(std::move(text), "#00ff00"); }

bool isCanGongGao(const Value& row) { return DateUtil::kfDayNum() + 1 >= row.i("kaifu_day"); }

bool isIn(int32_t id, int32_t from, int32_t to) { return id >= from && id <= to; }

const ScriptEvent<> r_paodianclose("r_paodianclose");
// Some events have windows of their own.
void showEvent(const Announced& told) {
    constexpr int32_t guildBoss = 632, guildGuard = 633, duelBoss = 645;
    int32_t id = told.notice;
    bool isOwnEscort = id == escort && told.guild && told.guild == myself().familyId;
    if (isOwnEscort && session<TaskDataManager>().getTaskType(TaskTrackItemVO::T_chargeDart).empty())
        UIopenManager::Open({"hangdartcanjia"});
    if (id == guildBoss && myself().familyId)
        UIopenManager::Open({.type = "hangboss", .action = MenuParams::OPEN, .tag = session<GameStatic>().Hangjieshu});
    if (id == guildGuard) UIopenManager::Open({.type = "hangshouwei", .action = MenuParams::OPEN});  // a package's
    if (id == duelBoss) UIopenManager::Open({.type = "jidouwancheng", .action = MenuParams::OPEN});
}

// What else a notice sets going.
void tellOthers(int32_t id) {
    if (isIn(id, 510, 673)) SendEvent(Events::UPDATE_HUODONG_PROMPT);
    if (isIn(id, 300, 673) || isIn(id, 733, 740)) SendEvent(Events::update_huodongtishi, id);
    if (id == 743) SendEvent(Events::baoxiangpos, 0, 0);
    constexpr int32_t endOfGains[] = {304, 313, 330, 338};
    if (has(endOfGains, id)) SendEvent(r_paodianclose);
}

// Some notices name things that are not for their text. The castle's winner has one of its own.
std::string readBefore(std::string text, Reader& values, Announced& told) {
    if (told.notice == signUp) SendEvent(Events::mayApply, values.get<int32_t>());
    if (told.notice == escort) told.guild = values.get<int64_t>();
    if (told.notice == newHero) {
        told.pname = values.get<std::string>();
        told.scene = values.get<int32_t>();
        auto role = values.get<int64_t>();
        if (Statue* his = findIn(session<Statues>().diaoxiangArr, told.scene, &Statue::scenId)) {
            his->jueId = role;
            his->names = told.pname;
        }
        if (UIopenManager::isOpen("DiaoXiang")) SendEvent(Events::s_diaoxiang);  // a package's
    }
    if (told.notice != castleWon) return text;
    auto leader = values.get<std::string>(), guild = values.get<std::string>();
    SendEvent(Events::castleWon, leader, guild);
    return language(180701, Html(guild).markup);
}

// For the year's beast, when it comes and when it has fallen.
void playNianShou(const Announced& told) {
    constexpr int32_t yearBeast = 500911147;
    constexpr double pause = 5000;
    static double last = -pause;
    if ((told.notice != rareDrop && told.notice != bossComes) || told.mid != yearBeast) return;
    if (CacheTimer::time - last < pause) return;
    last = CacheTimer::time;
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
    chat_.reply(chatNoticeCame, *this, &ChatControl::returnSeverchat);
    reply(rareDropCame, *this, &ChatControl::campNotice);
    reply(outdoneInVilla, *this, &ChatControl::diaoxiangtishi);
}

void ChatControl::returnSeverchat(const Message& message) {
    Reader values(message.body);
    auto kind = values.get<int32_t>();
    bool isLiteral = kind <= 5;
    int32_t id = isLiteral ? 0 : values.get<int32_t>();
    const Value& row = table("language_client")[id];
    std::string text = isLiteral ? values.get<std::string>() : row.s("str");
    if (id == everybody) session<ThingSprite>().playUserLianZhi("lianzhiyb");
    if (text.empty() || !isCanGongGao(row)) return;
    tellOthers(id);
    if (id == bossSoon) {  // its text is a list's business
        auto scene = values.get<int32_t>(), boss = values.get<int32_t>();
        return SendEvent(Events::boss_died, scene, boss);
    }
    if (id == 690 || (isIn(id, 749, 754) && myself().sceneId != MAP_PELMAR_WAR)) return;
    if (id == 753) alertView(Banner::WL_Boss, 200);

    Announced told{.notice = id};
    text = withRoutes(checkSeverStr(readBefore(text, values, told), values, told));
    showEvent(told);
    playNianShou(told);
    if (id == rareDrop) showRareDrop(told.pname, told.sname, told.mname, told.icid);
    if (isLiteral ? kind == 1 || kind == 4 : row.i("type") == 1) SendEvent(Events::sendsevergonggao, centerGong(text));
    if (row.i("type") == 3) NewErrFangDa::push(centerGong(text));
    if (kind % 100 == 10 || kind == 1 || kind == 2) return;
    ChatObjVO line = serverLine(TaskUtil::regView(text, "#00FF00"));
    if (id == 681 || id == 682) line.type = ChatObjVO::Guild;
    if (id == 718) line.otherName = table("item")[told.icid].s("name");  // the auction shows it
    view_.returnChat(line);
}

void ChatControl::campNotice(const Message& message) {
    Reader values(message.body);
    auto scope = values.get<int32_t>();
    Announced told;
    const Value& row = table("language_client")[values.get<int32_t>()];
    ChatObjVO line = serverLine(checkSeverStr(row.s("str"), values, told));
    line.type = scope ? ChatObjVO::Camp : ChatObjVO::AllCamps;
    view_.returnChat(line);
}

void ChatControl::diaoxiangtishi(const Message& message) {
    Reader values(message.body);
    Announced told;
    view_.returnChat(serverLine(withRoutes(checkSeverStr(table("language_client")[statue].s("str"), values, told))));
}
