#pragma once
#include <source_location>
#include <string>
#include <string_view>
#include <type_traits>

// The log for developers. Log::warn("lost", 3) in line 120 of Bag::open() writes "[14:03:27][Bag:120][open]lost,3" to
// the console.
class Log {
public:
    // A value that is to be logged. It is converted to text only if the line is really written. Each call of a log
    // function converts its first argument to a Said, which also records the file and line of the call.
    class Said {
    public:
        template <class T>
        Said(const T& value,
             std::source_location at = std::source_location::current())  // NOLINT: any value may be said
            : at(at),
              value_(&value),
              append_([](std::string& to, const void* v) { write(to, *static_cast<const T*>(v)); }) {}
        void appendTo(std::string& text) const { append_(text, value_); }

        std::source_location at;

    private:
        template <class T> static void write(std::string& to, const T& value) {
            if constexpr (std::is_same_v<T, bool>) to += value ? "true" : "false";
            else if constexpr (std::is_enum_v<T>) number(to, static_cast<double>(value));
            else if constexpr (std::is_integral_v<T>) to += std::to_string(value);
            else if constexpr (std::is_floating_point_v<T>) number(to, value);
            else if constexpr (std::is_null_pointer_v<T>) return;
            else to += std::string_view(value);
        }
        static void number(std::string& to, double value);

        const void* value_;
        void (*append_)(std::string&, const void*);
    };
    enum Severity { Info, Warning, Error };

    static constexpr int LOG_LEVEL = 1;
    static inline int level = 1;  // log() writes nothing while this is below LOG_LEVEL. warn() and error() always write

    template <class... More> static void log(Said first, const More&... more) {
        if (level >= LOG_LEVEL) write(Info, first, more...);
    }
    template <class... More> static void warn(Said first, const More&... more) { write(Warning, first, more...); }
    template <class... More> static void error(Said first, const More&... more) { write(Error, first, more...); }
    // Writes the message and the call stack, to find out who calls a function.
    template <class... More> static void debug(Said first, const More&... more) { dump(message(first, more...)); }
    // Writes the message without time and place.
    static void alert(std::string_view message);

    // Returns the line for a message, with the time, the class and the method in front.
    static std::string getOut(std::string_view message, const std::source_location& at);
    // Returns the line for a message of a script, which has no line number. `method` is empty outside of a method.
    static std::string getOut(std::string_view message, std::string_view owner, std::string_view method);
    // Writes a line that getOut() has returned.
    static void put(Severity severity, const std::string& line);

    // Called with each line after it was written: `textField` shows it on the screen while the debug panel is open, and
    // `send` lets tests count warnings and errors.
    static inline void (*textField)(const std::string& line) = nullptr;
    static inline void (*send)(Severity, const std::string& line) = nullptr;

private:
    template <class... More> static std::string message(const Said& first, const More&... more) {
        std::string text;
        first.appendTo(text);
        ((text += ',', Said(more).appendTo(text)), ...);
        return text;
    }
    template <class... More> static void write(Severity severity, const Said& first, const More&... more) {
        put(severity, getOut(message(first, more...), first.at));
    }
    static void dump(const std::string& message);
};
