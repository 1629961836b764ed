#pragma once

// A value that was sent with a command. The code that handles the answer can have the values of the command as
// parameters. They follow the fields of the answer, in the order in which they were sent:
//   reply(raiseOutfit, [this](int32_t level, Asked<int32_t> outfit) { ... });
// Sometimes the server sends a message with the number of an answer although it has received no command. Then there are
// no such values, and code with an Asked parameter isn't called.
template <class T> struct Asked {
    T value{};

    operator const T&() const { return value; }  // NOLINT: implicit, so that an Asked<T> can be used like a T
    const T* operator->() const { return &value; }
};

template <class T> constexpr bool isAsked = false;
template <class T> constexpr bool isAsked<Asked<T>> = true;

// A value that the client needs again when the answer arrives, but that the server doesn't need: for example the name
// of the window that has sent the command. It is the last argument of Send(), and isn't transmitted. The code that
// handles the answer gets it as an Asked, behind the values of the command:
//   con.Send(lookAtPlayer, id, Aside{view});
//   reply(lookAtPlayer, [](const LookedAt& seen, Asked<int64_t> id, Asked<std::string> view) { ... });
template <class T> struct Aside { T value; };
template <class T> Aside(T) -> Aside<T>;
