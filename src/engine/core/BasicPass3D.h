#pragma once
#include <vector>

class MaterialBase;
class Node3D;

// Draws the nodes of one pass in their order; those that follow each other and share a batch id at once.
class BasicPass3D {
public:
    void drawScene(const std::vector<Node3D*>& nodes);

    std::vector<Node3D*> bats;  // what the batched material draws now

private:
    void doPass(Node3D* node);
    void flush();

    int batID_ = 0;
    MaterialBase* material_ = nullptr;
};
