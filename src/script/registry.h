#pragma once
#include "base/owner.h"

#include <source_location>
#include <span>
#include <type_traits>

class Node3D;

const Class* findClass(std::string_view name);
// A new object each time; nothing when no class has this name. A script's class goes before the compiled one.
std::shared_ptr<Owner> runScript(std::string_view name);
// The same for code that knows the class: only a script that extends it goes before.
std::shared_ptr<Owner> makeObject(const Class& wanted);
template <class T> std::shared_ptr<T> makeObject() {
    static_cast<void>(isUsed<T>);
    return std::static_pointer_cast<T>(makeObject(classOf<T>));
}

// What opens under a key. Most windows stand for the whole screen: the world takes no taps, and the main screen steps
// back. A few stand beside it.
enum PanelPlace { BeforeTheWorld, BesideTheWorld };
struct PanelKey {
    std::string_view key;
    Class view;
    PanelPlace place;
};
std::span<const PanelKey> panels();
const PanelKey* findPanel(std::string_view key);

// What each session makes when it starts.
std::span<const Class> controllers();

void enterClass(const Class& entered);
void enterPanel(const PanelKey& entered);
void enterController(const Class& entered, const std::source_location& at);

// The folder of a feature, such as "social/mail/"; nothing for what they all share.
std::string_view featureOf(const std::source_location& at);

// Stands at the end of a view's own file: that is all it takes to be found.
template <class First, class... Rest> struct Registered {
    static_assert((std::is_convertible_v<First*, Node3D*> && ... && std::is_convertible_v<Rest*, Node3D*>),
                  "only what can be seen is made by its name: a controller lives by Controller<>");

    Registered() {
        enterClass(classOf<First>);
        (enterClass(classOf<Rest>), ...);
    }
    // The first class is also the panel that opens under this key.
    explicit Registered(std::string_view key, PanelPlace place = BeforeTheWorld) : Registered() {
        enterPanel({key, classOf<First>, place});
    }
};

// Stands at the end of a class's own file, and it lives from the session's start to its end: it hears and answers
// whether or not a screen has been looked at. What only others ask for, by session<T>(), needs no such line.
template <class T> struct Controller {
    Controller(const std::source_location& at = std::source_location::current()) { enterController(classOf<T>, at); }
};
