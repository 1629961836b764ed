#include "script/Script.h"
#include "script/ScriptParser.h"

// The part of ScriptParser that parses expressions.

namespace {

// Operators with a higher priority are calculated first.
int priorityOf(std::string_view word) {
    static const std::map<std::string_view, int> priorities = {{"*", 6}, {"/", 6},  {"%", 6},  {"+", 5},
                                                               {"-", 5}, {"<<", 4}, {">>", 4}, {">>>", 4},
                                                               {"&", 3}, {"^", 2},  {"|", 1}};
    return priorities.at(word);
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

// Parses the members behind an expression, as in (a + b).toString(). Without any it returns `value` itself.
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

// Parses a calculation with operators of at least this priority. Operators of equal priority are grouped from the left:
// a - b - c is (a - b) - c.
ScriptParser::Node ScriptParser::arithmetic(int priority) {
    Node left = operand();
    while (is(TokenType::MOP) && priorityOf(tok().word) >= priority) {
        std::string word = lex_.words[at_++].word;
        Node right = arithmetic(priorityOf(word) + 1);
        left = make(GNodeType::MOP, {left, right}, word);
    }
    return left;
}

// Parses a single value, with the signs before it and the members behind it.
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

// Parses a name with the members, indexes and calls behind it.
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

// Parses the calls, indexes and members behind the first part of a chain, and adds them to `chain`.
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

// Parses expressions with commas between them up to and including the mark `end`. The result is a list with one EXPS
// node, or an empty list if there are no expressions.
GNodes ScriptParser::arguments(std::string_view end) {
    if (takeMark(end)) return {};
    Node all = make(GNodeType::EXPS);
    do all->childs.push_back(exp());
    while (takeMark(","));
    matchMark(end);
    return {all};
}

// Parses an object such as {name: "Anna", level: 5}. A member without a value is an empty text.
ScriptParser::Node ScriptParser::newObject() {
    Node all = make(GNodeType::newObject);
    matchMark("{");
    if (takeMark("}")) return all;
    takeMark(",");  // a comma before the first member is ignored
    do {
        all->childs.push_back(make(GNodeType::VarID, {}, match(TokenType::ident).word));
        matchMark(":");
        all->childs.push_back(isMark(",") || isMark("}") ? constant("", "") : exp());
    } while (takeMark(","));
    matchMark("}");
    return all;
}

// Parses a type such as "Vector.<int>" and returns its class. All lists that don't contain numbers share one class.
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

// Parses a regular expression behind its first slash, such as /abc/g. It can only consist of one name. Others are
// created with `new RegExp("...")`, and this one is converted into the same.
ScriptParser::Node ScriptParser::regExp() {
    std::string pattern = match(TokenType::ident).word;
    Node args = make(GNodeType::EXPS, {constant(pattern, pattern)});
    match(TokenType::MOP, "/");
    bool hasFlags = is(TokenType::ident);
    if (hasFlags) {
        args->childs.push_back(constant(tok().word, tok().word));
        ++at_;
    }
    return make(GNodeType::newClass, {make(GNodeType::VarID, {}, "RegExp"), args});
}
