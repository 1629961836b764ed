#include "net/Connection.h"

#include "base/clock.h"
#include "base/Log.h"
#include "base/report.h"
#include "base/Tell.h"
#include "config/GlobalConfig.h"
#include "config/ServerConfig.h"
#include "net/Exchange.h"
#include "net/messages.h"
#include "net/Refusal.h"
#include "net/Unanswered.h"
#include "net/wire.h"
#include "script/session.h"
#include "script/Starting.h"
#include "velm/Asker.h"

#include <charconv>
#include <limits>

namespace {

constexpr int32_t firstOfPlay = 500100;  // answers with smaller numbers are those of the login
constexpr int heartPeriod = 3000;
// Both must have passed: a frame that took long says nothing of the link, and neither does a fast run of frames.
constexpr int silentFrames = 600, silentTime = 10000;
constexpr double never = std::numeric_limits<double>::infinity();

struct Handler {
    Callback callback;
    bool override;
};
std::unordered_map<int32_t, Handler> handlers;

}  // namespace

void ConnectEvent::unhandled() const { Log::error("网络消息", name_, "没有被处理"); }

bool Connection::connect(const std::string& host, int32_t port) {
    if (IsConnect() && host == server_ && port == port_) return false;
    Log::log("连接服务器", host, port);
    up_ = false;
    server_ = host;
    port_ = port;
    socket_.connect(host, port, std::chrono::seconds(400));
    doFrameLoop(1, &Connection::poll);
    return true;
}

void Connection::close() {
    clearTimer(&Connection::poll);
    socket_.close();
    hearts_.clear();
    for (Saved& command : saved_) command.sent = never;
    server_.clear();
    port_ = closed_;
    up_ = false;
}

void Connection::reconnect() {
    if (port_ != closed_ && !IsConnect()) connect(std::string(server_), port_);
}

void Connection::fail(int32_t code) {
    close();
    connectError.send(code);
}

void Connection::poll() {
    socket_.poll();
    if (IsConnect() && !up_) onConnected();
    read();
    if (port_ == closed_) return;  // a listener did it
    if (socket_.state() == Socket::Closed) {
        Log::warn("连接错误", server_ + "_" + std::to_string(port_), socket_.error());
        fail(0);
    } else if (up_ && autoConnect_) watch();
}

void Connection::onConnected() {
    up_ = true;
    questions_.linkIsNew();
    heartFrame_ = -1;
    hearts_.clear();
    nextHeart_ = CacheTimer::time + heartPeriod;
    connected.send();
}

// Many answers, as after the session's start, are told over several frames, but wholly before a lost link is. What the
// server says behind an answer, such as what the bag has now, comes in the same frame. A listener may close the
// connection, and then nothing is left to read.
void Connection::read() {
    Connection& told = dispatcher_ ? *dispatcher_ : *this;
    constexpr int mostInAFrame = 40;
    int count = 0;
    auto waits = [&] {
        return ++count > mostInAFrame && socket_.state() != Socket::Closed && told.isAnswerNext(socket_);
    };
    for (Message message; !waits() && reader_.next(socket_, message);) {
        // Answers come in the order of the questions; but a server may also tell the time by itself.
        if (message.id() == heartbeatAnswer.id && !hearts_.empty()) {
            double asked = hearts_.front();
            hearts_.pop_front();
            // In their order: what is sent again mustn't undo something newer.
            saved_.erase(saved_.begin(),
                         std::ranges::find_if(saved_, [&](const Saved& one) { return one.sent >= asked; }));
            told.heartAnswered(asked);
        }
        told.dispatch(message);
    }
}

bool Connection::isAnswerNext(const Socket& socket) const {
    std::string_view arrived = socket.received();
    Message next;
    return FrameReader().next(arrived, next) && questions_.isOpen(next.id());
}

void Connection::dispatch(const Message& message) {
    if (message.id() != heartbeatAnswer.id)
        tell(message, questions_.answered(message.id()), Refusal::isIn(message) ? Outcome::Refused : Outcome::Granted);
    else if (message.result() > 0) GlobalConfig::serverTime(int64_t{message.result()} * 1000);
}

// The login begins anew by itself.
void Connection::tellLost() {
    for (const auto& [answer, command] : questions_.lost())
        if (answer >= firstOfPlay) tell({{answer}}, command, Outcome::Unknown);
}

