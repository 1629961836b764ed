#pragma once
#include "base/files.h"
#include "Server.h"

#include <sys/wait.h>
#include <unistd.h>

#include <chrono>

// Other programs, run to their end: the client that finds its own way, and what it is compared with.
struct Started {
    const std::string folder;  // for all that they write

    // Seconds until the program has ended, while a server answers it; nothing when it failed.
    std::optional<double> run(std::vector<std::string> command, demo::Server* server = nullptr) const {
        std::vector<char*> arguments;
        for (std::string& part : command) arguments.push_back(part.data());
        arguments.push_back(nullptr);
        auto began = std::chrono::steady_clock::now();
        pid_t program = fork();
        if (!program) {
            if (!freopen((folder + "/output").c_str(), "w", stdout) || dup2(1, 2) < 0) _exit(126);
            setenv("GALLIUM_NOOP", "1", 1);  // nobody looks
            setenv("HOME", folder.c_str(), 1);
            setenv("XDG_DATA_HOME", (folder + "/data").c_str(), 1);
            execvp(arguments[0], arguments.data());
            _exit(127);
        }
        int status = 0;
        while (!waitpid(program, &status, server ? WNOHANG : 0)) {
            server->wait(std::chrono::milliseconds(2));
            server->step();
        }
        std::chrono::duration<double> lasted = std::chrono::steady_clock::now() - began;
        return status ? std::nullopt : std::optional(lasted.count());
    }
    std::string output() const { return readFile(folder + "/output").value_or(""); }

    std::vector<std::string> client(const std::string& program, const std::string& package,
                                    const demo::Server& server) const {
        std::string web = "http://127.0.0.1:" + server.ports().s("web") + "/";
        return {program,
                "package=" + package,
                "storage=" + folder + "/storage",
                "mc_res=" + web,
                "mc_server=" + web,
                "res=" + web,
                "server=127.0.0.1",
                "port=" + std::to_string(server.port(demo::Door::Login)),
                "chatport=" + std::to_string(server.port(demo::Door::Chat)),
                "isp=1"};
    }
};
