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

#include <chrono>
#include <limits>

namespace {

constexpr int32_t firstOfGame = 500100;  // answers with a smaller number belong to the login
constexpr std::chrono::seconds connectTimeout{400};
constexpr int heartbeatPeriod = 3000;  // milliseconds
// The server counts as lost when it hasn't answered for this number of frames and of milliseconds. The number of frames
// alone could pass quickly, and the time could pass in a single frame while the game loads something.
constexpr int framesUntilLost = 600, timeUntilLost = 10000;
constexpr double never = std::numeric_limits<double>::infinity();

// The listener that a script has set for a message.
struct ScriptHandler {
    Callback callback;
    bool isOnlyOne;  // the other listeners aren't called
};
std::unordered_map<int32_t, ScriptHandler> scriptHandlers;

std::string nameOf(const Message& message) { return "message " + std::to_string(message.id()); }  // for error reports

// Exists while an answer is handled. Commands that are sent in this time belong to the button or window that has waited
// for the answer. At the end this button or window learns that the answer has arrived.
class AnswerGuard {
public:
    // `answer` is the number of the answer, or 0 for a message that answers nothing.
    explicit AnswerGuard(int32_t answer) : answer_(answer), asker_(answer ? Exchange::waits(answer) : nullptr) {}
    ~AnswerGuard() {
        if (answer_) Exchange::came(answer_);
    }

private:
    const int32_t answer_;
    const Asker asker_;
};

// Calls the script's listener for this message, if there is one. Returns true if the other listeners must not get the
// message any more.
bool callScriptHandler(const Arrival& arrival, double sentAt) {
    auto found = scriptHandlers.find(arrival.message.id());
    if (found == scriptHandlers.end() || !found->second.callback.alive()) return false;
    ScriptHandler handler = found->second;  // a copy, because the script may set another one
    guarded(nameOf(arrival.message), [&] { handler.callback.run(&arrival, sentAt); });
    return handler.isOnlyOne;
}

// Whether it is an error if this message has no listener. An answer that only says yes or no needs none.
bool needsListener(const Arrival& arrival) {
    bool hasContent = arrival.outcome == Outcome::Granted && !arrival.message.body.empty();
    return !arrival.question || hasContent;
}

// Tells `Unanswered` that a command was answered. Returns how often the command was sent, or 0 if no object has sent it
// at its start.
int reportAnswer(const Arrival& arrival) {
    if (!arrival.question || !hasSession()) return 0;
    // An empty answer with a result counts as a refusal here, even if it is registered as Refusal::Never.
    bool isEmptyRefusal = arrival.message.result() && arrival.message.body.empty();
    bool isRefused = arrival.outcome != Outcome::Granted || isEmptyRefusal;
    return session<Unanswered>().answered(*arrival.question, isRefused);
}

}  // namespace

void ConnectEvent::unhandled() const { Log::error("网络消息", name_, "没有被处理"); }

bool Connection::connect(const std::string& host, int32_t port) {
    if (IsConnect() && host == server_ && port == port_) return false;
    Log::log("连接服务器", host, port);
    isUp_ = false;
    server_ = host;
    port_ = port;
    socket_.connect(host, port, connectTimeout);
    doFrameLoop(1, &Connection::poll);
    return true;
}

void Connection::close() {
    clearTimer(&Connection::poll);
    socket_.close();
    heartbeats_.clear();
    for (Saved& command : saved_) command.sentAt = never;
    server_.clear();
    port_ = closed_;
    isUp_ = false;
}

void Connection::reconnect() {
    std::string host = server_;  // a copy, because connect() changes the member
    if (port_ != closed_ && !IsConnect()) connect(host, port_);
}

void Connection::fail(int32_t code) {
    close();
    connectError.send(code);
}

void Connection::poll() {
    socket_.poll();
    if (IsConnect() && !isUp_) onConnected();
    read();
    bool wasClosedByListener = port_ == closed_;
    if (wasClosedByListener) return;
    if (socket_.state() == Socket::Closed) {
        Log::warn("连接错误", server_ + "_" + std::to_string(port_), socket_.error());
        fail(0);
    } else if (isUp_ && autoConnect_) checkHeartbeat();
}

