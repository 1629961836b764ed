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

constexpr int maxAttempts = 10;
// The following times are in milliseconds.
constexpr int retryDelay = 1000;
constexpr int resumeDelay = 1000;   // between the return into the scene and resumePlayer()
constexpr int closeDelay = 30000;   // until the connection is closed in the background
constexpr int maxAbsence = 900000;  // after a longer time in the background the game returns to the login

// The reasons of the server for which the client doesn't log in again by itself, with the messages for the player.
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

// Lets the player gather from the thing again if he still stands beside it. If he walks or stands somewhere else, he
// has begun something else in the meantime.
void resumeGathering(const Thing& thing) {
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
    // The delay grows with each attempt, because a restarting server needs some time.
    int attempts = ServerConfig::connetNum;
    doOnce(retryDelay * (1 + attempts), &Reconnect::autoLogin);
}

// Ends the player's way, his fight and his gathering, because without a connection or in the background he must not act
// by himself. resumePlayer() lets him continue.
void Reconnect::stopPlayer() {
    clearTimer(&Reconnect::resumePlayer);
    auto* things = hasSession() ? session().find<ThingSprite>() : nullptr;
    if (!things || !things->player()) return;
    auto& hook = session<HookDataControl>();
    int64_t thing = fight().gathers();
    if (thing && !hook.isDigging()) gatheredThing_ = thing;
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
    bool wasInterrupted = gatheredThing_ || (hasSession() && session<HookDataControl>().isBrokenOff());
    if (!ServerConfig::serverErr && wasInterrupted) doOnce(resumeDelay, &Reconnect::resumePlayer);
}

// Continues what stopPlayer() has interrupted: the automatic fight, the gathering or the way.
void Reconnect::resumePlayer() {
    int64_t thingId = std::exchange(gatheredThing_, 0);
    if (!hasSession() || !session<MapData>().sceneReady) return;
    if (session<HookDataControl>().goOn()) return;
    if (const Thing* thing = ThingUtil::getThingById(thingId)) resumeGathering(*thing);
    else session<PlayerRoute>().resume();
}

void Reconnect::autoLogin() {
    clearTimer(&Reconnect::autoLogin);
    ++ServerConfig::connetNum;
    if (ServerConfig::connetNum > maxAttempts) {
        constexpr int32_t cannotConnect = 215187;
        ServerConfig::connetNum = 0;
        return notify(language(cannotConnect), then([] {
                          Application::exiting = true;
                          SendEvent(Events::restGame);  // for platforms on which a program can't end itself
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
    stopPlayer();
}

void Reconnect::reset() {
    gatheredThing_ = 0;
    removeAlert();
    for (auto timer : {&Reconnect::autoLogin, &Reconnect::closeGame, &Reconnect::resumePlayer}) clearTimer(timer);
    ServerConfig::connetNum = 0;
    isRefused_ = timeOut_ = ServerConfig::serverErr = false;
}

void Reconnect::closeMusic() {
    TamselUtil::onPause();
    NewSoundControl::getInstance().setSoundOpen(false);
    lastCloseTime_ = CacheTimer::time;
    doOnce(closeDelay, &Reconnect::closeGame);
    stopPlayer();
}

// Closes the connections. playMuscic() logs in again.
void Reconnect::closeGame() {
    if (!main_.session_) return;
    timeOut_ = ServerConfig::serverErr = true;
    closeAllnet();
}

// After a long absence the game returns to the login, even if the player was still there, because the list of servers
// is outdated. A login that has kept its connection goes on.
void Reconnect::playMuscic() {
    TamselUtil::onResume();
    NewSoundControl::getInstance().setSoundOpen(true);
    clearTimer(&Reconnect::closeGame);
    if (isRefused_) return;
    bool isConnectionLost = timeOut_ || ServerConfig::serverErr;
    timeOut_ = false;
    if (CacheTimer::time - lastCloseTime_ > maxAbsence) {
        SendEvent(Events::restGame);
        return;
    }
    bool isLoggingInOrPlaying = main_.net_ != nullptr;
    if (!isLoggingInOrPlaying) return;
    if (isConnectionLost) {
        showWaiting();
        autoLogin();
    } else if (main_.session_) {
        removeAlert();
        doOnce(resumeDelay, &Reconnect::resumePlayer);
    }
}
