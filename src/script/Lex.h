#pragma once
#include "script/ScriptValue.h"

// The kinds of tokens in a script's source text.
enum class TokenType : uint8_t {
    ident,
    constant,   // a number, text, colour, true, false or null
    config,     // two names joined by "::", which switch code on or off for a configuration
    Assign,     // "=", "+=", ...
    MOP,        // arithmetic and bit operators
    LOP,        // "&&", "||"
    COP,        // comparisons, "is", "as", "in", "instanceof"
    INCREMENT,  // "++", "--"
    LOPNot,     // "!"
    keyword,
    mark  // one of {}()[].,;:?
};

struct Token {
    TokenType type;
    std::string word;
    ScriptValue value;
    size_t line = 0;  // countedList from 0
};

// Splits a script's source text into tokens. The constructor reads the whole text, and throws a ScriptError with the
// position if it finds something that isn't a token.
class Lex {
public:
    // With `undot` a name may contain dots, so that "a.b" is one token.
    explicit Lex(std::string_view text, bool undot = false);

    std::vector<Token> words;
    std::vector<std::shared_ptr<const std::string>> lines;

private:
    void skipBlanks();
    Token readToken();
    Token readNumber();
    Token readName();
    Token readText(char quote);
    bool endsType() const;
    Token readColour(size_t prefix);
    void joinConfig();
    [[noreturn]] void fail(const std::string& why) const;

    std::string text_;
    size_t at_ = 0;
    size_t line_ = 0;
    bool undot_;
};