void Connection::onConnected() {
    isUp_ = true;
    questions_.linkIsNew();
    lastHeartbeatFrame_ = -1;
    heartbeats_.clear();
    nextHeartbeat_ = CacheTimer::time + heartbeatPeriod;
    connected.send();
}

// Handles the messages that have arrived. If there are very many, as after the start of the session, the rest waits for
// the next frame. If the server has closed the connection, all are handled at once.
void Connection::read() {
    constexpr int maxPerFrame = 40;
    Connection& receiver = dispatcher_ ? *dispatcher_ : *this;
    Message message;
    for (int count = 1;; ++count) {
        // Leaves the rest for the next frame only if it begins with the answer to a command. Other messages, such as
        // the changes of the bag after a purchase, belong to the answer before them and have to be handled in the same
        // frame.
        bool isEnough = count > maxPerFrame && socket_.state() != Socket::Closed && receiver.isAnswerNext(socket_);
        if (isEnough || !reader_.next(socket_, message)) return;
        // The server may also send the time without having received a heartbeat.
        bool answersHeartbeat = message.id() == heartbeatAnswer.id && !heartbeats_.empty();
        if (answersHeartbeat) receiver.heartbeatAnswered(takeHeartbeat());
        receiver.dispatch(message);
    }
}

// Whether the next received message answers a command.
bool Connection::isAnswerNext(const Socket& socket) const {
    std::string_view arrived = socket.received();
    Message next;
    return FrameReader().next(arrived, next) && questions_.isOpen(next.id());
}

void Connection::dispatch(const Message& message) {
    if (message.id() == heartbeatAnswer.id) {
        int64_t serverSeconds = message.result();
        if (serverSeconds > 0) GlobalConfig::serverTime(serverSeconds * 1000);
        return;
    }
    Outcome::Kind outcome = Refusal::isIn(message) ? Outcome::Refused : Outcome::Granted;
    handle(message, questions_.answered(message.id()), outcome);
}

void Connection::tellLost() {
    for (const auto& [answer, command] : questions_.lost()) {
        bool isOfLogin = answer < firstOfGame;  // the login has sent its commands again by itself
        if (!isOfLogin) handle({{answer}}, command, Outcome::Unknown);
    }
}

// `question` is the command that the message answers, if there is one.
void Connection::handle(const Message& message, const std::optional<Questions::Sent>& question, Outcome::Kind outcome) {
    AnswerGuard guard(question ? message.id() : 0);
    Message command = question ? question->command() : Message();
    double sentAt = question ? question->time : Callback::unasked;
    Arrival arrival{message, message.body, question ? &command : nullptr, outcome};
    std::string refusal;
    if (outcome == Outcome::Refused) {
        refusal = Writer().put(message.ErrorCode()).bytes.append(message.body);
        arrival.body = refusal;
    }
    bool isDone = callScriptHandler(arrival, sentAt);
    if (!isDone) callListeners(arrival, sentAt);
}

void Connection::callListeners(const Arrival& arrival, double sentAt) {
    const Message& message = arrival.message;
    auto found = listeners_.find(message.id());
    Listeners* listeners = found == listeners_.end() || found->second.empty() ? nullptr : &found->second;
    if (!listeners) {
        bool isStored = !arrival.question && Exchange::isEarly(*this, message);
        if (isStored) return;
        if (needsListener(arrival)) return Log::error("网络消息", message.id(), "没有被处理");
    }
    // If an object has sent the command at its start, the commands that it sends because of the answer belong to its
    // start as well.
    int timesSentAtStart = reportAnswer(arrival);
    std::optional<Starting> starting;
    if (timesSentAtStart) starting.emplace();
    // The player sees the reason of a refusal, but not again when the game repeats the command by itself.
    bool isRepeated = timesSentAtStart > 1;
    bool isSilent = Refusal::of(message.id()) & Silent;
    bool isReasonShown = arrival.outcome == Outcome::Refused && !isRepeated && !isSilent;
    if (isReasonShown && refused.heard()) refused.send(message.ErrorCode());
    if (listeners) listeners->run(nameOf(message), &arrival, sentAt);
}

