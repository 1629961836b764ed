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

// The store lets in whoever knows its key: the words of the request, behind their seal.
std::string signature(const std::string& words) {
    const std::string key = MobileConfig::config["voice"].s("secret_key");
    unsigned char seal[20];
    HMAC(EVP_sha1(), key.data(), static_cast<int>(key.size()), reinterpret_cast<const unsigned char*>(words.data()),
         words.size(), seal, nullptr);
    return base64(std::string(reinterpret_cast<char*>(seal), sizeof seal) + words);
}

}  // namespace

ChatVoice::~ChatVoice() {
    if (isRecord_) Microphone::stop();
    NewSoundControl::getInstance().setMusciValue(1);
}

// Whatever its volume is, the music waits while somebody speaks.
void ChatVoice::hush() { NewSoundControl::getInstance().setMusciValue(tapped_.empty() && !isRecord_); }

void ChatVoice::toggle(const std::string& url) {
    if (url.empty()) return;
    if (auto known = tapped_.find(url); known != tapped_.end()) {
        known->second->close();
        tapped_.erase(known);
    } else {
        auto player = tapped_[url] = make<StreamPlayer>();
        player->play(url, then([this, ended = player.get()] {
                         std::erase_if(tapped_, [&](const auto& one) { return one.second.get() == ended; });
                         hush();
                     }));
    }
    hush();
}

void ChatVoice::play(const std::string& url) {
    auto player = make<StreamPlayer>();
    others_.push_back(player);
    player->play(url, then([this, player = player.get()] {
                     drop(others_, [&](const auto& other) { return other.get() == player; });
                 }));
}

bool ChatVoice::startRecord() {
    isRecord_ = Microphone::start();
    hush();
    return isRecord_;
}

void ChatVoice::cancelRecord() {
    if (!std::exchange(isRecord_, false)) return;
    Microphone::stop();
    hush();
}

void ChatVoice::stopRecord(Callback sent) {
    if (!std::exchange(isRecord_, false)) return sent(std::string(), 0.);
    Recording recording = Microphone::stop();
    hush();
    uploads_[++lastUpload_] = {std::move(sent), recording.seconds * 1000};
    updownFile(recording, lastUpload_);
}

void ChatVoice::updownFile(const Recording& recording, int64_t upload) {
    const Value& store = MobileConfig::config["voice"];
    std::string name = std::to_string(GlobalConfig::serverTime());
    std::string path =
        "/" + store.s("appid") + "/" + store.s("bucket") + "/12/" + std::to_string(myself().id) + "/" + name + ".flv";
    auto now = static_cast<int64_t>(std::time(nullptr));
    std::string words = "a=" + store.s("appid") + "&b=" + store.s("bucket") + "&k=" + store.s("secret_id") +
                        "&e=" + std::to_string(now + 60) + "&t=" + std::to_string(now) +
                        "&r=" + std::to_string(static_cast<int>(chance() * 99999)) + "&f=" + path;
    MultipartBody body;
    body.AddFormField("op", "upload");
    body.AddFormField("insertOnly", "0");
    body.AddStreamFile("fileContent", name, recording.file);
    body.PrepareFormData();
    std::string host = store.s("url", MobileConfig::config.s("server"));
    if (host.ends_with('/')) host.pop_back();
    Http::send({.url = host + "/files/v1" + path,
                .body = body.GetFormData(),
                .headers = {"Authorization: " + signature(words), MultipartBody::Header}},
               then([this, upload](const HttpAnswer& answer) { stored(upload, answer); }));
}

void ChatVoice::stored(int64_t upload, const HttpAnswer& answer) {
    Value reply = parseJson(answer.body).value_or(Value());
    bool isStored = answer.ok() && reply.s("message") == "SUCCESS";
    Upload ended = std::move(uploads_[upload]);
    uploads_.erase(upload);
    ended.sent(isStored ? reply["data"].s("source_url") : std::string(), ended.milliseconds);
}