void Connection::tell(const Message& message, const std::optional<Questions::Sent>& question, Outcome::Kind outcome) {
    struct Account {
        ~Account() {
            if (answer) Exchange::came(answer);
        }
        int32_t answer;
        Asker asker{answer ? Exchange::waits(answer) : nullptr};
    } account{question ? message.id() : 0};
    Message command = question ? question->command() : Message();
    double asked = question ? question->time : Callback::unasked;
    std::string refusal =
        outcome == Outcome::Refused ? Writer().put(message.ErrorCode()).bytes.append(message.body) : "";
    Arrival arrival{message, outcome == Outcome::Refused ? refusal : message.body, question ? &command : nullptr,
                    outcome};
    char name[24] = "message ";
    std::to_chars(name + 8, name + sizeof name - 1, message.id());
    if (auto handler = handlers.find(message.id()); handler != handlers.end() && handler->second.callback.alive()) {
        auto [callback, override] = handler->second;
        guarded(name, [&] { callback.run(&arrival, asked); });
        if (override) return;
    }
    auto listeners = listeners_.find(message.id());
    bool isHeard = listeners != listeners_.end() && !listeners->second.empty();
    bool saysMore = outcome == Outcome::Granted && !message.body.empty();  // than a yes or a no
    if (!isHeard && !question && Exchange::isEarly(*this, message)) return;
    if (!isHeard && (!question || saysMore)) return Log::error("网络消息", message.id(), "没有被处理");
    bool isNo = outcome != Outcome::Granted ||
                (message.result() && message.body.empty());  // also where the result isn't looked at
    int tries = question && hasSession() ? session<Unanswered>().answered(command, isNo) : 0;
    std::optional<Starting> goesOn;
    if (tries) goesOn.emplace();
    bool isTold = outcome == Outcome::Refused && tries < 2 && !(Refusal::of(message.id()) & Silent);
    if (isTold && refused.heard()) refused.send(message.ErrorCode());
    if (isHeard) listeners->second.run(name, &arrival, asked);
}

// Whoever speaks in the chat waits for nobody, and is told of little.
void Connection::remember(const Message& command, std::string_view aside) {
    bool isChat = command.id() >= wire::firstOfChat;
    int32_t answer = wire::answerTo(command.id());
    if (isChat ? !listeners_.contains(answer) : !wire::hasAnswer(command.id())) return;
    questions_.add(answer, command, aside);
    if (hasSession()) session<Unanswered>().asked(command, aside);
    if (!isChat) Exchange::asked(answer);
}

void Connection::Send(const Message& command, std::string_view aside) {
    OnlyLooks::told(std::to_string(command.id()));
    if (Exchange::isHeldBack(*this, command, aside)) return;
    remember(command, aside);
    if (!IsConnect()) return;
    std::string frame;
    if (!writeFrame(frame, command, GlobalConfig::cipherTime()))
        return Log::error("数据包大小超过65535限制：", command.id(), command.body.size());
    socket_.send(frame);
}

void Connection::post(const Outgoing& command) {
    Asker nobody(nullptr);
    send(command);
}

void Connection::save(const Outgoing& command) {
    saved_.push_back(
        {command.id, std::string(command.message().body), ServerConfig::serverErr ? never : CacheTimer::time});
    if (!ServerConfig::serverErr) post(command);
}

void Connection::sendSaved() {
    for (Saved& command : saved_) {
        Send(Message{{command.id}, command.body});
        command.sent = CacheTimer::time;
    }
}

void Connection::addEventListener(int32_t id, const MessageListener& listener) {
    listeners_[id].add(listener.callback);
}

void Connection::addScriptEventListerer(int32_t id, const MessageListener& handler, bool override) {
    handlers[id] = {handler.callback, override};
}

// Whoever hears the answers itself waits for one before its next heartbeat.
void Connection::sendHeart() {
    if (!IsConnect()) return;
    bool due = heartFrame_ < 0 || CacheTimer::time - heartTime_ >= heartPeriod;
    if (due) {
        heartTime_ = CacheTimer::time;
        heartFrame_ = CacheTimer::frame;
        hearts_.push_back(heartTime_);
        Send(heartbeat);
    }
    nextHeart_ = due && !dispatcher_ ? never : heartTime_ + heartPeriod;
}

void Connection::heartAnswered(double asked) {
    if (connectping.heard()) connectping.send(static_cast<int32_t>(CacheTimer::time - asked));
    heartTime_ = CacheTimer::time;
    heartFrame_ = CacheTimer::frame;
    sendHeart();
}

void Connection::watch() {
    if (CacheTimer::time >= nextHeart_) sendHeart();
    bool silent = CacheTimer::frame - heartFrame_ > silentFrames && CacheTimer::time - heartTime_ > silentTime;
    if (heartFrame_ >= 0 && silent) fail(heartbeatLost);
}
