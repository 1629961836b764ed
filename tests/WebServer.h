#pragma once
#include <functional>
#include <string>
#include <thread>
#include <vector>

// A small web server on a free port of this machine. `answer` gets a whole request and gives a whole reply, in a thread
// of each connection.
class WebServer {
public:
    explicit WebServer(std::function<std::string(const std::string& request)> answer);
    ~WebServer();

    std::string address(const std::string& path) const;
    static std::string reply(const std::string& body, const std::string& status = "200 OK");

private:
    void accept();
    void serve(int connection);

    std::function<std::string(const std::string&)> answer_;
    int listener_, port_ = 0;
    std::vector<int> connections_;
    std::vector<std::thread> threads_;
    std::thread accepting_;
};
