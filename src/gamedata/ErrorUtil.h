#pragma once
#include "base/text.h"
#include "base/value.h"

// The text that goes with an id, or the id itself when there is none. The refusals of the server are texts as well, by
// their codes.
std::string language(std::string_view id);
std::string language(int32_t id);
// With the values in the places of "{0}", "{1}" and so on.
template <class... T> std::string language(int32_t id, const T&... values) {
    return fillIn(language(id), {Value(values).s()...});
}
// Some texts are lists with "," between their entries. Empty behind the last one.
std::string languageList(int32_t id, size_t index);

struct ErrorUtil {
    // Adds the texts of "config/error.dat": a line for each, the id and the text with "=" between them.
    static bool init(const std::string& bytes);

    static inline Value langs;
    static inline bool isLoaded = false;  // from then on a text that is missing is a mistake
};
