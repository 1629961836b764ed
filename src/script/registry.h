#pragma once
#include "base/owner.h"

#include <source_location>
#include <span>
#include <type_traits>

class Node3D;

// Returns the game's class of this name, or null if there is none.
const Class* findClass(std::string_view name);
// Creates an object of the class `name`. If a package has a script's class of this name, that class is used instead of
// the game's own. Returns null if there is neither.
std::shared_ptr<Owner> runScript(std::string_view name);
// Creates an object of the class `wanted`. If a script's class extends it, the object is one of the script's class. A
// script's class that only has the same name isn't used, because the caller needs an object of exactly this C++ class.
std::shared_ptr<Owner> makeObject(const Class& wanted);
template <class T> std::shared_ptr<T> makeObject() {
    static_cast<void>(isUsed<T>);
    return std::static_pointer_cast<T>(makeObject(classOf<T>));
}

// Whether a window covers the world or stands beside it. While a window of the first kind is open, the world takes no
// taps and the main screen is hidden.
enum PanelPlace { BeforeTheWorld, BesideTheWorld };
// A window that UIopenManager opens by a key.
struct PanelKey {
    std::string_view key;
    Class view;
    PanelPlace place;
};
std::span<const PanelKey> panels();
const PanelKey* findPanel(std::string_view key);

// The classes of which each session creates one object at its start.
std::span<const Class> controllers();

void enterClass(const Class& entered);
void enterPanel(const PanelKey& entered);
void enterController(const Class& entered, const std::source_location& at);

// Returns the folder of the feature to which a source file belongs, such as "social/mail/". Empty if the file belongs
// to no feature.
std::string_view featureOf(const std::source_location& at);

// Registers classes of windows and other visible parts by their names, for layouts, scripts and runScript(). A constant
// of this type stands at the end of the file that defines the classes.
template <class First, class... Rest> struct Registered {
    static_assert((std::is_convertible_v<First*, Node3D*> && ... && std::is_convertible_v<Rest*, Node3D*>),
                  "only visible classes can be Registered; use Controller<> for a controller");

    Registered() {
        enterClass(classOf<First>);
        (enterClass(classOf<Rest>), ...);
    }
    // Registers all the classes, and the first one also as the window that UIopenManager opens by the key `key`.
    explicit Registered(std::string_view key, PanelPlace place = BeforeTheWorld) : Registered() {
        enterPanel({key, classOf<First>, place});
    }
};

// Makes each session create an object of the class T at its start and keep it until its end. So the object gets events
// and the server's messages all the time, even if the player opens no window. A constant of this type stands at the end
// of the file that defines T. Classes that are only used through session<T>() don't need it, because the session
// creates those on first use.
template <class T> struct Controller {
    Controller(const std::source_location& at = std::source_location::current()) { enterController(classOf<T>, at); }
};
