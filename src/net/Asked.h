#pragma once

// What an answer answers. A listener takes it behind the answer's own fields, in the order in which it was sent:
//   reply(500353, [this](const Raised& now, Asked<int32_t> part) { ... });
// What the server says by itself under an answer's number answers nothing, and doesn't reach such a listener.
template <class T> struct Asked {
    T value{};

    operator const T&() const { return value; }  // NOLINT: it is used as what it is
    const T* operator->() const { return &value; }
};

template <class T> constexpr bool isAsked = false;
template <class T> constexpr bool isAsked<Asked<T>> = true;
