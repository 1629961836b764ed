#include "platform/Socket.h"

#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <cstring>
#include <deque>
#include <map>
#include <stdexcept>
#include <thread>

// Looks up the addresses of a host.
struct Socket::Lookup {
    struct Address {
        sockaddr_storage bytes;
        socklen_t size;
    };
    void run(const std::string& host, int port, int flags);

    std::vector<Address> addresses;
    std::string error;
    std::atomic<bool> done = false;  // until this is true, only the thread of the lookup may use the other members
};

// With the flag AI_NUMERICHOST only hosts such as "127.0.0.1" are accepted, and the function returns at once. Names are
// looked up only without that flag, which can take seconds. `done` is set unless the host may be such a name.
void Socket::Lookup::run(const std::string& host, int port, int flags) {
    addrinfo wanted{}, *found = nullptr;
    wanted.ai_flags = flags | AI_NUMERICSERV;
    wanted.ai_socktype = SOCK_STREAM;
    int errorCode = getaddrinfo(host.c_str(), std::to_string(port).c_str(), &wanted, &found);
    if (errorCode) error = gai_strerror(errorCode);
    for (addrinfo* info = found; info; info = info->ai_next) {
        Address address{{}, info->ai_addrlen};
        std::memcpy(&address.bytes, info->ai_addr, info->ai_addrlen);
        addresses.push_back(address);
    }
    if (found) freeaddrinfo(found);
    bool mayBeName = flags == AI_NUMERICHOST;
    done = !addresses.empty() || !mayBeName;
}

