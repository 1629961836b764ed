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

// With the flag AI_NUMERICHOST only hosts such as "127.0.0.1" are accepted, which takes no time. For a name, `done`
// then stays false.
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
    done = !addresses.empty() || flags != AI_NUMERICHOST;
}

namespace {

constexpr size_t mostWaiting = 32u << 20;  // if more bytes wait to be sent, the other side has stopped receiving
constexpr size_t mostUntaken = 4u << 20;   // if more bytes were received and not taken, no more are read

std::string messageOf(int error) { return std::strerror(error); }

// The ports that were opened by ServerSockets of this program, with the connections that weren't accepted yet. When the
// program connects to one of its own ports, both ends run on the same thread. Such a connection is a pair of sockets
// without the network, so that sent bytes have arrived as soon as the other end is polled.
std::map<int, std::deque<int>>& ownPorts() {
    static std::map<int, std::deque<int>> ports;
    return ports;
}

// Connects to a port of this program. Returns false if the address isn't one of these ports.
bool connectToOwnPort(const sockaddr_storage& address, int& file) {
    const auto& target = reinterpret_cast<const sockaddr_in&>(address);
    bool isThisMachine = target.sin_family == AF_INET && target.sin_addr.s_addr == htonl(INADDR_LOOPBACK);
    auto port = ownPorts().find(ntohs(target.sin_port));
    if (!isThisMachine || port == ownPorts().end()) return false;
    int ends[2];
    if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0, ends)) return false;
    file = ends[0];
    port->second.push_back(ends[1]);
    return true;
}

// Whether the last call has failed only because nothing can be sent or received at the moment.
bool wouldBlock() { return errno == EAGAIN || errno == EWOULDBLOCK || errno == EINTR; }

// Sends small messages at once. By default the system waits a moment for more bytes.
void sendWithoutDelay(int file) {
    int on = 1;
    setsockopt(file, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
}

}  // namespace

Socket::Socket(Socket&& other) noexcept { *this = std::move(other); }

Socket& Socket::operator=(Socket&& other) noexcept {
    if (this == &other) return *this;
    close();
    file_ = std::exchange(other.file_, -1);
    state_ = std::exchange(other.state_, Closed);
    finishing_ = other.finishing_;
    deadline_ = other.deadline_;
    tried_ = other.tried_;
    lookup_ = std::move(other.lookup_);
    in_ = std::move(other.in_);
    out_ = std::move(other.out_);
    error_ = std::move(other.error_);
    taken_ = std::exchange(other.taken_, 0);
    sent_ = std::exchange(other.sent_, 0);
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
    if (file_ >= 0) ::close(file_);
    file_ = -1;
    state_ = Closed;
    finishing_ = false;
    lookup_.reset();
    in_.clear();
    out_.clear();
    taken_ = sent_ = tried_ = 0;
}

// The connection isn't closed at once, because the other side could then lose bytes that are still under way. Instead
// this side only stops sending, and waits up to five seconds until the other side closes the connection.
void Socket::finish() {
    if (state_ != Connected) return close();
    finishing_ = true;
    in_.clear();
    taken_ = 0;
    deadline_ = std::chrono::steady_clock::now() + std::chrono::seconds(5);
    flush();
}

void Socket::fail(std::string why) {
    std::string untaken(received());
    close();
    in_ = std::move(untaken);
    error_ = std::move(why);
}

void Socket::poll() {
    if (state_ == Connecting) {
        if (file_ >= 0) finishConnecting();
        else if (lookup_->done) {
            if (lookup_->addresses.empty()) fail(lookup_->error);
            else tryNextAddress();
        }
    }
    bool hasDeadline = state_ == Connecting || finishing_;
    if (hasDeadline && std::chrono::steady_clock::now() > deadline_) fail("no answer");
    if (state_ == Connected) flush();
    if (state_ == Connected) receive();
}

