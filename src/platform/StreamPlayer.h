#pragma once
#include "base/owner.h"

// Downloads a voice message and plays it once. It always plays at full volume, whatever volume the player has set for
// sounds.
class StreamPlayer : public Owner {
public:
    ~StreamPlayer() override { close(); }

    // `complete` is called when the message has ended, and also if it can't be downloaded or played.
    void play(const std::string& url, const Callback& complete = {});
    void close();

private:
    void arrived(const struct HttpAnswer& answer);

    Callback complete_;
    int request_ = 0, playing_ = 0;  // the ids of the download and of the sound
};
