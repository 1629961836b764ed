#include "login/AnUtil.h"

#include "base/number.h"
#include "config/AIRUtils.h"
#include "config/GlobalConfig.h"
#include "config/ServerConfig.h"
#include "engine/core/OS.h"
#include "gamedata/Definitions.h"
#include "gamedata/EqConst.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/UserData.h"
#include "login/messages.h"
#include "platform/Application.h"
#include "screens/alerts/SystemAlert.h"
#include "script/Offer.h"
#include "velm/App.h"

namespace {

constexpr int32_t clientTooOld = 215317;  // text: the player has to update the game

// Copies the fields of the message. Other fields of `player` stay as they are, because the server doesn't send them
// again after a lost connection.
void copyTo(PlayerData& player, const PlayerRecord& r) {
    player.id = r.id;
    player.nickname = r.nickname;
    player.lvl = r.lvl;
    player.faction = r.faction;
    player.gender = r.gender;
    player.chenghao = r.chenghao;
    player.tilte = r.tilte;
    player.time = r.time;
    player.exp = r.exp;
    player.maxexp = AnUtil::getMaxExp(r.lvl);
    player.hp = r.hp;
    player.maxhp = r.maxhp;
    player.mp = r.mp;
    player.maxmp = r.maxmp;
    player.NeiGong = r.NeiGong;
    player.maxNeiGongMP = r.maxNeiGongMP;
    player.equips = {{EqConst::WEAPON, r.weapon}, {EqConst::CLOTHING, r.clothes}, {EqConst::SHIZ, r.fashion},
                     {EqConst::WING, r.wings},    {EqConst::HUDUN, r.shield},     {EqConst::DOULI, r.hat}};
    player.tejie2 = r.tejie2;
    player.zhenbao = r.zhenbao;
    player.mountsid = r.mountsid;
    player.qilinglvl = r.qilinglvl;
    player.bluelvl = r.bluelvl;
    player.gongxunzhi = r.gongxunzhi;
    player.fightState = r.fightState;
    player.crime = r.crime;
    player.sceneId = r.sceneId;
    player.px = r.px;
    player.py = r.py;
    player.dir = r.dir;
    player.yb = r.yb;
    player.gift = r.gift;
    player.chuanhui = r.chuanhui;
    player.familyId = r.familyId;
    player.familyName = r.familyName;
    player.familyLvl = r.familyLvl;
    player.vip = r.vip;
    player.vipLeftTime = 0;
    player.tequanLvl = r.tequanLvl;
    player.cttime = r.cttime;
    player.fighting = false;
    player.dartState = r.dartState;
    player.hook = r.hook;
    player.zhandou = r.zhandou;
    player.resvenum = r.resvenum;
    player.worldLevel = r.worldLevel;
}

// Whether the game's files are older than the version that the server requires, such as "1.2.10". They also count as
// outdated if their version has another number of parts. An empty `required` allows all versions.
bool isOutdated(const std::string& required) {
    if (required.empty()) return false;
    std::string installed = AIRUtils::readString(AIRUtils::appStoOrDirResolvePath("assets/patch/wv.txt"));
    auto requiredParts = split(required, '.'), installedParts = split(trim(installed), '.');
    if (installedParts.size() != requiredParts.size()) return true;
    auto number = [](std::string_view part) { return toInt(toNumber(part)); };
    return std::ranges::lexicographical_compare(installedParts, requiredParts, {}, number, number);
}

}  // namespace

int64_t AnUtil::getMaxExp(int32_t level) { return static_cast<int64_t>(table("title")["level"][level].d("exp")); }

// Reads the data of the player's character from a message. Returns false if the message is too short. If the game is
// older than the server requires, the player gets a message that ends the game.
bool AnUtil::parsePlayerData(std::string_view body) {
    Reader reader(body);
    auto record = reader.get<PlayerRecord>();
    if (reader.ranOut()) return false;
    UserData& user = session<UserData>();
    copyTo(user.data, record);
    user.funArr = record.funArr;
    if (user.funArr.empty()) user.funArr = {record.faction};
    user.shenbingId = record.shenbingId;
    constexpr int32_t realNameIsKnown = 1;
    user.wallow = ServerConfig::cm != realNameIsKnown;
    if (auto manager = ConnectionManager::getManager()) manager->getMainConnection().roleId = record.id;
    GlobalConfig::serverTime(int64_t{record.serverTime} * 1000);
    const std::string& required = OS::isIphone ? record.leastVersionIphone : record.leastVersion;
    if (isOutdated(required))
        App::addChild(make<SystemAlert>(language(clientTooOld), user.then([] { Application::exiting = true; })));
    return true;
}

static const Offer<&AnUtil::getMaxExp> neededExp;
