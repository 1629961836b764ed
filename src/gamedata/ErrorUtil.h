#pragma once
#include "base/text.h"
#include "base/value.h"

// The text with this id in the language table, or the id itself if there is none. The server's error codes are ids of
// texts as well.
std::string language(std::string_view id);
std::string language(int32_t id);
// The text with "{0}", "{1}" and so on replaced by the values.
template <class... T> std::string language(int32_t id, const T&... values) {
    return fillIn(language(id), {Value(values).s()...});
}
// Some texts are lists of words, separated by ",". This returns the word with this index, or "" if the list is too
// short.
std::string languageList(int32_t id, size_t index);

struct ErrorUtil {
    // Adds the texts of the file "config/error.dat", whose content is `bytes`. It has a line such as "10048=金币" for
    // each text. Returns false when the file contains no such line.
    static bool init(const std::string& bytes);

    static inline Value langs;            // the texts by their ids
    static inline bool isLoaded = false;  // the texts have been loaded, so each missing one is logged as a warning
};
