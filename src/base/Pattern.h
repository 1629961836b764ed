#pragma once
#include <memory>
#include <string>
#include <string_view>

// A regular expression from the configuration, a list of words or a script.
class Pattern {
public:
    // Compiles the regular expression `source`. With `anyCase` upper and lower case letters count as equal. If the
    // expression is invalid, a warning is logged and the pattern matches nothing.
    explicit Pattern(std::string_view source, bool anyCase = true);
    Pattern(Pattern&&) noexcept;
    ~Pattern();

    bool isIn(std::string_view text) const { return find(text, 0).to != nowhere; }
    // Returns the text with each match replaced by what `change` returns for it. Without `all` only the first match is
    // replaced.
    template <class F> std::string replace(std::string_view text, F change, bool all = true) const {
        std::string changed;
        size_t copied = 0;  // how far `text` is already in `changed`
        for (Place match = find(text, 0); match.to != nowhere; match = find(text, match.to)) {
            changed += text.substr(copied, match.from - copied);
            changed += change(text.substr(match.from, match.to - match.from));
            copied = match.to;
            if (!all) break;
        }
        return changed += text.substr(copied);
    }

    static constexpr size_t nowhere = std::string_view::npos;
    struct Place {
        size_t from, to;
    };
    // Returns the first match that begins at the index `at` or behind it, as the indices of its beginning and its end.
    // Matches without characters are skipped. If there is no match, both indices are `nowhere`.
    Place find(std::string_view text, size_t at) const;

private:
    struct Compiled;
    std::unique_ptr<Compiled> compiled_;
};
