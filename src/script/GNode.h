#pragma once
#include "script/ScriptValue.h"

// The kinds of nodes in a syntax tree. Stored classes contain these numbers, so they must not change. The comment
// behind a kind lists its child nodes in their order.
enum class GNodeType : uint8_t {
    FunDecl = 0,     // a function: Params, body. `word` is its name and `vartype` the type of its result
    VarDecl = 1,     // a variable without a value. `word` is its name
    Params = 2,      // the parameters: a VarID for each, whose child is the default value if it has one
    MOP = 3,         // an arithmetic or bit operator: left side, right side
    LOP = 4,         // "&&" or "||": left side, right side
    COP = 5,         // a comparison: left side, right side
    Stms = 6,        // a block: its statements
    AssignStm = 7,   // an assignment: target, value
    IfElseStm = 8,   // an ELSEIF for each condition, then the Stms of the final "else" if there is one
    WhileStm = 9,    // condition, body
    ForStm = 10,     // start, condition, update, body
    ReturnStm = 11,  // the returned value if there is one
    FunCall = 12,    // a call within an IDENT: the arguments as one EXPS, or no child
    VarID = 13,      // a name
    ConstID = 14,    // a constant, which is in `value`
    EXPS = 15,       // a list of expressions
    newClass = 17,   // "new": the class's name as a VarID, then EXPS if there are arguments
    importStm = 19,
    LOPNot = 22,    // "!": the operand
    Nagtive = 23,   // "-" before a value: the operand
    IDENT = 24,     // a chain such as a.b[c].d(e): its first part, then a VarID, FunCall or Index for each further part
    ForInStm = 25,  // "for in": VarDecl, collection, body
    newArray = 26,  // "[...]": the items as one EXPS, or no child
    newObject = 27,  // "{...}": key, value, key, value, ...
    Index = 28,      // "[...]" within an IDENT: the index
    SWITCH = 29,     // the compared value, then each CASE and DEFAULT
    CASE = 30,       // the value, then the statements
    DEFAULT = 31,    // the statements
    TRY = 32,        // body, CATCH, then the Stms of "finally" if there is one
    CATCH = 33,      // the error's name as a VarID, body
    BREAK = 35,
    CONTINUE = 36,
    ELSEIF = 37,        // condition, body
    PREINCREMENT = 38,  // "++" or "--" before a variable: the variable
    INCREMENT = 39,     // "++" or "--" behind a variable: the variable
    ForEACHStm = 40,    // "for each": VarDecl, collection, body
    threeStm = 100      // "a ? b : c": the condition and both values
};

struct GNode;
using GNodes = std::vector<std::shared_ptr<GNode>>;

// A node of a script's syntax tree. Scripts run by walking this tree.
struct GNode {
    ~GNode();

    GNodeType nodeType;
    std::string word = {};
    ScriptValue value = {};
    GNodes childs = {};
    std::string vartype = "dynamic";
    bool istatic = false;
    // The source line of an assignment, for error messages. Null for all other nodes, and in stored classes.
    std::shared_ptr<const std::string> code = {};

    // The name of a declared variable or function. A variable that is declared with a value is an AssignStm, whose
    // first child has the name.
    const std::string& name() const { return nodeType == GNodeType::AssignStm ? childs[0]->word : word; }
    size_t size() const { return childs.size(); }
    const GNode& operator[](size_t i) const { return *childs[i]; }
};
