#pragma once
#include <chrono>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// A TCP connection that makes nobody wait: its owner polls it once a frame and then looks at what became of it.
class Socket {
public:
    enum State : uint8_t { Closed, Connecting, Connected };

    Socket() = default;
    Socket(Socket&& other) noexcept;
    Socket& operator=(Socket&& other) noexcept;
    ~Socket();

    // Begins anew; the name is looked up in the background. Within `timeout` it is connected, or closed with an error.
    void connect(const std::string& host, int port, std::chrono::milliseconds timeout);
    void close();
    // Closes when all that was sent has left, and takes nothing more.
    void finish();
    // Sends what waits and takes what has come.
    void poll();

    State state() const { return state_; }
    // Why it closed without being asked to.
    const std::string& error() const { return error_; }

    // What doesn't fit goes out over the next polls.
    void send(std::string_view bytes);
    size_t waiting() const { return out_.size() - sent_; }  // bytes that haven't left yet
    // What has come and wasn't taken. It stays when the other side closes.
    std::string_view received() const { return std::string_view(in_).substr(taken_); }
    void take(size_t bytes);

private:
    friend class ServerSocket;
    friend class SocketWait;
    struct Lookup;

    void tryNext();
    void finishConnecting();
    void flush();
    void receive();
    void fail(std::string why);

    int file_ = -1;
    State state_ = Closed;
    bool finishing_ = false;
    std::chrono::steady_clock::time_point deadline_{};
    std::shared_ptr<Lookup> lookup_;  // shared with its thread, which may outlive this
    size_t tried_ = 0;                // of the addresses that the name has
    std::string in_, out_, error_;
    size_t taken_ = 0, sent_ = 0;
};

// Waits for others to connect.
class ServerSocket {
public:
    enum Reach : uint8_t { ThisMachine, Network };

    // Port 0 takes a free one. Throws when the port can't be had.
    explicit ServerSocket(int port, Reach reach = ThisMachine);
    ServerSocket(ServerSocket&& other) noexcept;
    ~ServerSocket();

    int port() const { return port_; }
    // The next who came; a closed socket when there is none.
    Socket accept();

private:
    friend class SocketWait;
    int file_ = -1;
    int port_ = 0;
};

// For a program without frames: sleeps until one of its sockets can go on.
class SocketWait {
public:
    void add(const Socket& socket);
    void add(const ServerSocket& socket);
    void wait(std::chrono::milliseconds longest);

private:
    std::vector<std::pair<int, bool>> files_;  // with whether it has something to send
};
