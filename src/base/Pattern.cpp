#include "base/Pattern.h"

#include "base/Log.h"

#define PCRE2_CODE_UNIT_WIDTH 8
#include <pcre2.h>

namespace {

// The number of steps after which a search gives up, so that a badly written expression can't freeze the game.
constexpr uint32_t mostSteps = 100'000;

// True for an expression with "++", "*+" or "?+". Such an expression is rejected as invalid. PCRE2 would accept it, and
// find "C" and "CC" with "C++".
bool hasPossessiveRepeat(std::string_view source) {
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
    explicit Compiled(pcre2_code* code) : code(code), match(pcre2_match_data_create_from_pattern(code, nullptr)) {}
    ~Compiled() {
        pcre2_match_data_free(match);
        pcre2_code_free(code);
    }
    pcre2_code* code;
    pcre2_match_data* match;
};

Pattern::Pattern(std::string_view source, bool anyCase) {
    uint32_t options = PCRE2_UTF | PCRE2_MULTILINE | PCRE2_ALT_BSUX;
    if (anyCase) options |= PCRE2_CASELESS;
    int error = 0;
    size_t errorPlace = 0;
    pcre2_code* code = nullptr;
    if (!hasPossessiveRepeat(source))
        code = pcre2_compile(bytes(source), source.size(), options, &error, &errorPlace, nullptr);
    if (code) compiled_ = std::make_unique<Compiled>(code);
    else Log::warn("no pattern: " + std::string(source));
}
Pattern::Pattern(Pattern&&) noexcept = default;
Pattern::~Pattern() = default;

Pattern::Place Pattern::find(std::string_view text, size_t at) const {
    if (!compiled_) return {nowhere, nowhere};
    // The library checks the whole text for valid UTF-8 in each search. A search that continues behind an earlier match
    // skips the check, or replacing many matches in a long text would take minutes.
    uint32_t options = PCRE2_NOTEMPTY;
    if (at > 0) options |= PCRE2_NO_UTF_CHECK;
    int result = pcre2_match(compiled_->code, bytes(text), text.size(), at, options, compiled_->match, limits());
    if (result <= 0) return {nowhere, nowhere};
    const size_t* place = pcre2_get_ovector_pointer(compiled_->match);
    return {place[0], place[1]};
}
