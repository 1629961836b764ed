#include "base/Pattern.h"

#include "base/Log.h"

#define PCRE2_CODE_UNIT_WIDTH 8
#include <pcre2.h>

namespace {

constexpr uint32_t mostSteps = 100'000;  // a pattern that needs more for a line of text would hold up the game

// "C++" is no pattern, though this library would take it for "C+".
bool repeatsTwice(std::string_view source) {
    bool inBrackets = false;
    for (size_t i = 0; i + 1 < source.size(); ++i) {
        char c = source[i];
        if (c == '\\') ++i;
        else if (inBrackets || c == '[') inBrackets = c != ']';
        else if ((c == '*' || c == '+' || c == '?') && source[i + 1] == '+') return true;
    }
    return false;
}

PCRE2_SPTR bytes(std::string_view text) { return reinterpret_cast<PCRE2_SPTR>(text.data()); }

pcre2_match_context* limits() {
    static pcre2_match_context* context = [] {
        auto* made = pcre2_match_context_create(nullptr);
        pcre2_set_match_limit(made, mostSteps);
        return made;
    }();
    return context;
}

}  // namespace

struct Pattern::Compiled {
    explicit Compiled(pcre2_code* code) : code(code), found(pcre2_match_data_create_from_pattern(code, nullptr)) {}
    ~Compiled() {
        pcre2_match_data_free(found);
        pcre2_code_free(code);
    }
    pcre2_code* code;
    pcre2_match_data* found;
};

Pattern::Pattern(std::string_view source, bool anyCase) {
    uint32_t options = PCRE2_UTF | PCRE2_MULTILINE | PCRE2_ALT_BSUX | (anyCase ? PCRE2_CASELESS : 0);
    int error = 0;
    size_t at = 0;
    pcre2_code* code =
        repeatsTwice(source) ? nullptr : pcre2_compile(bytes(source), source.size(), options, &error, &at, nullptr);
    if (code) compiled_ = std::make_unique<Compiled>(code);
    else Log::warn("no pattern: " + std::string(source));
}
Pattern::Pattern(Pattern&&) noexcept = default;
Pattern::~Pattern() = default;

Pattern::Place Pattern::find(std::string_view text, size_t at) const {
    // Whoever goes on behind the first place knows that it is a text: to look at all of it each time would take
    // minutes.
    uint32_t options = PCRE2_NOTEMPTY | (at ? PCRE2_NO_UTF_CHECK : 0);
    bool isFound = compiled_ &&
                   pcre2_match(compiled_->code, bytes(text), text.size(), at, options, compiled_->found, limits()) > 0;
    if (!isFound) return {nowhere, nowhere};
    const size_t* place = pcre2_get_ovector_pointer(compiled_->found);
    return {place[0], place[1]};
}
