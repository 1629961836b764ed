#pragma once
#include "script/GenTree.h"
#include "script/Lex.h"

// Builds the tree of a script. Throws a ScriptError with the line and the word at which it isn't understood.
class ScriptParser {
public:
    // What is read belongs to this class: snippets may add to it.
    ScriptParser(const Lex& lex, GenTree& tree) : lex_(lex), tree_(&tree) {}

    // A whole text: a class, and further ones behind it, which go to its innerClasss.
    void classes();
    // Declarations and statements up to the end.
    std::shared_ptr<GNode> declares();

private:
    using Node = std::shared_ptr<GNode>;

    // Where it is.
    const Token& tok() const;
    bool is(TokenType type, std::string_view word = {}) const;
    bool isMark(std::string_view word) const { return is(TokenType::mark, word); }
    bool isKey(std::string_view word) const { return is(TokenType::keyword, word); }
    bool take(TokenType type, std::string_view word = {});
    bool takeMark(std::string_view word) { return take(TokenType::mark, word); }
    Token match(TokenType type, std::string_view word = {});
    void matchMark(std::string_view word) { match(TokenType::mark, word); }
    [[noreturn]] void fail() const;
    void failIfTooDeep() const { isTooDeep() ? fail() : void(); }
    Node make(GNodeType type, GNodes childs = {}, std::string word = {}) const;
    Node constant(ScriptValue value, std::string word) const;

    // Classes.
    void unit();
    void classBody();
    bool member(bool recorded);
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

    // Expressions, from the loosest to the closest.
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
    bool callsSuper_ = false;  // in the function that is being read
};
