#pragma once
#include "net/BaseControl.h"
#include "net/Commands.h"
#include "script/ScriptEvents.h"
#include "script/session.h"

#include <set>

// Listens to messages and events so that packages' scripts can use events that the game itself doesn't know. These
// events are declared by the classes below, each with one constant in the file of its feature. Events that the game
// also uses are declared in `events.h`, and scripts can use them, too.
class ScriptRows : public BaseControl {
public:
    using Row = std::function<void(ScriptRows& control)>;  // adds the listeners of one event

    // Created as the last object of the session. So the game's own listeners handle each message before the scripts.
    ScriptRows() {
        for (const Row& row : rows()) row(*this);
    }
    template <class... T> static void enter(EventOf<T...> event, Row row) {
        ScriptEvents::enter(event);
        rows().push_back(std::move(row));
    }
    // For an event that carries out an order. A second row for the same event is an error, because the order would be
    // carried out twice.
    template <class... T> static void enterOnce(EventOf<T...> event, Row row) {
        bool isNew = orders().insert(event.name).second;
        if (!isNew) throw std::logic_error("two rows carry out " + std::string(event.name));
        enter(event, std::move(row));
    }

private:
    static std::vector<Row>& rows() {
        static std::vector<Row> registered;
        return registered;
    }
    static std::set<std::string_view>& orders() {
        static std::set<std::string_view> names;
        return names;
    }
};

// An event with which scripts send a command. The values of the event are the values of the command:
//   const ScriptCommand claimEvent("toReceive", claimMail);
template <class... Body> struct ScriptCommand {
    template <class Answer> ScriptCommand(std::string_view name, Command<Answer(Body...)> command,
                                          const std::source_location& at = std::source_location::current()) {
        CommandOf<Answer(Body...)> event{{{name}}, command};
        Commands::enter(event, at);
        // The answer gets an empty listener. Without any listener it would be logged as an error, and the window that
        // handles it may not have been created yet.
        ScriptRows::enterOnce(event, [event](ScriptRows& control) {
            control.addEvent(event, [answer = Incoming(event)] { session<ScriptRows>().reply(answer, [] {}); });
        });
    }
};

// An event with which scripts call a function of the game:
//   const OnScript<int32_t> forget("deltehotkey", [](int32_t index) { session<SkillStore>().setHotkey(index, 0); });
template <class... T> struct OnScript {
    template <class F> OnScript(std::string_view name, F f) {
        EventOf<T...> event{{name}};
        ScriptRows::enterOnce(event, [event, f](ScriptRows& control) { control.addEvent(event, f); });
    }
};

// An event that is raised for scripts when something has happened. Body are the types of its values.
// It can be raised after any of several messages. Its values are the fields of the message:
//   const ScriptNews<> done("upzhouchang_numbs", {listWeeklyChallenges, newWeeklyProgress});
// It can be raised after another event. Its values are the first values of that event:
//   const ScriptNews<> bagChanged("up_hero_bagdata", Events::eqdata_update);
// A function can decide whether it is raised. The function returns a bool, or an std::optional with the event's value:
//   const ScriptNews<> floor("mafangmidatanext", Events::minmapChangeid, [](int32_t scene) { return ...; });
// If the other event is a command (CommandOf), its name stands for sending it, and Incoming(Events::...) for the
// answer.
template <class... Body> struct ScriptNews {
    ScriptNews(std::string_view name, std::vector<Incoming> messages) : ScriptNews(name) {
        ScriptRows::enter(event, [event = event, messages](ScriptRows& control) {
            for (Incoming message : messages)
                control.reply(message, [event](const Body&... body) { SendEvent(event, body...); });
        });
    }
    template <class... T> ScriptNews(std::string_view name, EventOf<T...> cause) : ScriptNews(name) {
        ScriptRows::enter(event, [event = event, cause](ScriptRows& control) {
            control.addEvent(cause, [event](const Body&... body) { SendEvent(event, body...); });
        });
    }
    template <class F> ScriptNews(std::string_view name, Incoming message, F decide) : ScriptNews(name) {
        ScriptRows::enter(event, [message, f = raiseIf(decide, typename Signature<F>::Taken())](ScriptRows& control) {
            control.reply(message, f);
        });
    }
    template <class... T, class F> ScriptNews(std::string_view name, EventOf<T...> cause, F decide) : ScriptNews(name) {
        ScriptRows::enter(event, [cause, f = raiseIf(decide, typename Signature<F>::Taken())](ScriptRows& control) {
            control.addEvent(cause, f);
        });
    }

private:
    explicit ScriptNews(std::string_view name) : event{{name}} {}
    // Returns a listener that calls `decide`, and raises the event if the result is true or contains a value.
    template <class F, class... A> auto raiseIf(F decide, Types<A...>) const {
        return [event = event, decide = +decide](A... values) {
            auto decision = decide(values...);
            if constexpr (sizeof...(Body) == 0) {
                if (decision) SendEvent(event);
            } else if (decision) SendEvent(event, *decision);
        };
    }

    const EventOf<Body...> event;
};
