#pragma once
#include "base/bytes.h"
#include "base/callback.h"
#include "world/replication/messages.h"

class Animal;
class ScriptValue;
class User;
struct PlayerData;

// Somebody's life, with which he falls or rises.
void live(Animal& who, int64_t hp);
// What the player has gained or lost, by the texts that say so; 0 for none.
void tellOfChange(int32_t change, int32_t gained, int32_t lost);

// The server changes a value of somebody, by the kind of change: OnInfo rows tell who he is, OnFight rows how he fares.
// What a row takes is first whom it concerns and then the values in their order:
//   const OnFight crime(7, [](User& user, int32_t crime) { ... });
// Animal& and User& hear of those who stand in the scene, PlayerData& of the player himself, and int64_t of everybody
// by his id. A kind may have several rows, in different features: none may count on running before another.
class OnUpdate {
public:
    using Run = void (*)(int64_t id, Reader values);
    static void tell(int32_t message, int32_t kind, int64_t id, const Reader& values);
    // As a script hears them.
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
            struct Call {  // braces read the values from left to right
                Call(Who who, std::remove_cvref_t<A>&&... value) { F{}(who, static_cast<A&&>(value)...); }
            };
            Call{*who, values.get<std::remove_cvref_t<A>>()...};
        };
    }
    static Animal* find(int64_t id, Animal*);
    static User* find(int64_t id, User*);
    static PlayerData* find(int64_t id, PlayerData*);
    static const int64_t* find(const int64_t& id, int64_t*) { return &id; }
    // How many numbers of 32 bits stand before the text; `none` when there is no text.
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
