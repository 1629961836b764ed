#include "app/Reconnect.h"

#include "app/WebMain.h"
#include "base/clock.h"
#include "combat/HookDataControl.h"
#include "config/GlobalConfig.h"
#include "config/ServerConfig.h"
#include "gamedata/ErrorUtil.h"
#include "launcher/Malert.h"
#include "login/events.h"
#include "login/GateNet.h"
#include "login/TamselUtil.h"
#include "platform/Application.h"
#include "screens/NewSoundControl.h"
#include "screens/widgets/WaitingCircle.h"
#include "velm/UI3D.h"
#include "velm/UILayout.h"
#include "world/entities/ThingUtil.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"
#include "world/player/Fight.h"
#include "world/player/Player.h"
#include "world/player/PlayerRoute.h"
#include "world/replication/MapControl.h"

namespace {

constexpr int retryDelay = 1000, mostAttempts = 10, toArrive = 1000;
constexpr int closeDelay = 30000, longestAbsence = 900000;

// After these the player must decide; every other loss is healed by logging in again.
struct Notice {
    int32_t code;
    const char* text;
};
constexpr Notice notices[] = {
    {-9902, "游戏连接断开\n[其他人登录此账号]\n"},   {-1007, "游戏连接断开\n[此IP已封]\n"},
    {-1012, "游戏连接断开\n[此账号已封]\n"},         {-1013, "游戏连接断开\n[此角色已封]\n"},
    {-1011, "游戏连接断开[此设备已封]\n"},           {-1008, "游戏连接断开\n本游戏禁止使用加速,多次使用将会长期封号"},
    {-1111, "游戏连接断开\n[防沉迷下线时间不足]\n"}, {-1112, "游戏连接断开\n[防沉迷在线满5小时]\n"},
    {-1014, "游戏服务器已关闭,请稍后登录"},          {-1015, "登录失败"},
};

// Only from where he stands: he may have begun something else by now.
void gatherOn(const Thing& thing) {
    bool isBeside = MapUtil::canReach(avatar().pathPosition, thing.pathPosition, 1);
    if (isBeside && avatar().isAtRest()) avatar().moveToObject(thing.key, Player::ACTION_PRODUCE);
}

}  // namespace

void Reconnect::onConnectionError(int32_t code) {
    if (isRefused_) return;
    closeAllnet();
    if (hasSession()) session<MapData>().sceneReady = false;
    ServerConfig::serverErr = true;
    GlobalConfig::serverTime(0);
    for (const Notice& notice : notices)
        if (notice.code == code) return notify(notice.text, then([] { SendEvent(Events::restGame); }));
    showWaiting();
    // Each time later than before: a server that starts anew takes a while.
    doOnce(retryDelay * (1 + ServerConfig::connetNum), &Reconnect::autoLogin);
}

// Who can't be heard, or doesn't look, does nothing: neither walks on nor fights by himself. What he was gathering from
// is kept until he is back for good.
void Reconnect::standStill() {
    clearTimer(&Reconnect::goOn);
    auto* things = hasSession() ? session().find<ThingSprite>() : nullptr;
    if (!things || !things->player()) return;
    auto& hook = session<HookDataControl>();
    if (int64_t thing = fight().gathers(); thing && !hook.isDigging()) gathered_ = thing;
    hook.breakOff();
    fight().cancelAttack();
    avatar().cancelAllPath();
}

void Reconnect::showWaiting() {
    if (isRefused_) return;
    if (!alertDengdi_) alertDengdi_ = make<WaitingCircle>();
    UI3D::main().addChild(alertDengdi_);
    UILayout::layout(*alertDengdi_, 0.5, 0.5);
}

void Reconnect::notify(const std::string& text, const Callback& confirmed) {
    removeAlert();
    isRefused_ = true;
    clearTimer(&Reconnect::autoLogin);
    alert_ = make<Malert>(text, confirmed);
    UI3D::main().addChild(alert_);
}

void Reconnect::removeAlert() {
    if (alert_) {
        alert_->removeSelf();
        alert_.reset();
    }
    if (alertDengdi_) alertDengdi_->removeSelf();
    bool isBrokenOff = gathered_ || (hasSession() && session<HookDataControl>().isBrokenOff());
    if (!ServerConfig::serverErr && isBrokenOff) doOnce(toArrive, &Reconnect::goOn);
}

void Reconnect::goOn() {
    int64_t thing = std::exchange(gathered_, 0);
    if (!hasSession() || !session<MapData>().sceneReady) return;
    if (session<HookDataControl>().goOn()) return;
    if (const Thing* gathered = ThingUtil::getThingById(thing)) gatherOn(*gathered);
    else session<PlayerRoute>().resume();
}

void Reconnect::autoLogin() {
    clearTimer(&Reconnect::autoLogin);
    if (++ServerConfig::connetNum > mostAttempts) {
        ServerConfig::connetNum = 0;
        return notify(language(215187), then([] {  // the login comes back where a program can't end itself
                          Application::exiting = true;
                          SendEvent(Events::restGame);
                      }));
    }
    MapControl::addConnetErr("链接登录：" + ServerConfig::server + "_" + std::to_string(ServerConfig::port));
    main_.net_->clearSelectRole();
    closeAllnet();
    main_.connect();
}

void Reconnect::closeAllnet() {
    if (Connection* chat = ConnectionManager::findConnection("chat")) chat->close();
    if (main_.net_) main_.net_->close();
    standStill();
}

void Reconnect::reset() {
    gathered_ = 0;
    removeAlert();
    for (auto wait : {&Reconnect::autoLogin, &Reconnect::closeGame, &Reconnect::goOn}) clearTimer(wait);
    ServerConfig::connetNum = 0;
    isRefused_ = timeOut_ = ServerConfig::serverErr = false;
}

void Reconnect::closeMusic() {
    TamselUtil::onPause();
    NewSoundControl::getInstance().setSoundOpen(false);
    lastCloseTime_ = CacheTimer::time;
    doOnce(closeDelay, &Reconnect::closeGame);
    standStill();
}

void Reconnect::closeGame() {
    if (!main_.session_) return;
    timeOut_ = ServerConfig::serverErr = true;
    closeAllnet();
}

// After a long while the login begins anew as well: its list of servers is old. A login that has kept its connection
// just goes on.
void Reconnect::playMuscic() {
    TamselUtil::onResume();
    NewSoundControl::getInstance().setSoundOpen(true);
    clearTimer(&Reconnect::closeGame);
    if (isRefused_) return;
    bool isLost = std::exchange(timeOut_, false) || ServerConfig::serverErr;
    if (CacheTimer::time - lastCloseTime_ > longestAbsence) SendEvent(Events::restGame);
    else if (!main_.net_) return;
    else if (isLost) {
        showWaiting();
        autoLogin();
    } else if (main_.session_) {
        removeAlert();
        doOnce(toArrive, &Reconnect::goOn);
    }
}