// Starts connecting to the next address of the host. Connecting takes a while; finishConnecting() looks for its result.
void Socket::tryNextAddress() {
    if (file_ >= 0) ::close(file_);
    const Lookup::Address& address = lookup_->addresses[tried_];
    ++tried_;
    if (connectToOwnPort(address.bytes, file_)) {
        state_ = Connected;
        return;
    }
    file_ = ::socket(address.bytes.ss_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    if (file_ < 0) return fail(messageOf(errno));
    sendWithoutDelay(file_);
    bool isConnected = ::connect(file_, reinterpret_cast<const sockaddr*>(&address.bytes), address.size) == 0;
    if (isConnected) state_ = Connected;
    else if (errno != EINPROGRESS) {
        if (tried_ == lookup_->addresses.size()) fail(messageOf(errno));
        else tryNextAddress();
    }
}

void Socket::finishConnecting() {
    pollfd wanted{file_, POLLOUT, 0};
    if (::poll(&wanted, 1, 0) <= 0) return;
    int error = 0;
    socklen_t size = sizeof error;
    getsockopt(file_, SOL_SOCKET, SO_ERROR, &error, &size);
    if (!error) state_ = Connected;
    else if (tried_ < lookup_->addresses.size()) tryNextAddress();
    else fail(messageOf(error));
}

void Socket::send(std::string_view bytes) {
    if (state_ != Connected || finishing_) return;
    // Removes the sent bytes now and then. flush() removes them only when all are sent, which may never happen if the
    // program always sends more.
    if (sent_ > out_.size() / 2) out_.erase(0, std::exchange(sent_, 0));
    out_.append(bytes);
    flush();
}

void Socket::flush() {
    while (sent_ < out_.size()) {
        ssize_t size = ::send(file_, out_.data() + sent_, out_.size() - sent_, MSG_NOSIGNAL);
        if (size < 0 && wouldBlock()) break;
        if (size < 0) return fail(messageOf(errno));
        sent_ += static_cast<size_t>(size);
    }
    if (sent_ == out_.size()) {
        out_.clear();
        sent_ = 0;
        if (finishing_) shutdown(file_, SHUT_WR);
    } else if (out_.size() - sent_ > mostWaiting) fail("the other side takes nothing");
}

void Socket::take(size_t bytes) {
    taken_ += bytes;
    if (taken_ == in_.size()) {
        in_.clear();
        taken_ = 0;
    }
}

void Socket::receive() {
    in_.erase(0, std::exchange(taken_, 0));
    char bytes[16384];
    for (size_t room = mostUntaken - std::min(in_.size(), mostUntaken); room;) {
        ssize_t size = recv(file_, bytes, std::min(sizeof bytes, room), 0);
        if (size < 0 && wouldBlock()) return;
        if (size <= 0 && finishing_) return close();
        if (size < 0) return fail(messageOf(errno));
        if (size == 0) return fail("closed by the other side");
        room -= static_cast<size_t>(size);
        if (!finishing_) in_.append(bytes, static_cast<size_t>(size));
    }
}

ServerSocket::ServerSocket(int port, Reach reach) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(reach == Network ? INADDR_ANY : INADDR_LOOPBACK);
    address.sin_port = htons(static_cast<uint16_t>(port));
    auto* bytes = reinterpret_cast<sockaddr*>(&address);
    socklen_t size = sizeof address;
    int on = 1;
    file_ = ::socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    setsockopt(file_, SOL_SOCKET, SO_REUSEADDR, &on,
               sizeof on);  // the port can be opened again at once after a restart
    bool hasFailed = bind(file_, bytes, size) || listen(file_, SOMAXCONN) || getsockname(file_, bytes, &size);
    if (hasFailed) {
        std::string why = messageOf(errno);
        ::close(file_);
        throw std::runtime_error("Port " + std::to_string(port) + " can't be opened: " + why);
    }
    port_ = ntohs(address.sin_port);
    ownPorts()[port_];  // adds the port to the list
}

ServerSocket::ServerSocket(ServerSocket&& other) noexcept : file_(std::exchange(other.file_, -1)), port_(other.port_) {}

ServerSocket::~ServerSocket() {
    if (file_ < 0) return;
    ::close(file_);
    auto port = ownPorts().extract(port_);
    for (int connection : port.mapped()) ::close(connection);
}

Socket ServerSocket::accept() {
    Socket socket;
    std::deque<int>& ownConnections = ownPorts()[port_];
    if (!ownConnections.empty()) {
        socket.file_ = ownConnections.front();
        ownConnections.pop_front();
    } else {
        socket.file_ = accept4(file_, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
        if (socket.file_ >= 0) sendWithoutDelay(socket.file_);
    }
    if (socket.file_ >= 0) socket.state_ = Socket::Connected;
    return socket;
}

void SocketWait::add(const Socket& socket) { files_.emplace_back(socket.file_, socket.sent_ < socket.out_.size()); }
void SocketWait::add(const ServerSocket& socket) { files_.emplace_back(socket.file_, false); }

void SocketWait::wait(std::chrono::milliseconds longest) {
    std::vector<pollfd> files;
    for (auto [file, hasToSend] : files_)
        files.push_back({file, static_cast<short>(hasToSend ? POLLIN | POLLOUT : POLLIN), 0});
    ::poll(files.data(), files.size(), static_cast<int>(longest.count()));
    files_.clear();
}
