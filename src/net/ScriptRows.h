#pragma once
#include "net/BaseControl.h"
#include "net/wire.h"
#include "script/ScriptEvents.h"
#include "script/session.h"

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

private:
    static std::vector<Row>& rows() {
        static std::vector<Row> all;
        return all;
    }
};

// Raising it sends the command, with its values as the body:
//   const ScriptCommand<int32_t> worn("s_yongzhelvlup", 101116);
template <class... Body> struct ScriptCommand {
    ScriptCommand(std::string_view name, int32_t command) {
        EventOf<Body...> event{{name}};
        ScriptRows::enter(event, [event, command](ScriptRows& control) {
            control.request(event, command);
            // The window that takes the answer may never have been opened.
            control.addEvent(event,
                             [answer = command + wire::toAnswer] { session<ScriptRows>().reply(answer, [] {}); });
        });
    }
};

// Raising it does what a function says:
//   const OnScript<int32_t> forget("deltehotkey", [](int32_t index) { session<SkillStore>().setHotkey(index, 0); });
template <class... T> struct OnScript {
    template <class F> OnScript(std::string_view name, F f) {
        EventOf<T...> event{{name}};
        ScriptRows::enter(event, [event, f](ScriptRows& control) { control.addEvent(event, f); });
    }
};

// Raised behind each of these messages, with their bodies as its values, or with none:
//   const ScriptNews<> done("upzhouchang_numbs", {502507, 800913});
template <class... Body> struct ScriptNews {
    ScriptNews(std::string_view name, std::vector<int32_t> messages) {
        EventOf<Body...> event{{name}};
        ScriptRows::enter(event, [event, messages](ScriptRows& control) {
            for (int32_t id : messages) control.reply(id, [event](const Body&... body) { SendEvent(event, body...); });
        });
    }
};
