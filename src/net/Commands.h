#pragma once
#include "base/owner.h"
#include "net/ConnectionManager.h"
#include "script/registry.h"
#include "script/ScriptEvents.h"

#include <functional>

// Sends the commands to the server that are declared as events (`CommandOf`). Each session creates one object of this
// class at its start. It listens to all these events, so code that raises one needn't know the connection.
class Commands : public Owner {
public:
    Commands() {
        for (const Listening& listen : listenings()) listen(*this);
    }
    // Registers an event. The build generates a global constant of this type for each event in the `events.h` of a
    // folder, if the file declares commands.
    struct Row {
        template <class Answer, class... Body>
        Row(CommandOf<Answer(Body...)> event, const std::source_location& at = std::source_location::current()) {
            enter(event, at);
        }
        Row(Event) {}  // an event that isn't sent to the server
    };
    // Registers an event that is sent to the server. `at` is the place of its declaration. It tells the event's
    // feature: if a package's script replaces the controller of this feature, the script sends the command itself.
    template <class Answer, class... Body>
    static void enter(CommandOf<Answer(Body...)> event, const std::source_location& at) {
        listenings().push_back([event, feature = featureOf(at)](Commands& commands) {
            commands.addEvent(event, [command = &event, feature](const Body&... body) {
                bool isSentByScript = ScriptEvents::isTaken(*command, feature);
                if (!isSentByScript) Send(*command, body...);
            });
        });
    }

private:
    using Listening = std::function<void(Commands& commands)>;  // adds the listener of one event
    static std::vector<Listening>& listenings() {
        static std::vector<Listening> registered;
        return registered;
    }
};
