#pragma once
#include "script/ScriptValue.h"

// What a script's text is made of.
enum class TokenType : uint8_t {
    ident,
    constant,   // a number, text, colour, true, false or null
    config,     // two names joined by "::", a constant of the configuration
    Assign,     // "=", "+=", ...
    MOP,        // arithmetic and bits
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
    size_t line = 0;  // counted from 0
};

// Reads a whole text at once. Throws a ScriptError that says where it can't go on.
class Lex {
public:
    // With `undot` a dot belongs to the name that it stands in.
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
