#pragma once
#include "script/registry.h"

#include <vector>

// Everything between entering the game and leaving it. When it ends, all of it is gone.
class Session {
public:
    Session();
    ~Session();

    // Makes all that lives by a Controller<>.
    void start();
    // The session's one of a controller, or what a script gives in its place.
    Owner& living(const Class& controller);

    // The session's one object of a class, made on first use.
    template <class T> T& get() {
        T* made = find<T>();
        return made ? *made : static_cast<T&>(get(classOf<T>));
    }
    // Nothing when nobody has asked for it yet.
    template <class T> T* find() const {
        static_cast<void>(isUsed<T>);
        static const size_t place = placeOf(classOf<T>);
        return static_cast<T*>(place < kept_.size() ? kept_[place].get() : nullptr);
    }
    // The same by a name that comes from data; nothing when no class has it.
    Owner* getInstanceScript(std::string_view name);
    bool hasInstanceScript(std::string_view name) const;

private:
    static size_t placeOf(const Class& wanted);
    Owner& get(const Class& wanted);

    std::vector<std::shared_ptr<Owner>> kept_;  // each class has its place
    std::vector<size_t> order_;                 // of their making
    std::vector<size_t> making_;
    bool isStarted_ = false, ending_ = false;
};

// The one that runs. Without one it throws.
Session& session();
bool hasSession();
template <class T> T& session() { return session().get<T>(); }
