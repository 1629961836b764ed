#include "features/chat/ChatLinks.h"

#include "base/lists.h"
#include "base/number.h"
#include "base/owner.h"
#include "base/text.h"
#include "features/chat/events.h"
#include "features/guild/window/events.h"
#include "gamedata/AutoRouteVO.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/events.h"
#include "gamedata/FriendVO.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/UserData.h"
#include "screens/alerts/alerts.h"
#include "screens/hooks.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/MobileOtherView.h"
#include "screens/widgets/TaskUtil.h"
#include "world/replication/FlyControl.h"

namespace {

using Parts = std::vector<std::string_view>;  // the parts of a link, which commas separate

// The part with this index as a number; 0 if there is none.
int32_t numberAt(const Parts& parts, size_t i) { return i < parts.size() ? toInt(toNumber(parts[i])) : 0; }

// Whether the link leads to something in a scene: "scene,thing,x,y".
bool isRoute(const Parts& parts) {
    auto isNumber = [](std::string_view part) {
        return !part.empty() && part.find_first_not_of("0123456789") == part.npos;
    };
    return parts.size() == 4 && !any(parts, [&](std::string_view part) { return !isNumber(part); });
}

// Finds the station that leads to a scene. Null if there is none.
const Value* stationTo(int32_t scene) {
    auto leadsThere = [&](const Value& destination) { return destination.i() == scene; };
    for (const Value::Field& station : table("post").fields())
        if (any(station.value["scene"].items(), leadsThere)) return &station.value;
    return nullptr;
}

// Whether the station of this scene is open already. Some open only some days after the server has opened, or after it
// was merged with others. If it isn't open, the player is told when it opens.
bool checkOpeningDay(int32_t scene) {
    constexpr int32_t opensAfterStart = 200779, opensAfterMerge = 207779;  // texts
    const Value* station = stationTo(scene);
    if (!station) return true;
    bool isMerged = DateUtil::isHeOrOpen();
    int32_t day = isMerged ? DateUtil::hfDayNum() : DateUtil::kfDayNum() + 1;
    int32_t openingDay = station->i(isMerged ? "hefu_zhihou" : "kaifu_zhihou");
    if (openingDay <= 0 || day >= openingDay) return true;
    Alert(language(isMerged ? opensAfterMerge : opensAfterStart, openingDay));
    return false;
}

// Leads the player to a cell of a scene. If it is another scene, he is taken to its entrance and walks on from there.
void travel(int32_t scene, Cell cell) {
    AutoRouteVO goal{.sceneId = scene, .cell = cell};
    if (scene == myself().sceneId) return SendEvent(Events::player_automove, goal, false, true);
    if (!checkOpeningDay(scene)) return;
    const Value& entrance = table("cszb")[scene];
    if (entrance.isNull()) return Alert("不同场景无法寻路");
    AutoRouteVO arrival = goal;
    arrival.cell = Cell{entrance.i("postx"), entrance.i("posty")};
    session<FlyControl>().Fly(arrival, FlyControl::OnWay, goal, true);
}

// Opens a panel. A notice of the auction house has the name of an item in `otherName`, which the panel then searches
// for.
void openPanel(const std::string& key, int tab, const ChatObjVO& line) {
    if (key != "paimaihang" || line.otherName.empty()) return TaskUtil::openTab(key, tab);
    UIopenManager::Open({.type = key, .index = tab, .action = MenuParams::OPEN, .tag = line.otherName});
}

// Opens the red packets in the window of the guild.
void openRedPackets() {
    if (UIopenManager::isOpen("hanghui")) return SendEvent(Events::s_gethongbaojie);
    UIopenManager::Open({.type = "hanghui", .action = MenuParams::OPEN, .tag = std::string("hongbao")});
}

// Whether the link is the id of an item that the speaker shows in this line.
bool isShownItem(const std::string& data, const ChatObjVO& line) {
    return any(line.Flauntarr, [&](const ChatObjVO::Flaunt& item) { return std::to_string(item.id) == data; });
}

// Opens the menu with actions for the player who has said this line.
void openMenuFor(const ChatObjVO& line) {
    FriendVO speaker;
    speaker.id = line.id;
    speaker.name = line.sendName;
    speaker.gender = line.sex;
    speaker.faction = line.faction;
    speaker.lvl = line.lvl;
    session<MobileOtherView>().showOther(speaker);
}

}  // namespace

// Most links begin with a word: "open" opens a panel, "pro" shows the tip of an item, "hongbao" the red packets, and
// "user" the menu for the speaker. The others are places, and ids of items that the speaker shows.
void exeChatLink(const std::string& data, const ChatObjVO& line) {
    Parts parts = split(data, ',');
    if (isRoute(parts)) return TaskUtil::exeStr(data);
    if (isShownItem(data, line)) return SendEvent(Events::s_flauntinfo, numberAt(parts, 0));
    bool isPlace = data.find("&&") != data.npos;  // "scene,x,y,&&..."
    if (isPlace) return travel(numberAt(parts, 0), {numberAt(parts, 1), numberAt(parts, 2)});

    std::string argument(parts.size() > 1 ? parts[1] : "");
    if (parts[0] == "open") openPanel(argument, numberAt(parts, 2), line);
    else if (parts[0] == "pro") Hooks::showTips(MoreUtil::getVobycid(numberAt(parts, 1)), false, "chat");
    else if (parts[0] == "hongbao") openRedPackets();
    else if (parts[0] == "user" && line.id && line.id != myself().id) openMenuFor(line);
}
