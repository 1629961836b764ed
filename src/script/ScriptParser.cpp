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

// Who may use a member isn't checked, so these words mean nothing.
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
    std::set<std::string> imports;  // of the further ones, which share them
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
    if (takeMark("["))  // what tools want to know of the class
        while (!takeMark("]")) at_ < lex_.words.size() ? void(++at_) : fail();
    skipModifiers();
    match(TokenType::keyword, "class");
    tree_->name = match(TokenType::ident).word;
    if (take(TokenType::keyword, "extends")) tree_->baseClass = match(TokenType::ident).word;
    if (take(TokenType::keyword, "implements")) do
            match(TokenType::ident);
        while (takeMark(","));
    matchMark("{");
    while (!takeMark("}")) {
        if (!is(TokenType::config)) {
            if (!member(true)) fail();
            continue;
        }
        bool on = isConfigOn();
        if (!takeMark("{")) {
            if (!member(on)) fail();
            continue;
        }
        while (!takeMark("}")) {
            while (is(TokenType::config)) on = isConfigOn() && on;  // what is off stays so up to the end
            if (isMark("{")) block();                               // belongs to no function, so nobody calls it
            else if (!member(on)) fail();
        }
    }
}

bool ScriptParser::isConfigOn() {
    auto known = Script::globalAPI.find(match(TokenType::config).word);
    return known != Script::globalAPI.end() && known->second.truthy();
}

// One declaration of a class; false when there is none. What the configuration switches off is read and forgotten.
bool ScriptParser::member(bool recorded) {
    if (isKey("import")) {
        import();
        return true;
    }
    skipModifiers();
    bool isStatic = take(TokenType::keyword, "static");
    skipModifiers();
    if (!isKey("var") && !isKey("function")) return false;
    bool isFunction = isKey("function");
    const std::string& accessor = lex_.words[std::min(at_ + 1, lex_.words.size() - 1)].word;
    bool isAccessor = isFunction && at_ + 2 < lex_.words.size() && lex_.words[at_ + 2].type == TokenType::ident;
    Node node = isFunction ? function() : variable();
    node->istatic = isStatic;
    if (!recorded) return true;
    GNodeTable& table = !isFunction                                    ? tree_->fields
                        : isAccessor && !isStatic && accessor == "get" ? tree_->gets
                        : isAccessor && !isStatic && accessor == "set" ? tree_->sets
                                                                       : tree_->motheds;
    table.set(std::move(node));
    return true;
}

void ScriptParser::import() {
    match(TokenType::keyword, "import");
    tree_->import(dottedName());
    skipSemicolons();
}

// A type is one word, or a list of one: Vector.<int>.
std::string ScriptParser::type() {
    if (at_ >= lex_.words.size()) fail();
    std::string word = lex_.words[at_++].word;
    if (!isMark(".") || at_ + 1 >= lex_.words.size() || lex_.words[at_ + 1].word != "<") return word;
    at_ += 2;
    word = "Vector.<" + match(TokenType::ident).word + ">";
    take(TokenType::COP, ">");
    return word;
}

ScriptParser::Node ScriptParser::function() {
    match(TokenType::keyword, "function");
    if ((tok().word == "get" || tok().word == "set") && at_ + 1 < lex_.words.size() &&
        lex_.words[at_ + 1].type == TokenType::ident)
        ++at_;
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
