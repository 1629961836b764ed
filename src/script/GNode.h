#pragma once
#include "script/ScriptValue.h"

// Kinds of nodes. Stored classes hold these numbers.
enum class GNodeType : uint8_t {
    FunDecl = 0,  // word: name, vartype: result; Params, body
    VarDecl = 1,  // word: name
    Params = 2,   // a VarID each, with its default below it
    MOP = 3,      // left, right
    LOP = 4,
    COP = 5,
    Stms = 6,
    AssignStm = 7,  // target, value
    IfElseStm = 8,  // an ELSEIF for each condition, then the Stms of "else"
    WhileStm = 9,   // condition, body
    ForStm = 10,    // start, condition, update, body
    ReturnStm = 11,
    FunCall = 12,  // a step of IDENT; EXPS, or nothing
    VarID = 13,
    ConstID = 14,
    EXPS = 15,
    newClass = 17,  // VarID, and EXPS when there are arguments
    importStm = 19,
    LOPNot = 22,
    Nagtive = 23,
    IDENT = 24,      // where it begins, then its steps: VarID, FunCall, Index
    ForInStm = 25,   // VarDecl, collection, body
    newArray = 26,   // EXPS, or nothing
    newObject = 27,  // key, value, key, value, ...
    Index = 28,
    SWITCH = 29,  // value, then CASE and DEFAULT
    CASE = 30,    // value, statements
    DEFAULT = 31,
    TRY = 32,    // body, CATCH, and Stms when there is a "finally"
    CATCH = 33,  // VarID, body
    BREAK = 35,
    CONTINUE = 36,
    ELSEIF = 37,  // condition, body
    PREINCREMENT = 38,
    INCREMENT = 39,
    ForEACHStm = 40,
    threeStm = 100  // condition, then, else
};

struct GNode;
using GNodes = std::vector<std::shared_ptr<GNode>>;

// A piece of a script as it is kept and run.
struct GNode {
    ~GNode();

    GNodeType nodeType;
    std::string word = {};
    ScriptValue value = {};
    GNodes childs = {};
    std::string vartype = "dynamic";
    bool istatic = false;
    std::shared_ptr<const std::string> code = {};  // of an assignment: its line; stored scripts have none

    // The one under which a class keeps it; of a declaration with a value, the declared one.
    const std::string& name() const { return nodeType == GNodeType::AssignStm ? childs[0]->word : word; }
    size_t size() const { return childs.size(); }
    const GNode& operator[](size_t i) const { return *childs[i]; }
};
