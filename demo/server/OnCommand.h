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
// answer's. It takes first who sends it: the Role, the Account while no role is chosen, or the bare Peer. The row
// returns false when nothing is to be sent.
class OnCommand : public Rows<OnCommand, int32_t, bool (*)(Peer& peer, const Message& command, Writer& reply)> {
public:
    template <class Answer, class... Body, class F>
    OnCommand(Command<Answer(Body...)> command, F, std::source_location at = std::source_location::current())
        : Rows(command.id, answer<F>(typename Signature<F>::Taken{}), at) {
        using Taken = typename Signature<F>::Taken;
        static_assert(takes(Taken{}, Types<Body...>{}), "the command has another body");
        static_assert(returns<F, Command<Answer(Body...)>>(Taken{}), "the command has another answer");
    }

    static inline std::set<int32_t> asked;  // since the program began
    static std::set<int32_t> unasked() {
        std::set<int32_t> others;
        for (const auto& [command, answer] : all())
            if (!asked.contains(command)) others.insert(command);
        return others;
    }

private:
    // The whole body, in which a Count or a Known may stand for a number.
    template <class A, class Part>
    static constexpr bool standsFor = std::is_same_v<bodies::Body<A>, bodies::Body<Part>> ||
                                      (std::is_class_v<A> && std::is_convertible_v<A, Part>);
    template <class Who, class... A, class... Part> static consteval bool takes(Types<Who&, A...>, Types<Part...>) {
        if constexpr (sizeof...(A) == sizeof...(Part)) return (standsFor<A, Part> && ...);
        else return bodies::isWhole<bodies::Body<A...>>(bodies::Body<Part...>{});
    }
    template <class F, class M, class... A> static consteval bool returns(Types<A...>) {
        using Returned = std::invoke_result_t<F, A...>;
        if constexpr (std::is_void_v<Returned>) return bodies::Carries<M>;
        else return std::is_same_v<Returned, NoAnswer> || bodies::Carries<M, Returned>;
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
