#include "base/args.h"

#include <stdexcept>

void wrongArgument(const Arg::Type& wanted, const Arg* given) {
    throw std::invalid_argument("expected " + std::string(wanted.name) + ", came " +
                                std::string(given ? given->type->name : "nothing"));
}

std::string Taken<std::string>::from(Args args, size_t i) {
    const Arg* arg = i < args.size() ? &args[i] : nullptr;
    if (arg && arg->type == &Arg::of<char[]>) return static_cast<const char*>(arg->value);
    if (arg && arg->type == &Arg::of<const char*>) return *static_cast<const char* const*>(arg->value);
    if (!arg || arg->type != &Arg::of<std::string>) wrongArgument(Arg::of<std::string>, arg);
    return *static_cast<const std::string*>(arg->value);
}
