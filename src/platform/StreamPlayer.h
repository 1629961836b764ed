#pragma once
#include "base/owner.h"

// Plays a voice message from its address, once and at full volume, whatever the player's settings are.
class StreamPlayer : public Owner {
public:
    ~StreamPlayer() override { close(); }

    // `complete` runs at its end, and also when there is nothing to be heard there.
    void play(const std::string& url, const Callback& complete = {});
    void close();

private:
    void arrived(const struct HttpAnswer& answer);

    Callback complete_;
    int request_ = 0, playing_ = 0;
};
