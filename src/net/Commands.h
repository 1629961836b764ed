#pragma once
#include "base/owner.h"
#include "net/ConnectionManager.h"
#include "script/registry.h"
#include "script/ScriptEvents.h"

#include <functional>

// Sends what events.h declare as `CommandOf`, from the session's start on: whoever raises one needs no connection.
class Commands : public Owner {
public:
    Commands() {
        for (const Sender& sender : senders()) sender(*this);
    }
    // The build writes one for each event of a folder whose events.h has commands.
    struct Row {
        template <class Answer, class... Body>
        Row(CommandOf<Answer(Body...)> event, const std::source_location& at = std::source_location::current()) {
            enter(event, at);
        }
        Row(Event) {}  // that stays here
    };
    template <class Answer, class... Body>
    static void enter(CommandOf<Answer(Body...)> event, const std::source_location& at) {
        senders().push_back([event, feature = featureOf(at)](Commands& all) {
            all.addEvent(event, [kept = &event, feature](const Body&... body) {
                if (!ScriptEvents::isTaken(*kept, feature)) Send(*kept, body...);
            });
        });
    }

private:
    using Sender = std::function<void(Commands& all)>;
    static std::vector<Sender>& senders() {
        static std::vector<Sender> all;
        return all;
    }
};
