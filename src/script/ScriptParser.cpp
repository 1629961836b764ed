#include "script/ScriptParser.h"

#include "script/Script.h"

#include <set>

const Token& ScriptParser::tok() const {
    static const Token end{TokenType::mark, "", {}};
    return at_ < lex_.words.size() ? lex_.words[at_] : end;
}

bool ScriptParser::is(TokenType type, std::string_view word) const {
    return at_ < lex_.words.size() && tok().type == type && (word.empty() || tok().word == word);
}

bool ScriptParser::take(TokenType type, std::string_view word) {
    bool isThere = is(type, word);
    at_ += isThere;
    return isThere;
}

Token ScriptParser::match(TokenType type, std::string_view word) {
    if (!is(type, word)) fail();
    return lex_.words[at_++];
}

void ScriptParser::fail() const {
    size_t line = at_ < lex_.words.size() ? tok().line : lex_.words.empty() ? 0 : lex_.words.back().line;
    throw ScriptError(tree_->name + "语法错误>行号:" + std::to_string(line) + "," + *lex_.lines.at(line) + "，单词：" +
                      tok().word);
}

ScriptParser::Node ScriptParser::make(GNodeType type, GNodes childs, std::string word) const {
    auto node = std::make_shared<GNode>(GNode{type, std::move(word)});
    node->childs = std::move(childs);
    return node;
}

ScriptParser::Node ScriptParser::constant(ScriptValue value, std::string word) const {
    Node node = make(GNodeType::ConstID, {}, std::move(word));
    node->value = std::move(value);
    return node;
}

void ScriptParser::skipSemicolons() {
    while (takeMark(";")) {}
}

// Skips words such as "public". They have no effect, because the access to members isn't checked.
void ScriptParser::skipModifiers() {
    constexpr std::string_view modifiers[] = {"public", "private", "protected", "dynamic", "override"};
    while (std::ranges::find(modifiers, tok().word) != std::end(modifiers)) ++at_;
}

void ScriptParser::classes() {
    unit();
    GenTree* first = tree_;
    while (at_ < lex_.words.size()) {
        auto further = std::make_shared<GenTree>();
        tree_ = further.get();
        unit();
        first->innerClasss.push_back(std::move(further));
    }
    tree_ = first;
    // All classes behind the first one can use the imports of each other.
    std::set<std::string> imports;
    for (const auto& further : first->innerClasss) imports.insert(further->imports.begin(), further->imports.end());
    for (const auto& further : first->innerClasss) {
        further->imports.clear();
        for (const std::string& name : imports) further->import(name);
    }
}

void ScriptParser::unit() {
    if (!take(TokenType::keyword, "package")) return classBody();
    if (!isMark("{")) tree_->Package = dottedName();
    matchMark("{");
    classBody();
    matchMark("}");
}

std::string ScriptParser::dottedName() {
    std::string name = match(TokenType::ident).word;
    while (takeMark(".")) name += "." + lex_.words.at(std::min(at_++, lex_.words.size() - 1)).word;
    return name;
}

void ScriptParser::classBody() {
    while (isKey("import")) import();
    skipMetadata();
    skipModifiers();
    match(TokenType::keyword, "class");
    tree_->name = match(TokenType::ident).word;
    if (take(TokenType::keyword, "extends")) tree_->baseClass = match(TokenType::ident).word;
    if (take(TokenType::keyword, "implements")) {
        do match(TokenType::ident);
        while (takeMark(","));
    }
    matchMark("{");
    while (!takeMark("}")) {
        bool isOn = true;
        if (is(TokenType::config)) {
            isOn = isConfigOn();
            if (takeMark("{")) {
                configuredMembers(isOn);
                continue;
            }
        }
        if (!member(isOn)) fail();
    }
}

// Skips "[...]" before a class, which is only meant for tools.
void ScriptParser::skipMetadata() {
    if (!takeMark("[")) return;
    while (!takeMark("]")) {
        if (at_ >= lex_.words.size()) fail();
        ++at_;
    }
}

// Parses the members in a block that is switched on or off by a constant of the configuration. Further constants within
// the block can switch off all members behind them.
void ScriptParser::configuredMembers(bool isOn) {
    while (!takeMark("}")) {
        while (is(TokenType::config)) isOn = isConfigOn() && isOn;
        if (isMark("{")) block();  // a block that belongs to no function never runs, so it is dropped
        else if (!member(isOn)) fail();
    }
}

