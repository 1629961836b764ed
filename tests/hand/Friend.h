#pragma once
#include <spawn.h>
#include <sys/socket.h>
#include <unistd.h>

#include <iostream>
#include <stdexcept>
#include <string>

// Another player with a screen of his own: there is one client in a process. He is told lines as the hand is.
class Friend {
public:
    static constexpr const char* frame = "+";  // he begins one, or is to go along with one

    explicit Friend(const std::string& account) {
        int ends[2];
        if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends)) throw std::runtime_error("no friend can come");
        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        for (int stream : {STDIN_FILENO, STDOUT_FILENO}) posix_spawn_file_actions_adddup2(&files, ends[1], stream);
        std::string self = "/proc/self/exe", his = account;
        char* arguments[] = {self.data(), his.data(), nullptr};
        pid_t process;
        int error = posix_spawn(&process, self.c_str(), &files, nullptr, arguments, environ);
        posix_spawn_file_actions_destroy(&files);
        close(ends[1]);
        link_ = ends[0];
        if (error) throw std::runtime_error("no friend can come");
    }
    ~Friend() { close(link_); }  // he ends when nobody tells him anything more
    Friend(const Friend&) = delete;
    Friend& operator=(const Friend&) = delete;

    // Until he has done it; `turn` is what the others do in each of his frames.
    template <class F> void play(const std::string& line, F turn) {
        finish();
        tell(line);
        isPlaying_ = true;
        for (std::string said = hear(); said != done; said = hear())
            if (said == frame) {
                tell(frame);
                turn();
            } else std::cout << said << "\n";
        isPlaying_ = false;
    }
    // One frame, while another one plays.
    void goOn() {
        if (isPlaying_) return;
        finish();
        tell(frame);
        isBusy_ = true;
    }

private:
    static constexpr const char* done = ".";

    void finish() {
        if (isBusy_)
            for (std::string said = hear(); said != done; said = hear()) std::cout << said << "\n";
        isBusy_ = false;
    }
    void tell(const std::string& line) const {
        std::string said = line + "\n";
        if (send(link_, said.data(), said.size(), MSG_NOSIGNAL) < 0) throw std::runtime_error("his game has ended");
    }
    std::string hear() {
        while (heard_.find('\n') == heard_.npos) {
            char bytes[4096];
            ssize_t came = read(link_, bytes, sizeof bytes);
            if (came <= 0) throw std::runtime_error("his game has ended");
            heard_.append(bytes, static_cast<size_t>(came));
        }
        size_t end = heard_.find('\n');
        std::string line = heard_.substr(0, end);
        heard_.erase(0, end + 1);
        return line;
    }

    int link_;
    std::string heard_;
    bool isBusy_ = false, isPlaying_ = false;
};
