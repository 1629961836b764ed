#pragma once
#include "script/GenTree.h"
#include "script/Lex.h"

// Builds the syntax tree of a script from its tokens. Throws a ScriptError with the line and the word of a syntax
// error.
class ScriptParser {
public:
    // Declarations are added to the class `tree`, which may already have others.
    ScriptParser(const Lex& lex, GenTree& tree) : lex_(lex), tree_(&tree) {}

    // Parses a source file: a class, and any further classes behind it, which are added to its innerClasss.
    void classes();
    // Parses declarations and statements that stand in no class, and returns the statements. The declarations are added
    // to the class.
    std::shared_ptr<GNode> declares();

private:
    using Node = std::shared_ptr<GNode>;

    // The current token. At the end of the text it is an empty mark.
    const Token& tok() const;
    // Whether the current token is of this type and, unless `word` is empty, is this word.
    bool is(TokenType type, std::string_view word = {}) const;
    bool isMark(std::string_view word) const { return is(TokenType::mark, word); }
    bool isKey(std::string_view word) const { return is(TokenType::keyword, word); }
    // Skips the current token if it matches, and returns whether it did.
    bool take(TokenType type, std::string_view word = {});
    bool takeMark(std::string_view word) { return take(TokenType::mark, word); }
    // Skips the current token and returns it. Another token is a syntax error.
    Token match(TokenType type, std::string_view word = {});
    void matchMark(std::string_view word) { match(TokenType::mark, word); }
    [[noreturn]] void fail() const;
    void failIfTooDeep() const { isTooDeep() ? fail() : void(); }
    Node make(GNodeType type, GNodes childs = {}, std::string word = {}) const;
    Node constant(ScriptValue value, std::string word) const;

    // Classes.
    void unit();
    void classBody();
    void skipMetadata();
    void configuredMembers(bool isOn);
    bool member(bool isOn);
    void skipSemicolons();
    void skipModifiers();
    std::string dottedName();
    std::string type();
    std::string listClass();
    void import();
    bool isConfigOn();
    Node function();
    Node params();
    Node variable();
    Node assignment(Node target);

    // Statements.
    Node body();
    Node block();
    void statements(GNodes& to);
    Node statement();
    Node simpleStatement();
    Node ifElse();
    Node forLoop();
    Node forEach(GNodeType kind);
    bool isForIn() const;
    Node switchCase();
    Node tryCatch();
    Node returned();

    // Expressions. Each of the first functions parses operators that bind more tightly than those of the one before.
    Node exp();
    Node membersOf(Node value);
    Node logical();
    Node comparison();
    Node arithmetic(int priority = 1);
    Node operand();
    Node chain();
    Node newObject();
    Node newClass();
    Node regExp();
    GNodes arguments(std::string_view end);
    void steps(GNode& chain);

    const Lex& lex_;
    GenTree* tree_;
    size_t at_ = 0;
    bool callsSuper_ = false;  // whether the function that is being parsed calls super(...)
};
