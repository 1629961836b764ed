#pragma once
#include <spawn.h>
#include <sys/socket.h>
#include <unistd.h>

#include <iostream>
#include <stdexcept>
#include <string>

// Another player with a client of his own. A process has room for one client only, so this starts a second process,
// which gets the same lines as the first one from tools/hand.
class Friend {
public:
    // Sent by the friend's process when it begins a frame, and to it when it is to run one.
    static constexpr const char* frame = "+";

    // Starts this program a second time, with the friend's account as its argument. Its input and output are connected
    // with this process.
    explicit Friend(const std::string& account) {
        int ends[2];
        if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends))
            throw std::runtime_error("the friend's process can't be started");
        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        for (int stream : {STDIN_FILENO, STDOUT_FILENO}) posix_spawn_file_actions_adddup2(&files, ends[1], stream);
        std::string self = "/proc/self/exe", name = account;
        char* arguments[] = {self.data(), name.data(), nullptr};
        pid_t process;
        int error = posix_spawn(&process, self.c_str(), &files, nullptr, arguments, environ);
        posix_spawn_file_actions_destroy(&files);
        close(ends[1]);
        link_ = ends[0];
        if (error) throw std::runtime_error("the friend's process can't be started");
    }
    ~Friend() { close(link_); }  // the other process ends when its input is closed
    Friend(const Friend&) = delete;
    Friend& operator=(const Friend&) = delete;

    // Lets the friend carry out a line, and waits until he is done. `turn` is called for each of his frames: it runs a
    // frame of the other players.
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
    // Runs one frame of the friend while another player carries out a line.
    void goOn() {
        if (isPlaying_) return;
        finish();
        tell(frame);
        isBusy_ = true;
    }

private:
    static constexpr const char* done = ".";  // sent when a line was carried out

    // Waits for the end of the last frame, and prints what the friend has said.
    void finish() {
        if (isBusy_)
            for (std::string said = hear(); said != done; said = hear()) std::cout << said << "\n";
        isBusy_ = false;
    }
    void tell(const std::string& line) const {
        std::string said = line + "\n";
        if (send(link_, said.data(), said.size(), MSG_NOSIGNAL) < 0)
            throw std::runtime_error("the friend's process has ended");
    }
    // The next line from the other process.
    std::string hear() {
        while (heard_.find('\n') == heard_.npos) {
            char bytes[4096];
            ssize_t came = read(link_, bytes, sizeof bytes);
            if (came <= 0) throw std::runtime_error("the friend's process has ended");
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
