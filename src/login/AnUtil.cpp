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

// What the record doesn't carry stays: after a lost link nobody tells it again.
void read(const PlayerRecord& r, PlayerData& player) {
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

// Whether the game's files are older than "1.2.10" or whatever the server asks for. Those that are numbered in another
// way are of another time.
bool isOutdated(const std::string& asked) {
    if (asked.empty()) return false;
    std::string own = AIRUtils::readString(AIRUtils::appStoOrDirResolvePath("assets/patch/wv.txt"));
    auto least = split(asked, '.'), have = split(trim(own), '.');
    if (have.size() != least.size()) return true;
    auto number = [](std::string_view part) { return toInt(toNumber(part)); };
    return std::ranges::lexicographical_compare(have, least, {}, number, number);
}

}  // namespace

int64_t AnUtil::getMaxExp(int32_t level) { return static_cast<int64_t>(table("title")["level"][level].d("exp")); }

bool AnUtil::parsePlayerData(std::string_view body) {
    Reader reader(body);
    auto record = reader.get<PlayerRecord>();
    if (reader.ranOut()) return false;
    UserData& user = session<UserData>();
    read(record, user.data);
    user.funArr = record.funArr.empty() ? std::vector{record.faction} : record.funArr;
    user.shenbingId = record.shenbingId;
    user.wallow = ServerConfig::cm != 1;
    if (auto manager = ConnectionManager::getManager()) manager->getMainConnection().roleId = record.id;
    GlobalConfig::serverTime(int64_t{record.serverTime} * 1000);
    if (isOutdated(OS::isIphone ? record.leastVersionIphone : record.leastVersion))
        App::addChild(make<SystemAlert>(language(215317), user.then([] { Application::exiting = true; })));
    return true;
}

static const Offer<&AnUtil::getMaxExp> neededExp;
