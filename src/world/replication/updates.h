#pragma once
#include "base/bytes.h"
#include "base/callback.h"
#include "world/replication/messages.h"

class Animal;
class ScriptValue;
class User;
struct PlayerData;

// Sets the health of a character. At 0 he dies, and above 0 a dead character stands up again.
void live(Animal& character, int64_t hp);
// Tells the player how many points he has got or lost. `gained` and `lost` are the texts for it; 0 for no text.
void tellOfChange(int32_t change, int32_t gained, int32_t lost);

// Defines what the client does when the server sends a change of a character. Each message contains the id of the
// character, a number for the kind of change, and the new values. OnInfo is for the message `appearanceChanged`,
// OnFight for `valuesChanged`. The first parameter of the function is the character, and the values follow in the order
// of the message:
//   const OnFight crime(7, [](User& user, int32_t crime) { ... });
// With Animal& or User& the function is only called if the character is in the scene, with PlayerData& only for the
// player himself, and with int64_t for all characters, with the id. A kind can have several such rows. Those in
// different features must not depend on their order.
class OnUpdate {
public:
    using Run = void (*)(int64_t id, Reader values);
    // Calls the functions for this kind of change.
    static void tell(int32_t message, int32_t kind, int64_t id, const Reader& values);
    // The new values as scripts get them.
    static std::vector<ScriptValue> valuesOf(int32_t message, int32_t kind, Reader values);

protected:
    template <class F> OnUpdate(int32_t message, int32_t kind, F) {
        enter(message, kind, run<F>(typename Signature<F>::Taken{}), textAmong(typename Signature<F>::Taken{}));
    }

private:
    template <class F, class Who, class... A> static Run run(Types<Who, A...>) {
        return [](int64_t id, [[maybe_unused]] Reader values) {
            auto* who = find(id, static_cast<std::remove_reference_t<Who>*>(nullptr));
            if (!who) return;
            // The braces guarantee that the values are read from left to right. The arguments of a function call could
            // be evaluated in another order.
            struct Call {
                Call(Who who, std::remove_cvref_t<A>&&... value) { F{}(who, static_cast<A&&>(value)...); }
            };
            Call{*who, values.get<std::remove_cvref_t<A>>()...};
        };
    }
    static Animal* find(int64_t id, Animal*);
    static User* find(int64_t id, User*);
    static PlayerData* find(int64_t id, PlayerData*);
    static const int64_t* find(const int64_t& id, int64_t*) { return &id; }
    // The place of the text among the values, which scripts need to read them: the number of 32-bit numbers before it.
    // `none` if there is no text.
    template <class Who, class... A> static constexpr size_t textAmong(Types<Who, A...>) {
        constexpr size_t none = ~size_t{0};
        size_t place = 0, text = none;
        ((std::is_same_v<std::remove_cvref_t<A>, std::string> ? text = place : place += sizeof(A) / 4), ...);
        return text;
    }
    static void enter(int32_t message, int32_t kind, Run run, size_t text);
};

struct OnInfo : OnUpdate {
    static constexpr int32_t message = appearanceChanged.id;
    template <class F> OnInfo(int32_t kind, F f) : OnUpdate(message, kind, f) {}
};
struct OnFight : OnUpdate {
    static constexpr int32_t message = valuesChanged.id;
    template <class F> OnFight(int32_t kind, F f) : OnUpdate(message, kind, f) {}
};
