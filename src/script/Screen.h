#pragma once
#include "script/session.h"

#include <stdexcept>

struct ScreenName {
    std::string_view name;
    bool (*fits)(Owner* made);
};
// All that files ask of each other.
std::span<const ScreenName> screens();
void enterScreen(const ScreenName& entered);

// A screen of another file, by the name of its class:
//   const Screen<Dialog> useAll("BagUseAll");
// A name that nobody has is an error. Each enters itself, and one test asks for all of them.
template <class T> class Screen {
public:
    Screen(const char* name) : name_(name) {
        enterScreen({name, [](Owner* made) { return dynamic_cast<T*>(made) != nullptr; }});
    }

    // The one that the whole session shares.
    T& shared() const { return *seen(session().getInstanceScript(name_)); }
    // The same; nothing when nobody has asked for it yet.
    T* made() const { return session().hasInstanceScript(name_) ? &shared() : nullptr; }
    // A new one each time.
    std::shared_ptr<T> fresh() const {
        auto made = runScript(name_);
        return {made, seen(made.get())};
    }

private:
    T* seen(Owner* made) const {
        if (auto* screen = dynamic_cast<T*>(made)) return screen;
        throw std::logic_error("no such screen: " + std::string(name_));
    }
    std::string_view name_;
};
