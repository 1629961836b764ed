#pragma once
#include <functional>
#include <memory>

class UIBase3D;

// Makes a row of a list.
using MakeCell = std::function<std::shared_ptr<UIBase3D>()>;

// Whose rows a layout document describes by the child with the name "render".
struct IRender {
    virtual ~IRender() = default;
    virtual void itemRender(MakeCell makeCell) = 0;
};
