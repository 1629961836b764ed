#include "velm/HeXie.h"

#include "base/Log.h"
#include "velm/TS.h"

#define PCRE2_CODE_UNIT_WIDTH 8
#include <pcre2.h>

#include <memory>

namespace {

struct Freed {
    void operator()(pcre2_code* code) const { pcre2_code_free(code); }
};
struct Pair {
    std::unique_ptr<pcre2_code, Freed> pattern;
    std::string replacement;
};
std::vector<Pair> pairs;
bool traditional = false;

PCRE2_SPTR bytes(std::string_view text) { return reinterpret_cast<PCRE2_SPTR>(text.data()); }

std::string replace(const std::string& text, const Pair& pair) {
    constexpr uint32_t all = PCRE2_SUBSTITUTE_GLOBAL | PCRE2_SUBSTITUTE_LITERAL | PCRE2_SUBSTITUTE_OVERFLOW_LENGTH;
    std::string changed(text.size() + 100, '\0');
    for (int attempt = 0; attempt < 2; ++attempt) {
        size_t size = changed.size();
        int found = pcre2_substitute(pair.pattern.get(), bytes(text), text.size(), 0, all, nullptr, nullptr,
                                     bytes(pair.replacement), pair.replacement.size(),
                                     reinterpret_cast<PCRE2_UCHAR*>(changed.data()), &size);
        if (found == PCRE2_ERROR_NOMEMORY) {
            changed.resize(size);
            continue;
        }
        if (found <= 0) return text;  // nothing of it, or not UTF-8
        changed.resize(size);
        return changed;
    }
    return text;
}

}  // namespace

void HeXie::hexieArr(const std::vector<std::string>& list) {
    pairs.clear();
    for (size_t i = 0; i + 1 < list.size(); i += 2) {
        int error = 0;
        size_t at = 0;
        pcre2_code* code =
            pcre2_compile(bytes(list[i]), list[i].size(), PCRE2_CASELESS | PCRE2_UTF, &error, &at, nullptr);
        if (code) pairs.push_back({std::unique_ptr<pcre2_code, Freed>(code), list[i + 1]});
        else Log::warn("no pattern: " + list[i]);
    }
}

void HeXie::ts(bool on) { traditional = on; }

bool HeXie::active() { return traditional || !pairs.empty(); }

std::string HeXie::hexie(std::string_view text) {
    std::string changed(text);
    for (const Pair& pair : pairs) changed = replace(changed, pair);
    return traditional ? TS::st(changed) : changed;
}

void HeXie::clear() { pairs.clear(), traditional = false; }
