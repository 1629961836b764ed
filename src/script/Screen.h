#pragma once
#include "script/session.h"

#include <stdexcept>

struct ScreenName {
    std::string_view name;
    bool (*fits)(Owner* made);
};
// All names that a Screen uses, for the test that checks whether their classes exist.
std::span<const ScreenName> screens();
void enterScreen(const ScreenName& entered);

// Gives access to a screen whose class is defined in another file and has no header, by the name of that class. T is a
// base class that both files know:
//   const Screen<Dialog> useAll("BagUseAll");
// Using a Screen throws an exception if no class has this name, or if the class isn't derived from T.
template <class T> class Screen {
public:
    Screen(const char* name) : name_(name) {
        enterScreen({name, [](Owner* made) { return dynamic_cast<T*>(made) != nullptr; }});
    }

    // Returns the session's one object of the class, and creates it on first use.
    T& shared() const { return *checked(session().getInstanceScript(name_)); }
    // Returns the session's one object of the class, or null if shared() hasn't created it yet.
    T* made() const { return session().hasInstanceScript(name_) ? &shared() : nullptr; }
    // Returns a new object each time.
    std::shared_ptr<T> fresh() const {
        auto made = runScript(name_);
        return {made, checked(made.get())};
    }

private:
    T* checked(Owner* made) const {
        if (auto* screen = dynamic_cast<T*>(made)) return screen;
        throw std::logic_error("no such screen: " + std::string(name_));
    }
    std::string_view name_;
};
