#include "app/Reconnect.h"

#include "app/WebMain.h"
#include "base/clock.h"
#include "base/Log.h"
#include "config/GlobalConfig.h"
#include "config/ServerConfig.h"
#include "gamedata/ErrorUtil.h"
#include "launcher/Malert.h"
#include "login/events.h"
#include "login/GateNet.h"
#include "login/TamselUtil.h"
#include "screens/NewSoundControl.h"
#include "velm/Clip.h"
#include "velm/UI3D.h"
#include "velm/UILayout.h"

namespace {

constexpr int retryDelay = 1000, mostAttempts = 10;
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

}  // namespace

void Reconnect::onConnectionError(int32_t code) {
    if (isRefused_) return;
    closeAllnet();
    ServerConfig::serverErr = true;
    GlobalConfig::serverTime(0);
    for (const Notice& notice : notices)
        if (notice.code == code) return notify(notice.text);
    showWaiting();
    doOnce(retryDelay, &Reconnect::autoLogin);
}

// Its frame follows the clock, so that it doesn't jump when it is shown again and again.
void Reconnect::showWaiting() {
    if (!alertDengdi_) {
        alertDengdi_ = make<Clip>("png.denglu.clip_dengdai", 6, 2);
        alertDengdi_->offsetX(0.5), alertDengdi_->offsetY(0.5);
        alertDengdi_->autoStopAtRemoved(false);
    }
    alertDengdi_->gotoAndPlay(static_cast<int>(CacheTimer::time / alertDengdi_->interval()));
    UI3D::main().addChild(alertDengdi_);
    UILayout::layout(*alertDengdi_, 0.5, 0.5);
}

void Reconnect::notify(const std::string& text) {
    removeAlert();
    isRefused_ = true;
    clearTimer(&Reconnect::autoLogin);
    alert_ = make<Malert>(text, then([] { SendEvent(Events::restGame); }));
    UI3D::main().addChild(alert_);
}

void Reconnect::removeAlert() {
    if (alert_) alert_->removeSelf(), alert_.reset();
    if (alertDengdi_) alertDengdi_->stop(), alertDengdi_->removeSelf();
}

void Reconnect::autoLogin() {
    if (++ServerConfig::connetNum > mostAttempts) {
        ServerConfig::connetNum = 0;
        return notify(language(215187));
    }
    Log::log("链接登录：", ServerConfig::server + "_" + std::to_string(ServerConfig::port));
    restLogin = true;
    main_.net_->clearSelectRole();
    closeAllnet();
    main_.connect();
}

void Reconnect::closeAllnet() {
    if (Connection* chat = ConnectionManager::findConnection("chat")) chat->close();
    if (main_.net_) main_.net_->close();
}

void Reconnect::reset() {
    removeAlert();
    for (auto wait : {&Reconnect::autoLogin, &Reconnect::closeGame}) clearTimer(wait);
    ServerConfig::connetNum = 0;
    restLogin = isRefused_ = timeOut_ = false;
}

void Reconnect::closeMusic() {
    TamselUtil::onPause();
    NewSoundControl::getInstance().setSoundOpen(false);
    lastCloseTime_ = CacheTimer::time;
    doOnce(closeDelay, &Reconnect::closeGame);
}

void Reconnect::closeGame() {
    if (!main_.session_) return;
    timeOut_ = ServerConfig::serverErr = true;
    closeAllnet();
}

void Reconnect::playMuscic() {
    TamselUtil::onResume();
    NewSoundControl::getInstance().setSoundOpen(true);
    clearTimer(&Reconnect::closeGame);
    if (!main_.net_ || isRefused_) return;
    bool isLost = ServerConfig::serverErr || std::exchange(timeOut_, false);
    if (CacheTimer::time - lastCloseTime_ > longestAbsence) SendEvent(Events::restGame);
    else if (isLost) autoLogin();
}
