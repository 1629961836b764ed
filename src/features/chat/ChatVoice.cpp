/*
 * Records voice messages, stores them on a web server and plays them from their addresses. A
 * recording goes from the microphone through stopRecord() and sendFile() to the server, and
 * finishUpload() hands the resulting address to the waiting callback, which it finds by the
 * upload's number. Whether the music sounds depends on the tapped players and the recording flag,
 * so methods that change either of them must do so before they call updateMusic().
 */
#include "features/chat/ChatVoice.h"

#include "base/lists.h"
#include "base/random.h"
#include "base/text.h"
#include "config/GlobalConfig.h"
#include "config/MobileConfig.h"
#include "gamedata/UserData.h"
#include "platform/Http.h"
#include "platform/MultipartBody.h"
#include "screens/NewSoundControl.h"

#include <openssl/hmac.h>

#include <ctime>

namespace {

// The web server accepts a request only with this header: the parameters of the request, preceded by their HMAC with
// the secret key.
std::string signature(const std::string& parameters) {
    const std::string key = MobileConfig::config["voice"].s("secret_key");
    unsigned char hmac[20];
    HMAC(EVP_sha1(), key.data(), static_cast<int>(key.size()),
         reinterpret_cast<const unsigned char*>(parameters.data()), parameters.size(), hmac, nullptr);
    // The 20 raw bytes of the HMAC come first, then the parameters as plain text, and base64
    // covers both together.
    return base64(std::string(reinterpret_cast<char*>(hmac), sizeof hmac) + parameters);
}

// The parameters of a request that stores a file. It is valid for a minute.
std::string parametersFor(const std::string& path) {
    const Value& store = MobileConfig::config["voice"];
    auto now = static_cast<int64_t>(std::time(nullptr));
    std::string random = std::to_string(static_cast<int>(chance() * 99999));
    return "a=" + store.s("appid") + "&b=" + store.s("bucket") + "&k=" + store.s("secret_id") +
           "&e=" + std::to_string(now + 60) + "&t=" + std::to_string(now) + "&r=" + random + "&f=" + path;
}

}  // namespace

ChatVoice::~ChatVoice() {
    if (isRecord_) Microphone::stop();
    NewSoundControl::getInstance().setMusciValue(1);
}

// Silences the music while the player records or listens to a message, and turns it on again afterwards.
void ChatVoice::updateMusic() {
    // Players in `others_` don't count here. With two tapped messages, the music returns only
    // after the second has ended too.
    bool isSilent = !tapped_.empty() || isRecord_;
    NewSoundControl::getInstance().setMusciValue(!isSilent);
}

void ChatVoice::toggle(const std::string& url) {
    if (url.empty()) return;
    auto playing = tapped_.find(url);
    if (playing != tapped_.end()) {
        playing->second->close();
        tapped_.erase(playing);
    } else {
        auto player = make<StreamPlayer>();
        tapped_[url] = player;
        // The player is captured as a plain pointer, so that its callback doesn't keep it alive.
        // Comparing pointers instead of addresses also means that a late call from a stopped
        // player can't remove a newer one for the same address.
        player->play(url, then([this, ended = player.get()] { removeEnded(ended); }));
    }
    updateMusic();
}

// Called when a message was played to its end.
void ChatVoice::removeEnded(const StreamPlayer* player) {
    std::erase_if(tapped_, [&](const auto& entry) { return entry.second.get() == player; });
    updateMusic();
}

void ChatVoice::play(const std::string& url) {
    auto player = make<StreamPlayer>();
    // Keeps the player alive until its callback drops it.
    others_.push_back(player);
    player->play(url, then([this, player = player.get()] {
                     drop(others_, [&](const auto& other) { return other.get() == player; });
                 }));
}

bool ChatVoice::startRecord() {
    isRecord_ = Microphone::start();
    updateMusic();
    return isRecord_;
}

void ChatVoice::cancelRecord() {
    if (!isRecord_) return;
    isRecord_ = false;
    Microphone::stop();
    updateMusic();
}

void ChatVoice::stopRecord(Callback stored) {
    // Without a running recording, the callback is called at once, with an empty address and
    // length 0.
    if (!isRecord_) return stored(std::string(), 0.);
    isRecord_ = false;
    Recording recording = Microphone::stop();
    updateMusic();
    ++lastUpload_;
    // The entry must exist before the file is sent, because finishUpload() looks it up. A
    // recording of 2.5 seconds is kept as 2500.
    uploads_[lastUpload_] = {std::move(stored), recording.seconds * 1000};
    sendFile(recording, lastUpload_);
}

// Sends the recording to the web server. Its address there contains the player's id and the time.
void ChatVoice::sendFile(const Recording& recording, int64_t upload) {
    const Value& store = MobileConfig::config["voice"];
    std::string name = std::to_string(GlobalConfig::serverTime());
    // The same path goes into the URL and into the signed parameters, so change both together.
    std::string path =
        "/" + store.s("appid") + "/" + store.s("bucket") + "/12/" + std::to_string(myself().id) + "/" + name + ".flv";
    MultipartBody body;
    body.AddFormField("op", "upload");
    body.AddFormField("insertOnly", "0");
    body.AddStreamFile("fileContent", name, recording.file);
    body.PrepareFormData();

    std::string host = store.s("url", MobileConfig::config.s("server"));
    // Otherwise the URL would contain "//files/v1".
    if (host.ends_with('/')) host.pop_back();
    Http::send({.url = host + "/files/v1" + path,
                .body = body.GetFormData(),
                .headers = {"Authorization: " + signature(parametersFor(path)), MultipartBody::Header}},
               then([this, upload](const HttpAnswer& answer) { finishUpload(upload, answer); }));
}

void ChatVoice::finishUpload(int64_t upload, const HttpAnswer& answer) {
    Value reply = parseJson(answer.body).value_or(Value());
    bool isStored = answer.ok() && reply.s("message") == "SUCCESS";
    // The entry is taken out before the callback runs, so the callback can begin another recording
    // or upload.
    Upload finished = std::move(uploads_[upload]);
    uploads_.erase(upload);
    finished.stored(isStored ? reply["data"].s("source_url") : std::string(), finished.milliseconds);
}
