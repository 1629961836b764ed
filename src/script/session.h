#pragma once
#include "script/registry.h"

#include <vector>

// Owns all objects that exist from the moment when the player enters the game until he leaves it. The session's end
// deletes them.
class Session {
public:
    Session();
    ~Session();

    // Creates the objects of all Controller<> classes. A second call starts the existing objects again.
    void start();
    // Returns the session's object of a controller class, or the script's object that replaces it.
    Owner& living(const Class& controller);

    // Returns the session's one object of a class, and creates it on first use.
    template <class T> T& get() {
        T* made = find<T>();
        return made ? *made : static_cast<T&>(get(classOf<T>));
    }
    // Returns null if get() hasn't created the object yet.
    template <class T> T* find() const {
        static_cast<void>(isUsed<T>);
        static const size_t place = placeOf(classOf<T>);
        return static_cast<T*>(place < objects_.size() ? objects_[place].get() : nullptr);
    }
    // Returns the session's one object of the class `name`, for names that come from scripts or tables. A script's
    // class of this name goes before the game's own. Returns null if there is neither.
    Owner* getInstanceScript(std::string_view name);
    bool hasInstanceScript(std::string_view name) const;

private:
    // The index of a class in objects_. It is the same in all sessions.
    static size_t placeOf(const Class& wanted);
    Owner& get(const Class& wanted);
    Owner& create(const Class& wanted, size_t place);

    std::vector<std::shared_ptr<Owner>> objects_;  // by placeOf(); null for classes that haven't been used yet
    std::vector<size_t> order_;                    // the places of the objects in the order of their creation
    std::vector<size_t> making_;                   // the places of the objects that are being created now
    bool isStarted_ = false, ending_ = false;
};

// The current session. Throws an exception if the player isn't in the game.
Session& session();
bool hasSession();
template <class T> T& session() { return session().get<T>(); }
