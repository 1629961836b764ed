#include "base/files.h"
#include "base/Log.h"
#include "base/random.h"
#include "Server.h"

#include <sys/prctl.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>

// The program of the local game server:
// game-server [login=20100] [gate=..] [scene=..] [chat=..] [scene2=..] [web=..] [control=..] [accounts=FILE]
//             [files=FOLDER] [time=SECONDS] [day=DAY] [ports=FILE] [parent=1]
// The server writes the numbers of its ports as a line of JSON to the standard output, or into the file `ports`. With
// `parent` the server ends together with the program that has started it.

namespace {

volatile std::sig_atomic_t shouldEnd = 0;  // set by signals

// Returns the options that the program was started with.
Value readOptions(int count, char** arguments) {
    Value options = Value::object();
    for (int i = 1; i < count; ++i) {
        std::string_view argument = arguments[i];
        size_t equals = argument.find('=');
        if (equals == argument.npos) throw std::runtime_error("expected name=value, came " + std::string(argument));
        options.set(argument.substr(0, equals), argument.substr(equals + 1));
    }
    return options;
}

// Lets the system send a signal to this program when its parent ends. If the parent has ended before that, this program
// has another parent by now, and ends at once.
void endWithParent() {
    pid_t parent = getppid();
    prctl(PR_SET_PDEATHSIG, SIGTERM);
    if (getppid() != parent) shouldEnd = 1;
}

void writePorts(const demo::Server& server, const Value& options) {
    std::string ports = toJson(server.ports()) + "\n";
    if (options["ports"].isNull()) {
        std::fputs(ports.c_str(), stdout);
        std::fflush(stdout);
    } else if (!writeFile(options.s("ports"), ports)) throw std::runtime_error("can't write " + options.s("ports"));
}

// Runs the server until a signal ends it. Returns false if the accounts couldn't be saved at the end.
bool run(const Value& options) {
    if (options.b("parent")) endWithParent();
    demo::Server server(options);
    writePorts(server, options);
    while (!shouldEnd) {
        server.wait(std::chrono::milliseconds(50));
        server.step();
    }
    return server.end();
}

}  // namespace

int main(int count, char** arguments) {
    for (int signal : {SIGTERM, SIGINT, SIGHUP}) std::signal(signal, [](int) { shouldEnd = 1; });
    std::signal(SIGPIPE, SIG_IGN);  // the server goes on if nobody reads its output any more
    randomRow.seed(std::random_device()());
    try {
        return run(readOptions(count, arguments)) ? 0 : 1;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
