#pragma once
#include "base/callback.h"
#include "base/event.h"
#include "base/Rows.h"
#include "Role.h"

#include <set>

namespace demo {

// Thrown by an answer: the client gets the code, and seldom a body as well.
struct Refused : std::exception {
    explicit Refused(int32_t code, std::string body = {}) : code(code), body(std::move(body)) {}
    const char* what() const noexcept override { return "refused"; }

    int32_t code;
    std::string body;
};
// The same for several things, of which it has done what could be done.
struct Partly : Refused {
    using Refused::Refused;
};
// What can't be done with one of them keeps nothing from the others.
template <class All, class F> void forEach(const All& all, F f) {
    std::optional<Partly> why;
    for (const auto& one : all) try {
            f(one);
        } catch (const Refused& refused) { why.emplace(refused.code); }
    if (why) throw *why;
}
// Returned by an answer to a command that has none.
struct NoAnswer {};

// Answers a command, on whichever port it comes: what the function takes is the command's body, what it returns is the
// answer's. That one's number is the command's and 400000 more, in the chat 500000. It takes first who sends it: the
// Role, the Account while no role is chosen, or the bare Peer. The row returns false when nothing is to be sent.
class OnCommand : public Rows<OnCommand, int32_t, bool (*)(Peer& peer, const Message& command, Writer& reply)> {
public:
    template <class F> OnCommand(int32_t command, F, std::source_location at = std::source_location::current())
        : Rows(command, answer<F>(typename Signature<F>::Taken{}), at) {}
    template <class... Body, class F>
    OnCommand(Command<Body...> command, F f, std::source_location at = std::source_location::current())
        : OnCommand(command.id, f, at) {
        static_assert(takes<Body...>(typename Signature<F>::Taken{}), "the command has another body");
    }
    template <class... Body, class F>
    OnCommand(CommandOf<Body...> command, F f, std::source_location at = std::source_location::current())
        : OnCommand(Command<Body...>{command.command}, f, at) {}

    static inline std::set<int32_t> asked;  // since the program began
    static std::set<int32_t> unasked() {
        std::set<int32_t> others;
        for (const auto& [command, answer] : all())
            if (!asked.contains(command)) others.insert(command);
        return others;
    }

private:
    // Or what is read in its place, such as a Known.
    template <class... Body, class Who, class... A> static constexpr bool takes(Types<Who&, A...>) {
        return (
            (std::is_same_v<std::remove_cvref_t<A>, Body> || (std::is_class_v<A> && std::is_convertible_v<A, Body>)) &&
            ...);
    }
    template <class F, class Who, class... A> static auto answer(Types<Who&, A...>) {
        return +[](Peer& peer, const Message& command, Writer& reply) {
            Who* who = sender(peer, static_cast<Who*>(nullptr));
            if (!who) return false;
            struct Run {  // braces read the parts from left to right
                Run(Who& who, const Message& command, const Reader& reader, Writer& reply,
                    std::remove_cvref_t<A>&&... part) {
                    if (sizeof...(A)) checkRead(command, reader);
                    using Returned = decltype(F{}(who, static_cast<A&&>(part)...));
                    if constexpr (std::is_void_v<Returned>) F{}(who, static_cast<A&&>(part)...);
                    else if constexpr (std::is_same_v<Returned, NoAnswer>) {
                        F{}(who, static_cast<A&&>(part)...);
                        answers = false;
                    } else reply.put(F{}(who, static_cast<A&&>(part)...));
                }
                bool answers = true;
            };
            Reader reader(command.body);
            return Run{*who, command, reader, reply, reader.get<std::remove_cvref_t<A>>()...}.answers;
        };
    }
    static Peer* sender(Peer& peer, Peer*) { return &peer; }
    static Account* sender(Peer& peer, Account*) { return peer.account; }
    static Role* sender(Peer& peer, Role*) { return peer.role.get(); }
};

}  // namespace demo
