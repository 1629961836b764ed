#pragma once
#include <functional>
#include <string>
#include <thread>
#include <vector>

// A small web server on a free port of this machine. For each request it calls `answer`, which gets the whole text of
// the request and returns the whole text of the reply, or an empty text for no reply. Each connection has its own
// thread.
class WebServer {
public:
    explicit WebServer(std::function<std::string(const std::string& request)> answer);
    ~WebServer();

    std::string address(const std::string& path) const;  // for example http://127.0.0.1:40123/path
    static std::string reply(const std::string& body, const std::string& status = "200 OK");

private:
    void accept();
    void serve(int connection);

    std::function<std::string(const std::string&)> answer_;
    int listener_ = -1, port_ = 0;
    std::vector<int> connections_;
    std::vector<std::thread> threads_;
    std::thread accepting_;
};
