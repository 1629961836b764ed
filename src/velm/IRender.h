#pragma once
#include <functional>
#include <memory>

class UIBase3D;

// Creates the component for one row of a list.
using MakeCell = std::function<std::shared_ptr<UIBase3D>()>;

// The interface of List and Tree through which layout documents set the component of their rows. In the document it is
// the child element with the name "render".
struct IRender {
    virtual ~IRender() = default;
    virtual void itemRender(MakeCell makeCell) = 0;
};
