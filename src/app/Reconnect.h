#pragma once
#include "base/owner.h"

#include <cstdint>
#include <utility>

class Malert;
class WaitingCircle;
class WebMain;

// What happens when a server connection is lost: either the player is told why and goes back to the login, or the
// client logs in again by itself and returns to the same character.
class Reconnect : public Owner {
public:
    explicit Reconnect(WebMain& main) : main_(main) {}

    void onConnectionError(int32_t code);
    void showWaiting();
    // The scene can be used again.
    void removeAlert();
    // Everything begins anew.
    void reset();

    // The game went to the background, and came back.
    void closeMusic();
    void playMuscic();

private:
    void standStill();
    void goOn();
    void autoLogin();
    void notify(const std::string& text, const Callback& confirmed);
    void closeAllnet();
    void closeGame();

    WebMain& main_;
    std::shared_ptr<Malert> alert_;
    std::shared_ptr<WaitingCircle> alertDengdi_;
    bool isRefused_ = false;  // the player was told why; trying again by itself would be wrong
    bool timeOut_ = false;    // closed because the game was long in the background
    int64_t gathered_ = 0;    // the thing that he gathered from
    double lastCloseTime_ = 0;
};
