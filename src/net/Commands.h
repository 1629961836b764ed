#pragma once
#include "base/owner.h"
#include "net/ConnectionManager.h"

#include <functional>

// Sends what events.h declare as `CommandOf`, from the session's start on: whoever raises one needs no connection.
class Commands : public Owner {
public:
    Commands() {
        for (const Row& row : rows()) row(*this);
    }
    template <class... Body> static void enter(CommandOf<Body...> event) {
        rows().push_back([event](Commands& all) {
            all.addEvent(event, [command = event.command](const Body&... body) { Send(command, body...); });
        });
    }
    static void enter(Event) {}  // that stays here

private:
    using Row = std::function<void(Commands& all)>;
    static std::vector<Row>& rows() {
        static std::vector<Row> all;
        return all;
    }
};
