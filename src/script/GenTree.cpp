#include "script/GenTree.h"

#include "script/Script.h"

// Frees the nodes below this one in a loop. Each destructor would otherwise call those of its children, which overflows
// the stack for a very long expression.
GNode::~GNode() {
    GNodes nodes = std::move(childs);
    while (!nodes.empty()) {
        std::shared_ptr<GNode> last = std::move(nodes.back());
        nodes.pop_back();
        bool isFreedHere = last.use_count() == 1;
        if (isFreedHere) std::ranges::move(std::exchange(last->childs, {}), std::back_inserter(nodes));
    }
}

const GNode* GNodeTable::find(std::string_view name) const {
    for (const auto& node : nodes_)
        if (node->name() == name) return node.get();
    return nullptr;
}

void GNodeTable::set(std::shared_ptr<GNode> node) {
    for (auto& known : nodes_) {
        if (known->name() != node->name()) continue;
        known = std::move(node);
        return;
    }
    nodes_.push_back(std::move(node));
}

GNodeTable GNodeTable::takeStatic() {
    GNodeTable taken;
    auto isStatic = [](const auto& node) { return node->istatic; };
    std::ranges::copy_if(nodes_, std::back_inserter(taken.nodes_), isStatic);
    std::erase_if(nodes_, isStatic);
    return taken;
}

void GenTree::import(const std::string& wholeName) {
    imports.push_back(wholeName);
    API[wholeName.substr(wholeName.rfind('.') + 1)] = Script::getDef(wholeName);
}
