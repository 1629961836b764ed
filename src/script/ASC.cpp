#include "script/ASC.h"

#include "base/lists.h"

namespace {

// How many children a node of each kind has at the least; other kinds are unknown.
const std::map<GNodeType, size_t> least = {
    {GNodeType::FunDecl, 2},   {GNodeType::VarDecl, 0},      {GNodeType::Params, 0},    {GNodeType::MOP, 2},
    {GNodeType::LOP, 2},       {GNodeType::COP, 2},          {GNodeType::Stms, 0},      {GNodeType::AssignStm, 2},
    {GNodeType::IfElseStm, 1}, {GNodeType::WhileStm, 2},     {GNodeType::ForStm, 4},    {GNodeType::ReturnStm, 0},
    {GNodeType::FunCall, 0},   {GNodeType::VarID, 0},        {GNodeType::ConstID, 0},   {GNodeType::EXPS, 0},
    {GNodeType::newClass, 1},  {GNodeType::importStm, 0},    {GNodeType::LOPNot, 1},    {GNodeType::Nagtive, 1},
    {GNodeType::IDENT, 1},     {GNodeType::ForInStm, 3},     {GNodeType::newArray, 0},  {GNodeType::newObject, 0},
    {GNodeType::Index, 1},     {GNodeType::SWITCH, 1},       {GNodeType::CASE, 1},      {GNodeType::DEFAULT, 0},
    {GNodeType::TRY, 2},       {GNodeType::CATCH, 2},        {GNodeType::BREAK, 0},     {GNodeType::CONTINUE, 0},
    {GNodeType::ELSEIF, 2},    {GNodeType::PREINCREMENT, 1}, {GNodeType::INCREMENT, 1}, {GNodeType::ForEACHStm, 3},
    {GNodeType::threeStm, 3}};

// These are stored with a word, but without a value.
constexpr GNodeType justWords[] = {GNodeType::LOPNot,   GNodeType::Nagtive,      GNodeType::importStm, GNodeType::BREAK,
                                   GNodeType::CONTINUE, GNodeType::PREINCREMENT, GNodeType::INCREMENT};

Value valueOf(const GNode& node) {
    if (node.nodeType == GNodeType::ConstID) return toValue(node.value);
    return node.word.empty() || has(justWords, node.nodeType) ? Value() : Value(node.word);
}

Value encodeNode(const GNode& node) {
    Value value = valueOf(node);
    bool same = value.kind() != Value::Bool && value.s() == node.word;
    std::vector<Value> stored{static_cast<int>(node.nodeType), node.istatic, node.vartype,
                              same || node.word.empty() ? Value() : Value(node.word), value};
    for (const auto& child : node.childs) stored.push_back(encodeNode(*child));
    return stored;
}

std::shared_ptr<GNode> decodeNode(const Value& stored) {
    auto type = static_cast<GNodeType>(stored[0].i(255));
    auto known = least.find(type);
    // What the configuration had switched off is stored without what was in it.
    if (known != least.end() && known->second && stored.size() == 5) {
        type = GNodeType::Stms;
        known = least.find(type);
    }
    if (isTooDeep() || known == least.end() || stored.size() < 5 + known->second)
        throw ScriptError("a stored script is damaged");
    auto node = std::make_shared<GNode>(GNode{type, stored[3].s()});
    node->istatic = stored[1].b();
    node->vartype = stored[2].s();
    node->value = fromValue(stored[4]);
    if (node->word.empty() && stored[4].kind() == Value::Text) node->word = stored[4].s();
    for (size_t i = 5; i < stored.size(); ++i) node->childs.push_back(decodeNode(stored[static_cast<int64_t>(i)]));
    return node;
}

template <class List, class F> Value listOf(const List& list, F encode) {
    std::vector<Value> all;
    for (const auto& item : list) all.push_back(encode(item));
    return all.empty() ? Value() : Value(std::move(all));
}

Value encodeTable(const GNodeTable& table) {
    return listOf(table.all(), [](const auto& node) { return encodeNode(*node); });
}

void decodeTable(const Value& stored, GNodeTable& table) {
    for (const Value& node : stored.items()) table.set(decodeNode(node));
}

}  // namespace

std::shared_ptr<GenTree> ASC::decode(const Value& stored) {
    if (isTooDeep() || stored.size() != 9 || stored[1].view().empty()) throw ScriptError("a stored script is damaged");
    auto tree = std::make_shared<GenTree>();
    tree->baseClass = stored[0].s();
    tree->name = stored[1].s();
    tree->callSuper = stored[2].b();
    for (const Value& name : stored[3].items()) tree->import(name.s());
    decodeTable(stored[4], tree->fields);
    decodeTable(stored[5], tree->motheds);
    decodeTable(stored[6], tree->sets);
    decodeTable(stored[7], tree->gets);
    for (const Value& inner : stored[8].items()) tree->innerClasss.push_back(decode(inner));
    return tree;
}

Value ASC::encode(const GenTree& tree) {
    return std::vector<Value>{tree.baseClass.empty() ? Value() : Value(tree.baseClass),
                              tree.name,
                              tree.callSuper,
                              listOf(tree.imports, [](const std::string& name) { return Value(name); }),
                              encodeTable(tree.fields),
                              encodeTable(tree.motheds),
                              encodeTable(tree.sets),
                              encodeTable(tree.gets),
                              listOf(tree.innerClasss, [](const auto& inner) { return encode(*inner); })};
}
