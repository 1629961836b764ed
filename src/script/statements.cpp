#include "script/ScriptParser.h"

// The part of ScriptParser that parses statements.

// Parses the body of a function or a loop, which is a block or a single statement.
ScriptParser::Node ScriptParser::body() {
    if (isMark("{")) return block();
    Node one = make(GNodeType::Stms);
    statements(one->childs);
    return one;
}

ScriptParser::Node ScriptParser::block() {
    Node all = make(GNodeType::Stms);
    matchMark("{");
    while (!takeMark("}")) statements(all->childs);
    return all;
}

// Parses one statement and adds it to `to`. "a = b = c" becomes two statements, "b = c" and then "a = b". Constants of
// the configuration may stand before the statement. If one of them is off, the statement is left out.
void ScriptParser::statements(GNodes& to) {
    bool isOn = true;
    while (is(TokenType::config)) isOn = isConfigOn() && isOn;
    GNodes assignments{statement()};
    while (assignments.back()->nodeType == GNodeType::AssignStm && is(TokenType::Assign)) {
        Node valueOfLast = assignments.back()->childs[1];
        assignments.push_back(assignment(valueOfLast));
    }
    if (assignments.size() > 1) skipSemicolons();
    if (isOn) to.insert(to.end(), assignments.rbegin(), assignments.rend());
}

ScriptParser::Node ScriptParser::statement() {
    failIfTooDeep();
    if (isMark("{")) return block();
    if (isKey("if")) return ifElse();
    if (isKey("for")) return forLoop();
    if (isKey("switch")) return switchCase();
    if (isKey("try")) return tryCatch();
    if (isKey("var")) return variable();
    if (take(TokenType::keyword, "while")) {
        matchMark("(");
        Node condition = exp();
        matchMark(")");
        return make(GNodeType::WhileStm, {condition, body()});
    }
    Node simple = simpleStatement();
    if (simple->nodeType != GNodeType::AssignStm || !is(TokenType::Assign)) skipSemicolons();
    return simple;
}

// Parses a statement that contains no other statements. The semicolon behind it isn't skipped.
ScriptParser::Node ScriptParser::simpleStatement() {
    if (isKey("return")) return returned();
    if (take(TokenType::keyword, "break")) return make(GNodeType::BREAK, {}, "break");
    if (take(TokenType::keyword, "continue")) return make(GNodeType::CONTINUE, {}, "continue");
    if (isKey("import")) {
        import();
        return make(GNodeType::importStm, {}, tree_->imports.back());
    }
    Node value = exp();
    if (!is(TokenType::Assign)) return value;
    if (value->nodeType != GNodeType::IDENT) fail();
    return assignment(value);
}

ScriptParser::Node ScriptParser::returned() {
    match(TokenType::keyword, "return");
    Node node = make(GNodeType::ReturnStm, {}, "return");
    bool isNextStatement = is(TokenType::keyword) && !isKey("new");
    bool isAtEnd = at_ >= lex_.words.size() || isMark(";") || isMark("}") || isNextStatement;
    if (!isAtEnd) node->childs.push_back(exp());
    return node;
}

ScriptParser::Node ScriptParser::ifElse() {
    Node all = make(GNodeType::IfElseStm);
    do {
        match(TokenType::keyword, "if");
        matchMark("(");
        Node condition = exp();
        matchMark(")");
        all->childs.push_back(make(GNodeType::ELSEIF, {condition, body()}));
        if (!take(TokenType::keyword, "else")) return all;
    } while (isKey("if"));
    all->childs.push_back(body());
    return all;
}

// Whether the parentheses behind "for" contain "name in collection" and not three parts with semicolons.
bool ScriptParser::isForIn() const {
    for (size_t i = at_; i < lex_.words.size() && lex_.words[i].word != ";"; ++i) {
        if (lex_.words[i].type == TokenType::COP && lex_.words[i].word == "in") return true;
        if (lex_.words[i].type == TokenType::mark && lex_.words[i].word == ")") return false;
    }
    return false;
}

ScriptParser::Node ScriptParser::forLoop() {
    match(TokenType::keyword, "for");
    if (take(TokenType::keyword, "each")) {
        matchMark("(");
        return forEach(GNodeType::ForEACHStm);
    }
    matchMark("(");
    if (isForIn()) return forEach(GNodeType::ForInStm);
    Node start = statement();
    Node condition = exp();
    matchMark(";");
    Node update = make(GNodeType::Stms);
    if (!isMark(")")) {
        do update->childs.push_back(simpleStatement());
        while (takeMark(","));
    }
    matchMark(")");
    return make(GNodeType::ForStm, {start, condition, update, body()});
}

// Parses the rest of a "for in" or "for each" behind the opening parenthesis.
ScriptParser::Node ScriptParser::forEach(GNodeType kind) {
    take(TokenType::keyword, "var");
    Node variable = make(GNodeType::VarDecl, {}, match(TokenType::ident).word);
    if (takeMark(":")) variable->vartype = type();
    match(TokenType::COP, "in");
    Node collection = exp();
    matchMark(")");
    return make(kind, {variable, collection, body()});
}

ScriptParser::Node ScriptParser::switchCase() {
    match(TokenType::keyword, "switch");
    matchMark("(");
    Node all = make(GNodeType::SWITCH, {exp()});
    matchMark(")");
    matchMark("{");
    while (!takeMark("}")) {
        bool isDefault = take(TokenType::keyword, "default");
        if (!isDefault) match(TokenType::keyword, "case");
        Node branch = isDefault ? make(GNodeType::DEFAULT) : make(GNodeType::CASE, {exp()});
        matchMark(":");
        while (!isKey("case") && !isKey("default") && !isMark("}")) statements(branch->childs);
        all->childs.push_back(std::move(branch));
        if (isDefault && !isMark("}")) fail();  // the default must be the last branch
    }
    return all;
}

ScriptParser::Node ScriptParser::tryCatch() {
    match(TokenType::keyword, "try");
    Node all = make(GNodeType::TRY, {body()});
    match(TokenType::keyword, "catch");
    matchMark("(");
    Node caught = make(GNodeType::VarID, {}, match(TokenType::ident).word);
    if (takeMark(":")) caught->vartype = type();
    matchMark(")");
    all->childs.push_back(make(GNodeType::CATCH, {caught, body()}));
    if (take(TokenType::keyword, "finally")) all->childs.push_back(body());
    return all;
}
