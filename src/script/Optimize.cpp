#include "script/Optimize.h"

void Optimize::optimizeTree(GenTree& tree) {
    for (const GNodeTable* table : {&tree.fields, &tree.motheds, &tree.gets, &tree.sets})
        for (const auto& node : table->all()) optimize(*node);
}

void Optimize::optimize(GNode& node) {
    if (isTooDeep()) throw ScriptError("an expression is nested too deeply");
    for (size_t i = 0; i < node.size(); ++i) {
        optimize(*node.childs[i]);
        if (node[i].nodeType == GNodeType::ReturnStm) node.childs.resize(i + 1);
    }
    bool isNegation = node.nodeType == GNodeType::Nagtive;
    if (node.nodeType != GNodeType::MOP && !isNegation) return;
    for (const auto& child : node.childs)
        if (child->nodeType != GNodeType::ConstID) return;
    node.value =
        isNegation ? ScriptValue(-node[0].value.number()) : scriptOperator(node.word, node[0].value, node[1].value);
    node.nodeType = GNodeType::ConstID;
    node.childs.clear();
}
