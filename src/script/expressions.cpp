#include "script/Script.h"
#include "script/ScriptParser.h"

// Expressions of the parser.

namespace {

int priorityOf(std::string_view word) {
    static const std::map<std::string_view, int> prioritys = {{"*", 6}, {"/", 6},  {"%", 6},  {"+", 5},
                                                              {"-", 5}, {"<<", 4}, {">>", 4}, {">>>", 4},
                                                              {"&", 3}, {"^", 2},  {"|", 1}};
    return prioritys.at(word);
}

}  // namespace

ScriptParser::Node ScriptParser::exp() {
    failIfTooDeep();
    Node value = logical();
    if (takeMark("?")) {
        Node yes = logical();
        matchMark(":");
        value = make(GNodeType::threeStm, {value, yes, logical()});
    }
    return membersOf(std::move(value));
}

// What stands behind it may lead on, as in (a + b).toString().
ScriptParser::Node ScriptParser::membersOf(Node value) {
    if (!isMark(".")) return value;
    Node chain = make(GNodeType::IDENT, {std::move(value)});
    steps(*chain);
    return chain;
}

ScriptParser::Node ScriptParser::logical() {
    if (takeMark("[")) return make(GNodeType::newArray, arguments("]"));
    if (isMark("{")) return newObject();
    Node left = comparison();
    if (!is(TokenType::LOP)) return left;
    std::string word = lex_.words[at_++].word;
    return make(GNodeType::LOP, {left, exp()}, word);
}

ScriptParser::Node ScriptParser::comparison() {
    failIfTooDeep();
    Node left = arithmetic();
    if (!is(TokenType::COP)) return left;
    std::string word = lex_.words[at_++].word;
    return make(GNodeType::COP, {left, comparison()}, word);
}

// Operators of this priority and of higher ones; equal ones group from the left.
ScriptParser::Node ScriptParser::arithmetic(int priority) {
    Node left = operand();
    while (is(TokenType::MOP) && priorityOf(tok().word) >= priority) {
        std::string word = lex_.words[at_++].word;
        Node right = arithmetic(priorityOf(word) + 1);
        left = make(GNodeType::MOP, {left, right}, word);
    }
    return left;
}

ScriptParser::Node ScriptParser::operand() {
    failIfTooDeep();
    if (is(TokenType::config)) {
        std::string word = lex_.words[at_++].word;
        return constant(Script::globalAPI[word], word);
    }
    if (is(TokenType::constant)) {
        const Token& token = lex_.words[at_++];
        return membersOf(constant(token.value, token.word));
    }
    if (takeMark("(")) {
        Node inner = exp();
        matchMark(")");
        return membersOf(std::move(inner));
    }
    if (isKey("new")) return membersOf(newClass());
    if (is(TokenType::ident)) {
        Node path = chain();
        if (!is(TokenType::INCREMENT)) return path;
        return make(GNodeType::INCREMENT, {path}, lex_.words[at_++].word);
    }
    if (take(TokenType::LOPNot)) return make(GNodeType::LOPNot, {operand()}, "!");
    if (take(TokenType::MOP, "-")) return make(GNodeType::Nagtive, {operand()}, "-");
    if (take(TokenType::MOP, "/")) return membersOf(regExp());
    std::string word = match(TokenType::INCREMENT).word;
    return make(GNodeType::PREINCREMENT, {operand()}, word);
}

ScriptParser::Node ScriptParser::chain() {
    Node head = make(GNodeType::VarID, {}, match(TokenType::ident).word);
    if (head->word == "super" && isMark("(")) callsSuper_ = true;
    if (head->word == "Vector" && isMark(".")) {
        --at_;
        head->word = listClass();
    }
    Node path = make(GNodeType::IDENT, {head});
    steps(*path);
    return path;
}

void ScriptParser::steps(GNode& chain) {
    while (true) {
        if (takeMark("(")) chain.childs.push_back(make(GNodeType::FunCall, arguments(")")));
        else if (takeMark("[")) {
            chain.childs.push_back(make(GNodeType::Index, {exp()}));
            matchMark("]");
        } else if (takeMark(".")) {
            chain.childs.push_back(make(GNodeType::VarID, {}, match(TokenType::ident).word));
        } else return;
    }
}

// Expressions up to this mark, which is taken as well: one EXPS, or nothing.
GNodes ScriptParser::arguments(std::string_view end) {
    if (takeMark(end)) return {};
    Node all = make(GNodeType::EXPS);
    do all->childs.push_back(exp());
    while (takeMark(","));
    matchMark(end);
    return {all};
}

ScriptParser::Node ScriptParser::newObject() {
    Node all = make(GNodeType::newObject);
    matchMark("{");
    if (takeMark("}")) return all;
    takeMark(",");  // one in front is let pass
    do {
        all->childs.push_back(make(GNodeType::VarID, {}, match(TokenType::ident).word));
        matchMark(":");
        all->childs.push_back(isMark(",") || isMark("}") ? constant("", "") : exp());
    } while (takeMark(","));
    matchMark("}");
    return all;
}

// Lists of numbers have a class of their own, and all others one for all.
std::string ScriptParser::listClass() {
    std::string name = type();
    bool isOfNumbers = name == "Vector.<int>" || name == "Vector.<uint>" || name == "Vector.<Number>";
    return isOfNumbers ? name : "Vector.<Object>";
}

ScriptParser::Node ScriptParser::newClass() {
    match(TokenType::keyword, "new");
    Node made = make(GNodeType::newClass, {make(GNodeType::VarID)}, "new");
    bool isList = at_ + 2 < lex_.words.size() && lex_.words[at_ + 2].word == "<";
    made->childs[0]->word = isList ? listClass() : dottedName();
    if (takeMark("(")) std::ranges::move(arguments(")"), std::back_inserter(made->childs));
    return made;
}

// A pattern is one name between slashes.
ScriptParser::Node ScriptParser::regExp() {
    std::string pattern = match(TokenType::ident).word;
    Node given = make(GNodeType::EXPS, {constant(pattern, pattern)});
    match(TokenType::MOP, "/");
    if (is(TokenType::ident)) {
        given->childs.push_back(constant(tok().word, tok().word));
        ++at_;
    }
    return make(GNodeType::newClass, {make(GNodeType::VarID, {}, "RegExp"), given});
}
