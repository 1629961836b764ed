#pragma once

// What an answer answers. A listener takes it behind the answer's own fields, in the order in which it was sent:
//   reply(raiseOutfit, [this](int32_t level, Asked<int32_t> outfit) { ... });
// What the server says by itself under an answer's number answers nothing, and doesn't reach such a listener.
template <class T> struct Asked {
    T value{};

    operator const T&() const { return value; }  // NOLINT: it is used as what it is
    const T* operator->() const { return &value; }
};

template <class T> constexpr bool isAsked = false;
template <class T> constexpr bool isAsked<Asked<T>> = true;

// What the asker wants to know again when the answer comes, and the server needn't: such as the screen that has asked.
// It isn't sent, stands last, and is taken like all else that was asked:
//   con.Send(lookAtPlayer, id, Aside{view});
//   reply(lookAtPlayer, [](const LookedAt& seen, Asked<int64_t> id, Asked<std::string> view) { ... });
template <class T> struct Aside { T value; };
template <class T> Aside(T) -> Aside<T>;
