#pragma once
#include "base/files.h"
#include "Server.h"

#include <sys/wait.h>
#include <unistd.h>

#include <chrono>

// Runs other programs until they end: the client that plays by itself, and the program with which it is compared.
struct Started {
    const std::string folder;  // for all files that the programs write

    // Runs a command, and returns the seconds until it ended, or nothing if it failed. Meanwhile `server` answers the
    // client; it is null for programs that need none.
    std::optional<double> run(std::vector<std::string> command, demo::Server* server = nullptr) const {
        auto start = std::chrono::steady_clock::now();
        pid_t process = fork();
        if (!process) execute(command);
        int status = 0;
        while (!waitpid(process, &status, server ? WNOHANG : 0)) {
            server->wait(std::chrono::milliseconds(2));
            server->step();
        }
        std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
        return status ? std::nullopt : std::optional(time.count());
    }
    // Returns the output of the program that was run last.
    std::string output() const { return readFile(folder + "/output").value_or(""); }

    // The command that starts the client with this package and server.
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

private:
    // Replaces the new process by the program. Its output goes to a file, and it draws nothing.
    [[noreturn]] void execute(std::vector<std::string>& command) const {
        constexpr int cannotWrite = 126, cannotStart = 127;  // exit codes, as of a shell
        std::vector<char*> arguments;
        for (std::string& part : command) arguments.push_back(part.data());
        arguments.push_back(nullptr);
        if (!freopen((folder + "/output").c_str(), "w", stdout) || dup2(STDOUT_FILENO, STDERR_FILENO) < 0)
            _exit(cannotWrite);
        setenv("GALLIUM_NOOP", "1", 1);
        setenv("HOME", folder.c_str(), 1);
        setenv("XDG_DATA_HOME", (folder + "/data").c_str(), 1);
        execvp(arguments[0], arguments.data());
        _exit(cannotStart);
    }
};
