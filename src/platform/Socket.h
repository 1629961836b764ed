#pragma once
#include <chrono>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// A TCP connection. None of its functions waits for the network. The program calls poll() once a frame, and then looks
// at state() and received().
class Socket {
public:
    enum State : uint8_t { Closed, Connecting, Connected };

    Socket() = default;
    Socket(Socket&& other) noexcept;
    Socket& operator=(Socket&& other) noexcept;
    ~Socket();

    // Closes the present connection and starts a new one. After `timeout` at the latest it is either Connected, or
    // Closed with an error. The host's name is looked up on another thread.
    void connect(const std::string& host, int port, std::chrono::milliseconds timeout);
    void close();
    // Closes the connection as soon as all bytes have been sent. Until then no more bytes are accepted or received.
    void finish();
    // Sends waiting bytes and receives new ones. Has to be called once a frame.
    void poll();

    State state() const { return state_; }
    // Why the connection was closed, if that wasn't done by close() or finish().
    const std::string& error() const { return error_; }

    // Sends the bytes, or as many of them as the system accepts now. The next calls of poll() send the others.
    void send(std::string_view bytes);
    size_t waiting() const { return outgoing_.size() - sentBytes_; }  // how many bytes weren't sent yet
    // The bytes that have arrived and weren't removed with take(). If the other side closes the connection, they stay.
    std::string_view received() const { return std::string_view(incoming_).substr(takenBytes_); }
    // Removes this number of bytes from the beginning of received().
    void take(size_t bytes);

private:
    friend class ServerSocket;
    friend class SocketWait;
    struct Lookup;

    void goOnConnecting();
    void tryNextAddress();
    void finishConnecting();
    void addressFailed(int error);
    void flush();
    void receive();
    void fail(std::string why);

    int handle_ = -1;  // the system's number for the connection; -1 if there is none
    State state_ = Closed;
    bool closesWhenSent_ = false;                       // whether finish() was called
    std::chrono::steady_clock::time_point deadline_{};  // for connecting and for finishing
    std::shared_ptr<Lookup> lookup_;  // the addresses of the host; shared with a thread that may outlive this socket
    size_t triedAddresses_ = 0;       // how many of these addresses were tried
    std::string incoming_;            // bytes that have arrived
    size_t takenBytes_ = 0;           // how many of them, from the beginning, were removed with take()
    std::string outgoing_;            // bytes from send()
    size_t sentBytes_ = 0;            // how many of them, from the beginning, the system has accepted
    std::string error_;
};

// Accepts connections at a port.
class ServerSocket {
public:
    enum Reach : uint8_t { ThisMachine, Network };

    // Port 0 means any free port. Throws an error if the port can't be opened.
    explicit ServerSocket(int port, Reach reach = ThisMachine);
    ServerSocket(ServerSocket&& other) noexcept;
    ~ServerSocket();

    int port() const { return port_; }
    // The next new connection. Its state is Closed if there is none.
    Socket accept();

private:
    friend class SocketWait;
    int handle_ = -1;
    int port_ = 0;
};

// Lets a program without frames, such as the game server, sleep until one of its sockets has received something or can
// send more. Add all sockets before each call of wait().
class SocketWait {
public:
    void add(const Socket& socket);
    void add(const ServerSocket& socket);
    void wait(std::chrono::milliseconds longest);  // returns after this time at the latest

private:
    std::vector<std::pair<int, bool>>
        sockets_;  // the system's numbers of the sockets, and whether bytes wait to be sent
};
