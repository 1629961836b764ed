#pragma once
#include "net/BaseControl.h"
#include "net/Commands.h"
#include "script/ScriptEvents.h"
#include "script/session.h"

#include <set>

// Events that only scripts raise or hear: each is a row in the file of its feature, and needs no declaration. What the
// game raises or hears itself stands in `events.h`, and scripts know it as well.
class ScriptRows : public BaseControl {
public:
    using Row = std::function<void(ScriptRows& control)>;

    // Made last when a session starts: what scripts hear of a message, everybody else has heard already.
    ScriptRows() {
        for (const Row& row : rows()) row(*this);
    }
    template <class... T> static void enter(EventOf<T...> event, Row row) {
        ScriptEvents::enter(event);
        rows().push_back(std::move(row));
    }
    // It sends or does something, and one order goes out once.
    template <class... T> static void enterOnce(EventOf<T...> event, Row row) {
        if (!orders().insert(event.name).second)
            throw std::logic_error("two rows carry out " + std::string(event.name));
        enter(event, std::move(row));
    }

private:
    static std::vector<Row>& rows() {
        static std::vector<Row> all;
        return all;
    }
    static std::set<std::string_view>& orders() {
        static std::set<std::string_view> all;
        return all;
    }
};

// Raising it sends the command, with its values as the body:
//   const ScriptCommand claimEvent("toReceive", claimMail);
template <class... Body> struct ScriptCommand {
    template <class Answer> ScriptCommand(std::string_view name, Command<Answer(Body...)> command,
                                          const std::source_location& at = std::source_location::current()) {
        CommandOf<Answer(Body...)> event{{{name}}, command};
        Commands::enter(event, at);
        // The window that takes the answer may never have been opened.
        ScriptRows::enterOnce(event, [event](ScriptRows& control) {
            control.addEvent(event, [answer = Incoming(event)] { session<ScriptRows>().reply(answer, [] {}); });
        });
    }
};

// Raising it does what a function says:
//   const OnScript<int32_t> forget("deltehotkey", [](int32_t index) { session<SkillStore>().setHotkey(index, 0); });
template <class... T> struct OnScript {
    template <class F> OnScript(std::string_view name, F f) {
        EventOf<T...> event{{name}};
        ScriptRows::enterOnce(event, [event, f](ScriptRows& control) { control.addEvent(event, f); });
    }
};

// Raised behind each of these messages, with their bodies as its values, or with none:
//   const ScriptNews<> done("upzhouchang_numbs", {listWeeklyChallenges, newWeeklyProgress});
// Or behind an event of the game, with the first of what that carries:
//   const ScriptNews<> bagChanged("up_hero_bagdata", Events::eqdata_update);
// An event that goes out stands for itself there, and Incoming(Events::...) for its answer.
// A function may say whether it is raised, and with what: it returns a bool, or an optional value.
//   const ScriptNews<> floor("mafangmidatanext", Events::minmapChangeid, [](int32_t scene) { return ...; });
template <class... Body> struct ScriptNews {
    ScriptNews(std::string_view name, std::vector<Incoming> messages) : ScriptNews(name) {
        ScriptRows::enter(event, [event = event, messages](ScriptRows& control) {
            for (Incoming message : messages)
                control.reply(message, [event](const Body&... body) { SendEvent(event, body...); });
        });
    }
    template <class... T> ScriptNews(std::string_view name, EventOf<T...> behind) : ScriptNews(name) {
        ScriptRows::enter(event, [event = event, behind](ScriptRows& control) {
            control.addEvent(behind, [event](const Body&... body) { SendEvent(event, body...); });
        });
    }
    template <class F> ScriptNews(std::string_view name, Incoming message, F tells) : ScriptNews(name) {
        ScriptRows::enter(event, [message, then = told(tells, typename Signature<F>::Taken())](ScriptRows& control) {
            control.reply(message, then);
        });
    }
    template <class... T, class F> ScriptNews(std::string_view name, EventOf<T...> behind, F tells) : ScriptNews(name) {
        ScriptRows::enter(event, [behind, then = told(tells, typename Signature<F>::Taken())](ScriptRows& control) {
            control.addEvent(behind, then);
        });
    }

private:
    explicit ScriptNews(std::string_view name) : event{{name}} {}
    template <class F, class... A> auto told(F f, Types<A...>) const {
        return [event = event, tells = +f](A... values) {
            auto told = tells(values...);
            if constexpr (sizeof...(Body) == 0) {
                if (told) SendEvent(event);
            } else if (told) SendEvent(event, *told);
        };
    }

    const EventOf<Body...> event;
};
