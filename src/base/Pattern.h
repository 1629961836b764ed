#pragma once
#include <memory>
#include <string>
#include <string_view>

// A regular expression from the configuration, a list of words or a script.
class Pattern {
public:
    // One that can't be read is reported and finds nothing.
    explicit Pattern(std::string_view source, bool anyCase = true);
    Pattern(Pattern&&) noexcept;
    ~Pattern();

    bool isIn(std::string_view text) const { return find(text, 0).to != nowhere; }
    // `change` makes of each text that is found what takes its place.
    template <class F> std::string replace(std::string_view text, F change, bool all = true) const {
        std::string changed;
        size_t at = 0;
        for (Place found = find(text, 0); found.to != nowhere && (all || !at); found = find(text, found.to)) {
            changed += text.substr(at, found.from - at);
            changed += change(text.substr(found.from, found.to - found.from));
            at = found.to;
        }
        return changed += text.substr(at);
    }

    static constexpr size_t nowhere = std::string_view::npos;
    struct Place {
        size_t from, to;
    };
    // The first place from `at` on that isn't empty.
    Place find(std::string_view text, size_t at) const;

private:
    struct Compiled;
    std::unique_ptr<Compiled> compiled_;
};