bool ScriptParser::isConfigOn() {
    auto known = Script::globalAPI.find(match(TokenType::config).word);
    return known != Script::globalAPI.end() && known->second.truthy();
}

// Parses an import, a variable or a function of a class. Returns false if the current token begins none of these. With
// `isOn` false the member is switched off by the configuration: it is parsed, but not added to the class.
bool ScriptParser::member(bool isOn) {
    if (isKey("import")) {
        import();
        return true;
    }
    skipModifiers();
    bool isStatic = take(TokenType::keyword, "static");
    skipModifiers();
    if (!isKey("var") && !isKey("function")) return false;
    bool isFunction = isKey("function");
    // In "function get name()" the words behind "function" are "get" and a name.
    const std::string& accessor = lex_.words[std::min(at_ + 1, lex_.words.size() - 1)].word;
    bool isFollowedByName = at_ + 2 < lex_.words.size() && lex_.words[at_ + 2].type == TokenType::ident;
    bool isAccessor = isFunction && isFollowedByName && !isStatic;

    Node node = isFunction ? function() : variable();
    node->istatic = isStatic;
    if (!isOn) return true;
    if (!isFunction) tree_->fields.set(std::move(node));
    else if (isAccessor && accessor == "get") tree_->gets.set(std::move(node));
    else if (isAccessor && accessor == "set") tree_->sets.set(std::move(node));
    else tree_->motheds.set(std::move(node));
    return true;
}

void ScriptParser::import() {
    match(TokenType::keyword, "import");
    tree_->import(dottedName());
    skipSemicolons();
}

// Parses a type, which is one word or a list such as "Vector.<int>".
std::string ScriptParser::type() {
    if (at_ >= lex_.words.size()) fail();
    std::string word = lex_.words[at_++].word;
    if (!isMark(".") || at_ + 1 >= lex_.words.size() || lex_.words[at_ + 1].word != "<") return word;
    at_ += 2;
    word = "Vector.<" + match(TokenType::ident).word + ">";
    take(TokenType::COP, ">");
    return word;
}

// Parses a function, a getter or a setter.
ScriptParser::Node ScriptParser::function() {
    match(TokenType::keyword, "function");
    bool isFollowedByName = at_ + 1 < lex_.words.size() && lex_.words[at_ + 1].type == TokenType::ident;
    bool isAccessor = (tok().word == "get" || tok().word == "set") && isFollowedByName;
    if (isAccessor) ++at_;
    Node node = make(GNodeType::FunDecl, {}, match(TokenType::ident).word);
    node->vartype = "void";
    matchMark("(");
    node->childs.push_back(params());
    matchMark(")");
    if (takeMark(":")) node->vartype = type();
    callsSuper_ = false;
    node->childs.push_back(body());
    if (node->word == tree_->name) tree_->callSuper = callsSuper_;
    return node;
}

ScriptParser::Node ScriptParser::params() {
    Node all = make(GNodeType::Params);
    if (isMark(")")) return all;
    do {
        Node param = make(GNodeType::VarID, {}, match(TokenType::ident).word);
        if (takeMark(":")) param->vartype = type();
        if (take(TokenType::Assign)) param->childs.push_back(exp());
        all->childs.push_back(std::move(param));
    } while (takeMark(","));
    return all;
}

ScriptParser::Node ScriptParser::variable() {
    match(TokenType::keyword, "var");
    Node declared = make(GNodeType::VarDecl, {}, match(TokenType::ident).word);
    if (takeMark(":")) declared->vartype = type();
    if (is(TokenType::Assign)) declared = assignment(declared);
    skipSemicolons();
    return declared;
}

ScriptParser::Node ScriptParser::assignment(Node target) {
    const Token& sign = lex_.words[at_++];
    Node node = make(GNodeType::AssignStm, {std::move(target), exp()}, sign.word);
    node->code = lex_.lines.at(sign.line);
    return node;
}

std::shared_ptr<GNode> ScriptParser::declares() {
    Node all = make(GNodeType::Stms);
    while (at_ < lex_.words.size()) {
        if (isKey("function")) {
            tree_->motheds.set(function());
        } else if (isKey("var")) {
            all->childs.push_back(variable());
            tree_->fields.set(all->childs.back());
        } else {
            statements(all->childs);
        }
    }
    return all;
}
