#include "base/Log.h"

#include "base/calendar.h"
#include "base/number.h"

#include <execinfo.h>

#include <cstdio>
#include <cstdlib>

namespace {

// The function's name without its result, arguments and lambda: "Bag::open" for "void Bag::open(int)" and for
// "Bag::open(int)::<lambda()>".
std::string_view plainName(std::string_view function) {
    function = function.substr(0, function.find('('));
    if (auto blank = function.rfind(' '); blank != function.npos) function.remove_prefix(blank + 1);
    return function.substr(function.find_first_not_of("*&"));
}

std::string_view fileName(std::string_view path) {
    path.remove_prefix(path.rfind('/') + 1);
    return path.substr(0, path.find('.'));
}

}  // namespace

void Log::Said::number(std::string& to, double value) { to += numberText(value); }

// The class of the calling function is the part in front of the last "::" of the function's name. A function without a
// class is logged with the name of its file instead.
std::string Log::getOut(std::string_view message, const std::source_location& at) {
    std::string_view method = plainName(at.function_name());
    std::string_view owner = fileName(at.file_name());
    if (auto colons = method.rfind("::"); colons != method.npos) {
        std::string_view scope = method.substr(0, colons);
        method.remove_prefix(colons + 2);
        if (auto outer = scope.rfind("::"); outer != scope.npos) scope.remove_prefix(outer + 2);
        bool isClass = !scope.starts_with('{');  // otherwise it is "{anonymous}", and the file's name stays
        if (isClass) owner = scope;
    }
    bool isConstructor = method == owner;
    if (isConstructor) method = {};
    return getOut(message, std::string(owner) + ":" + std::to_string(at.line()), method);
}

std::string Log::getOut(std::string_view message, std::string_view owner, std::string_view method) {
    std::string line = timeText("[%H:%M:%S]");
    line.append("[").append(owner).append("]");
    if (!method.empty()) line.append("[").append(method).append("]");
    return line.append(message);
}

void Log::put(Severity severity, const std::string& line) {
    std::fprintf(severity == Info ? stdout : stderr, "%s%s\n", severity == Error ? "ERROR " : "", line.c_str());
    if (textField) textField(line);
    if (send) send(severity, line);
}

void Log::dump(const std::string& message) {
    void* frames[32];
    int count = backtrace(frames, 32);
    char** names = backtrace_symbols(frames, count);
    std::fprintf(stderr, "%s%s\n", timeText("[%H:%M:%S]").c_str(), message.c_str());
    for (int i = 1; names && i < count; ++i) std::fprintf(stderr, "    %s\n", names[i]);
    std::free(names);
}

void Log::alert(std::string_view message) {
    std::fprintf(stderr, "%.*s\n", static_cast<int>(message.size()), message.data());
}