// Stores a command that will be answered, so that the answer can be connected with it.
void Connection::remember(const Message& command, std::string_view aside) {
    bool isForChat = command.id() >= wire::firstOfChat;
    int32_t answer = wire::answerTo(command.id());
    // The chat answers only few commands. It is those whose answers have listeners.
    bool isAnswered = isForChat ? listeners_.contains(answer) : wire::hasAnswer(command.id());
    if (!isAnswered) return;
    questions_.add(answer, command, aside);
    if (hasSession()) session<Unanswered>().asked(command, aside);
    if (!isForChat) Exchange::asked(answer);  // buttons don't wait for the chat
}

void Connection::Send(const Message& command, std::string_view aside) {
    OnlyLooks::told(std::to_string(command.id()));
    bool needsConfirmation = Exchange::holdBack(*this, command, aside);
    if (needsConfirmation) return;
    remember(command, aside);
    if (!IsConnect()) return;
    std::string frame;
    if (!writeFrame(frame, command, GlobalConfig::cipherTime()))
        return Log::error("数据包大小超过65535限制：", command.id(), command.body.size());
    socket_.send(frame);
}

void Connection::post(const Outgoing& command) {
    Asker nobody(nullptr);  // so that no button waits for the answer
    send(command);
}

void Connection::save(const Outgoing& command) {
    bool isLost = ServerConfig::serverErr;
    saved_.push_back({command.id, std::string(command.message().body), isLost ? never : CacheTimer::time});
    if (!isLost) post(command);
}

void Connection::sendSaved() {
    for (Saved& command : saved_) {
        Send(Message{{command.id}, command.body});
        command.sentAt = CacheTimer::time;
    }
}

void Connection::addEventListener(int32_t id, const MessageListener& listener) {
    listeners_[id].add(listener.callback);
}

void Connection::addScriptEventListerer(int32_t id, const MessageListener& handler, bool override) {
    scriptHandlers[id] = {handler.callback, override};
}

void Connection::sendHeart() {
    if (!IsConnect()) return;
    bool isFirst = lastHeartbeatFrame_ < 0;
    bool isDue = isFirst || CacheTimer::time - lastHeartbeat_ >= heartbeatPeriod;
    if (isDue) {
        lastHeartbeat_ = CacheTimer::time;
        lastHeartbeatFrame_ = CacheTimer::frame;
        heartbeats_.push_back(lastHeartbeat_);
        Send(heartbeat);
    }
    // After a heartbeat the next one waits for the answer, see heartbeatAnswered(). If the connection has a dispatcher,
    // only the dispatcher learns of the answer, so the next heartbeat is sent after a fixed time.
    bool waitsForAnswer = isDue && !dispatcher_;
    nextHeartbeat_ = waitsForAnswer ? never : lastHeartbeat_ + heartbeatPeriod;
}

// Removes the oldest unanswered heartbeat, because its answer has arrived, and returns when it was sent. The server has
// then also received the settings that were sent before this heartbeat, so they needn't be sent again.
double Connection::takeHeartbeat() {
    double sentAt = heartbeats_.front();
    heartbeats_.pop_front();
    // Settings behind the first one that may be lost are kept, even if they have arrived. Otherwise sendSaved() could
    // replace the newer value of a setting by an older one.
    auto firstKept = std::ranges::find_if(saved_, [&](const Saved& command) { return command.sentAt >= sentAt; });
    saved_.erase(saved_.begin(), firstKept);
    return sentAt;
}

void Connection::heartbeatAnswered(double sentAt) {
    if (connectping.heard()) connectping.send(static_cast<int32_t>(CacheTimer::time - sentAt));
    lastHeartbeat_ = CacheTimer::time;
    lastHeartbeatFrame_ = CacheTimer::frame;
    sendHeart();  // sends nothing yet, but plans the next one
}

// Sends a heartbeat if one is due. Closes the connection if the server hasn't answered for too long.
void Connection::checkHeartbeat() {
    if (CacheTimer::time >= nextHeartbeat_) sendHeart();
    if (lastHeartbeatFrame_ < 0) return;
    bool isLost =
        CacheTimer::frame - lastHeartbeatFrame_ > framesUntilLost && CacheTimer::time - lastHeartbeat_ > timeUntilLost;
    if (isLost) fail(heartbeatLost);
}
