#pragma once
#include "base/callback.h"
#include "base/event.h"
#include "base/Rows.h"
#include "Role.h"

#include <set>

namespace demo {

// Thrown by code that refuses a command. `code` is the number of the text that the client shows. A few messages have a
// body as well.
struct Refused : std::exception {
    explicit Refused(int32_t code, std::string body = {}) : code(code), body(std::move(body)) {}
    const char* what() const noexcept override { return "refused"; }

    int32_t code;
    std::string body;
};
// Thrown by a command for several items if only some of them could be handled.
struct Partly : Refused {
    using Refused::Refused;
};
// Calls `f` for all elements of a list. If `f` refuses some of them, the others are handled nevertheless, and Partly is
// thrown in the end.
template <class List, class F> void forEach(const List& list, F f) {
    std::optional<Partly> lastRefusal;
    for (const auto& element : list) {
        try {
            f(element);
        } catch (const Refused& refused) { lastRefusal.emplace(refused.code); }
    }
    if (lastRefusal) throw *lastRefusal;
}
// Returned by a function that has sent the answer itself, or whose command has no answer.
struct NoAnswer {};

// Registers the function that answers a command:
//   const OnCommand read(readMail, [](Role& role, int32_t letter) { ... });
// Its first parameter is the sender: the Role, the Account if no character is chosen yet, or the Peer. The other
// parameters are the body of the command, and the returned value is the body of the answer. The compiler checks the
// types of both. The function in the row returns false if there is no answer to send.
class OnCommand : public Rows<OnCommand, int32_t, bool (*)(Peer& peer, const Message& command, Writer& reply)> {
public:
    template <class Answer, class... Body, class F>
    OnCommand(Command<Answer(Body...)> command, F, std::source_location at = std::source_location::current())
        : Rows(command.id, answer<F>(typename Signature<F>::Taken{}), at) {
        using Taken = typename Signature<F>::Taken;
        static_assert(takes(Taken{}, Types<Body...>{}), "the command has another body");
        static_assert(returns<F, Command<Answer(Body...)>>(Taken{}), "the command has another answer");
    }

    // All commands that were received. Tests check that they have tried each command.
    static inline std::set<int32_t> asked;
    static std::set<int32_t> unasked() {
        std::set<int32_t> commands;
        for (const auto& [command, answer] : all())
            if (!asked.contains(command)) commands.insert(command);
        return commands;
    }

private:
    // Whether a parameter of the type `A` can take a field of the type `Part`. This is the case for equal types, and
    // for a Count or a Known in place of a number.
    template <class A, class Part>
    static constexpr bool standsFor = std::is_same_v<bodies::Body<A>, bodies::Body<Part>> ||
                                      (std::is_class_v<A> && std::is_convertible_v<A, Part>);
    // Whether the parameters of the function are the whole body of the command.
    template <class Who, class... A, class... Part> static consteval bool takes(Types<Who&, A...>, Types<Part...>) {
        if constexpr (sizeof...(A) == sizeof...(Part)) return (standsFor<A, Part> && ...);
        else return bodies::isWhole<bodies::Body<A...>>(bodies::Body<Part...>{});
    }
    // Whether the function returns the body of the answer.
    template <class F, class M, class... A> static consteval bool returns(Types<A...>) {
        using Returned = std::invoke_result_t<F, A...>;
        if constexpr (std::is_void_v<Returned>) return bodies::Carries<M>;
        else return std::is_same_v<Returned, NoAnswer> || bodies::Carries<M, Returned>;
    }
    // Makes the function of the row: it reads the body of the command, calls `F`, and writes the answer to `reply`.
    template <class F, class Who, class... A> static auto answer(Types<Who&, A...>) {
        return +[](Peer& peer, const Message& command, Writer& reply) {
            Who* who = sender(peer, static_cast<Who*>(nullptr));
            if (!who) return false;
            // The fields of the body must be read in their order. C++ only guarantees this for arguments in braces, so
            // they are passed to a constructor.
            struct Run {
                Run(Who& who, const Message& command, const Reader& reader, Writer& reply,
                    std::remove_cvref_t<A>&&... part) {
                    if (sizeof...(A)) checkRead(command, reader);
                    using Returned = decltype(F{}(who, static_cast<A&&>(part)...));
                    if constexpr (std::is_void_v<Returned>) F{}(who, static_cast<A&&>(part)...);
                    else if constexpr (std::is_same_v<Returned, NoAnswer>) {
                        F{}(who, static_cast<A&&>(part)...);
                        hasAnswer = false;
                    } else reply.put(F{}(who, static_cast<A&&>(part)...));
                }
                bool hasAnswer = true;
            };
            Reader reader(command.body);
            return Run{*who, command, reader, reply, reader.get<std::remove_cvref_t<A>>()...}.hasAnswer;
        };
    }
    // The sender as the type that the function takes. Null if there is none: then the command isn't answered.
    static Peer* sender(Peer& peer, Peer*) { return &peer; }
    static Account* sender(Peer& peer, Account*) { return peer.account; }
    static Role* sender(Peer& peer, Role*) { return peer.role.get(); }
};

}  // namespace demo