namespace {

constexpr size_t mostUnsent = 32u << 20;  // if more bytes wait to be sent, the other side has stopped receiving
constexpr size_t mostUnread = 4u << 20;   // if so many bytes wait for take(), no more are received

std::string messageOf(int error) { return std::strerror(error); }

// The ports that were opened by ServerSockets of this program, with the connections that weren't accepted yet. When the
// program connects to one of its own ports, both ends run on the same thread. Such a connection is a pair of sockets
// without the network, so that sent bytes have arrived as soon as the other end is polled.
std::map<int, std::deque<int>>& ownPorts() {
    static std::map<int, std::deque<int>> ports;
    return ports;
}

// Connects to a port of this program, and sets `handle`. Returns false if the address isn't one of these ports.
bool connectToOwnPort(const sockaddr_storage& address, int& handle) {
    const auto& target = reinterpret_cast<const sockaddr_in&>(address);
    bool isThisMachine = target.sin_family == AF_INET && target.sin_addr.s_addr == htonl(INADDR_LOOPBACK);
    auto port = ownPorts().find(ntohs(target.sin_port));
    if (!isThisMachine || port == ownPorts().end()) return false;
    int ends[2];
    bool hasFailed = socketpair(AF_UNIX, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0, ends) != 0;
    if (hasFailed) return false;
    auto [ownEnd, otherEnd] = ends;
    handle = ownEnd;
    std::deque<int>& connectionsToAccept = port->second;
    connectionsToAccept.push_back(otherEnd);
    return true;
}

// Whether the last call has failed only because nothing can be sent or received at the moment.
bool wouldBlock() { return errno == EAGAIN || errno == EWOULDBLOCK || errno == EINTR; }

// Sends small messages at once. By default the system waits a moment for more bytes.
void sendWithoutDelay(int handle) {
    int on = 1;
    setsockopt(handle, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
}

}  // namespace

Socket::Socket(Socket&& other) noexcept { *this = std::move(other); }

Socket& Socket::operator=(Socket&& other) noexcept {
    if (this == &other) return *this;
    close();
    handle_ = std::exchange(other.handle_, -1);
    state_ = std::exchange(other.state_, Closed);
    closesWhenSent_ = other.closesWhenSent_;
    deadline_ = other.deadline_;
    triedAddresses_ = other.triedAddresses_;
    lookup_ = std::move(other.lookup_);
    incoming_ = std::move(other.incoming_);
    outgoing_ = std::move(other.outgoing_);
    error_ = std::move(other.error_);
    takenBytes_ = std::exchange(other.takenBytes_, 0);
    sentBytes_ = std::exchange(other.sentBytes_, 0);
    return *this;
}

Socket::~Socket() { close(); }

void Socket::connect(const std::string& host, int port, std::chrono::milliseconds timeout) {
    close();
    error_.clear();
    state_ = Connecting;
    deadline_ = std::chrono::steady_clock::now() + timeout;
    lookup_ = std::make_shared<Lookup>();
    lookup_->run(host, port, AI_NUMERICHOST);
    bool isName = !lookup_->done;
    if (isName) std::thread([lookup = lookup_, host, port] { lookup->run(host, port, 0); }).detach();
}

void Socket::close() {
    if (handle_ >= 0) ::close(handle_);
    handle_ = -1;
    state_ = Closed;
    closesWhenSent_ = false;
    lookup_.reset();
    incoming_.clear();
    outgoing_.clear();
    takenBytes_ = 0;
    sentBytes_ = 0;
    triedAddresses_ = 0;
}

// The connection isn't closed at once, because the other side could then lose bytes that are still under way. Instead
// this side only stops sending, and waits up to five seconds until the other side closes the connection.
void Socket::finish() {
    if (state_ != Connected) return close();
    closesWhenSent_ = true;
    incoming_.clear();
    takenBytes_ = 0;
    deadline_ = std::chrono::steady_clock::now() + std::chrono::seconds(5);
    flush();
}

// Closes the connection with an error. The bytes that have arrived can still be read.
void Socket::fail(std::string why) {
    std::string unread(received());
    close();
    incoming_ = std::move(unread);
    error_ = std::move(why);
}

void Socket::poll() {
    if (state_ == Connecting) goOnConnecting();
    bool hasDeadline = state_ == Connecting || closesWhenSent_;
    if (hasDeadline && std::chrono::steady_clock::now() > deadline_) fail("no answer");
    if (state_ == Connected) flush();
    if (state_ == Connected) receive();
}

// There are two steps that take time: looking up the addresses of the host, and connecting to one of them.
void Socket::goOnConnecting() {
    bool isLookedUp = handle_ >= 0;
    if (isLookedUp) return finishConnecting();
    if (!lookup_->done) return;
    if (lookup_->addresses.empty()) fail(lookup_->error);
    else tryNextAddress();
}

// Starts connecting to the next address of the host. Connecting takes a while; finishConnecting() looks for its result.
void Socket::tryNextAddress() {
    if (handle_ >= 0) ::close(handle_);
    const Lookup::Address& address = lookup_->addresses[triedAddresses_];
    ++triedAddresses_;
    if (connectToOwnPort(address.bytes, handle_)) {
        state_ = Connected;
        return;
    }
    handle_ = ::socket(address.bytes.ss_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    if (handle_ < 0) return fail(messageOf(errno));
    sendWithoutDelay(handle_);
    bool isConnected = ::connect(handle_, reinterpret_cast<const sockaddr*>(&address.bytes), address.size) == 0;
    if (isConnected) state_ = Connected;
    else if (errno != EINPROGRESS) addressFailed(errno);
}

void Socket::finishConnecting() {
    pollfd wanted{.fd = handle_, .events = POLLOUT, .revents = 0};
    constexpr int withoutWaiting = 0;
    bool hasResult = ::poll(&wanted, 1, withoutWaiting) > 0;
    if (!hasResult) return;
    int error = 0;
    socklen_t size = sizeof error;
    getsockopt(handle_, SOL_SOCKET, SO_ERROR, &error, &size);
    if (error) addressFailed(error);
    else state_ = Connected;
}

// Tries the next address of the host, or gives up if there is none.
void Socket::addressFailed(int error) {
    if (triedAddresses_ < lookup_->addresses.size()) tryNextAddress();
    else fail(messageOf(error));
}

void Socket::send(std::string_view bytes) {
    if (state_ != Connected || closesWhenSent_) return;
    // Removes the sent bytes now and then. flush() removes them only when all are sent, which may never happen if the
    // program always sends more.
    bool isMostlySent = sentBytes_ > outgoing_.size() / 2;
    if (isMostlySent) outgoing_.erase(0, std::exchange(sentBytes_, 0));
    outgoing_.append(bytes);
    flush();
}

// Passes as many of the waiting bytes to the system as it accepts.
void Socket::flush() {
    while (sentBytes_ < outgoing_.size()) {
        ssize_t size = ::send(handle_, outgoing_.data() + sentBytes_, outgoing_.size() - sentBytes_, MSG_NOSIGNAL);
        if (size < 0 && wouldBlock()) break;
        if (size < 0) return fail(messageOf(errno));
        sentBytes_ += static_cast<size_t>(size);
    }
    if (waiting() > mostUnsent) return fail("the other side takes nothing");
    if (waiting() > 0) return;
    outgoing_.clear();
    sentBytes_ = 0;
    if (closesWhenSent_) shutdown(handle_, SHUT_WR);  // tells the other side that no more bytes will come
}

void Socket::take(size_t bytes) {
    takenBytes_ += bytes;
    if (takenBytes_ == incoming_.size()) {
        incoming_.clear();
        takenBytes_ = 0;
    }
}

// Receives bytes until no more are there, or until too many wait for take(). After finish() they are thrown away.
void Socket::receive() {
    incoming_.erase(0, std::exchange(takenBytes_, 0));
    char bytes[16384];
    size_t room = mostUnread - std::min(incoming_.size(), mostUnread);
    while (room > 0) {
        ssize_t size = recv(handle_, bytes, std::min(sizeof bytes, room), 0);
        if (size < 0 && wouldBlock()) return;
        bool isOver = size <= 0;  // 0: the other side has closed the connection; negative: an error
        if (isOver && closesWhenSent_) return close();
        if (isOver) return fail(size == 0 ? "closed by the other side" : messageOf(errno));
        room -= static_cast<size_t>(size);
        if (!closesWhenSent_) incoming_.append(bytes, static_cast<size_t>(size));
    }
}

ServerSocket::ServerSocket(int port, Reach reach) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(reach == Network ? INADDR_ANY : INADDR_LOOPBACK);
    address.sin_port = htons(static_cast<uint16_t>(port));
    auto* bytes = reinterpret_cast<sockaddr*>(&address);
    socklen_t size = sizeof address;
    handle_ = ::socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    int on = 1;
    setsockopt(handle_, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);  // lets a restarted program open the port at once
    // The last call fills in the port if the system has chosen it.
    bool hasFailed = bind(handle_, bytes, size) || listen(handle_, SOMAXCONN) || getsockname(handle_, bytes, &size);
    if (hasFailed) {
        std::string why = messageOf(errno);
        ::close(handle_);
        throw std::runtime_error("Port " + std::to_string(port) + " can't be opened: " + why);
    }
    port_ = ntohs(address.sin_port);
    ownPorts()[port_];  // adds the port to the list
}

ServerSocket::ServerSocket(ServerSocket&& other) noexcept
    : handle_(std::exchange(other.handle_, -1)), port_(other.port_) {}

ServerSocket::~ServerSocket() {
    if (handle_ < 0) return;
    ::close(handle_);
    auto port = ownPorts().extract(port_);
    for (int connection : port.mapped()) ::close(connection);
}

Socket ServerSocket::accept() {
    Socket socket;
    std::deque<int>& ownConnections = ownPorts()[port_];  // from this program itself; they come first
    if (!ownConnections.empty()) {
        socket.handle_ = ownConnections.front();
        ownConnections.pop_front();
    } else {
        socket.handle_ = accept4(handle_, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
        if (socket.handle_ >= 0) sendWithoutDelay(socket.handle_);
    }
    if (socket.handle_ >= 0) socket.state_ = Socket::Connected;
    return socket;
}

void SocketWait::add(const Socket& socket) { sockets_.emplace_back(socket.handle_, socket.waiting() > 0); }
void SocketWait::add(const ServerSocket& socket) { sockets_.emplace_back(socket.handle_, false); }

void SocketWait::wait(std::chrono::milliseconds longest) {
    std::vector<pollfd> wanted;
    for (auto [handle, hasToSend] : sockets_) {
        int events = hasToSend ? POLLIN | POLLOUT : POLLIN;
        wanted.push_back({.fd = handle, .events = static_cast<short>(events), .revents = 0});
    }
    ::poll(wanted.data(), wanted.size(), static_cast<int>(longest.count()));
    sockets_.clear();
}
