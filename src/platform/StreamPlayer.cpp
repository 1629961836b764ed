/*
 * Chains a download into a sound, and keeps both ids so that close() can end either stage.
 */
#include "platform/StreamPlayer.h"

#include "platform/Http.h"
#include "platform/Sound.h"

void StreamPlayer::play(const std::string& url, const Callback& complete) {
    close();
    complete_ = complete;
    request_ = Http::send({.url = url, .longest = 0}, then(&StreamPlayer::arrived));
}

void StreamPlayer::close() {
    Http::cancel(request_);
    Sound::stop(playing_);
}

void StreamPlayer::arrived(const HttpAnswer& answer) {
    // The temporary Sound may go at once, because the list of playing sounds shares its samples.
    playing_ = answer.ok() ? Sound(answer.body).play(1, complete_) : 0;
    if (!playing_) complete_();
}
