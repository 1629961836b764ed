#pragma once
#include "base/owner.h"

#include <cstdint>
#include <utility>

class Malert;
class WaitingCircle;
class WebMain;

// Handles a lost connection to the server. Either the client logs in again by itself and returns to the same character,
// or a message tells the player the reason and leads back to the login.
class Reconnect : public Owner {
public:
    explicit Reconnect(WebMain& main) : main_(main) {}

    // `code` is the server's reason for closing the connection, or 0 if the connection was lost without one.
    void onConnectionError(int32_t code);
    // Shows the circle that turns while the game waits for the server.
    void showWaiting();
    // Removes this circle and any message. Called when the player can use the game again.
    void removeAlert();
    // Forgets the lost connection, because the game returns to the login.
    void reset();

    // Called when the game goes to the background.
    void closeMusic();
    // Called when the game comes back from the background.
    void playMuscic();

private:
    void stopPlayer();
    void resumePlayer();
    void autoLogin();
    void notify(const std::string& text, const Callback& confirmed);
    void closeAllnet();
    void closeGame();

    WebMain& main_;
    std::shared_ptr<Malert> alert_;
    std::shared_ptr<WaitingCircle> alertDengdi_;
    bool isRefused_ = false;     // the server doesn't let the player in, so the client doesn't log in again by itself
    bool timeOut_ = false;       // the connection was closed because the game was in the background for too long
    int64_t gatheredThing_ = 0;  // the plant or ore from which stopPlayer() has taken the player away, or 0
    double lastCloseTime_ = 0;   // when the game went to the background
};
