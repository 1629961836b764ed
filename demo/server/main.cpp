#include "base/files.h"
#include "base/Log.h"
#include "base/random.h"
#include "Server.h"

#include <sys/prctl.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>

// game-server [login=20100] [gate=..] [scene=..] [chat=..] [scene2=..] [web=..] [control=..] [accounts=FILE]
//             [files=FOLDER] [time=SECONDS] [day=DAY] [ports=FILE] [parent=1]
// Writes its ports as a line of JSON, or into the file `ports`. With `parent` it ends with the program that started it.

namespace {

volatile std::sig_atomic_t told = 0;

Value read(int count, char** arguments) {
    Value options = Value::object();
    for (int i = 1; i < count; ++i) {
        std::string_view argument = arguments[i];
        size_t equals = argument.find('=');
        if (equals == argument.npos) throw std::runtime_error("expected name=value, came " + std::string(argument));
        options.set(argument.substr(0, equals), argument.substr(equals + 1));
    }
    return options;
}

void endWithParent() {
    pid_t parent = getppid();
    prctl(PR_SET_PDEATHSIG, SIGTERM);
    if (getppid() != parent) told = 1;
}

// Returns whether all was saved in the end.
bool run(const Value& options) {
    if (options.b("parent")) endWithParent();
    demo::Server server(options);
    std::string ports = toJson(server.ports()) + "\n";
    if (options["ports"].isNull()) {
        std::fputs(ports.c_str(), stdout);
        std::fflush(stdout);
    } else if (!writeFile(options.s("ports"), ports)) throw std::runtime_error("can't write " + options.s("ports"));
    while (!told) {
        server.wait(std::chrono::milliseconds(50));
        server.step();
    }
    return server.end();
}

}  // namespace

int main(int count, char** arguments) {
    for (int signal : {SIGTERM, SIGINT, SIGHUP}) std::signal(signal, [](int) { told = 1; });
    std::signal(SIGPIPE, SIG_IGN);  // the game goes on when nobody reads its log any more
    randomRow.seed(std::random_device()());
    try {
        return run(read(count, arguments)) ? 0 : 1;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
