#pragma once
#include "base/owner.h"
#include "engine/core/Matrix3D.h"
#include "engine/core/Rectangle.h"

#include <string>
#include <vector>

class MaterialBase;
class Scene3D;
struct Clipping;

// Everything on the screen is a tree of these nodes. A node owns its children, and they are drawn in the order of the
// list. Nodes have to be made with add(), addChild() or make().
class Node3D : public Owner {
public:
    Node3D();
    ~Node3D() override;

    // Makes a node and adds it as the last child: parent.add<Image3D>(64, 64).
    template <class T, class... A> T& add(A&&... a) {
        auto child = make<T>(std::forward<A>(a)...);
        add(std::shared_ptr<Node3D>(child));
        return *child;
    }
    // Adds a child at the end of the list, where it is drawn over the others. A node that is already a child of this
    // one only changes its place in the list, without the calls of removedFromStage() and addedToStage().
    virtual void add(std::shared_ptr<Node3D> child);
    void addAt(std::shared_ptr<Node3D> child, int index = 0);
    // Returns the removed node, or null if it is no child of this one. The node ends unless the caller keeps it.
    std::shared_ptr<Node3D> remove(Node3D& child);

    // The functions with "Child" in their names do the same for the content of a node. Containers override them, so
    // that the child is added to an inner node.
    template <class T, class... A> T& addChild(A&&... a) {
        auto child = make<T>(std::forward<A>(a)...);
        addChild(std::shared_ptr<Node3D>(child));
        return *child;
    }
    virtual void addChild(std::shared_ptr<Node3D> child) { add(std::move(child)); }
    void addChild(Node3D& child) { addChild(child.self()); }
    // Unlike addAt(), this always removes the child from its parent first, also if that is this node.
    virtual void addChildAt(std::shared_ptr<Node3D> child, int index);
    virtual std::shared_ptr<Node3D> removeChild(Node3D& child) { return remove(child); }
    virtual std::shared_ptr<Node3D> removeChildAt(int index);
    virtual void removeAllChild();
    std::shared_ptr<Node3D> removeSelf();

    Node3D* parent() const { return parent_; }
    const std::vector<std::shared_ptr<Node3D>>& children() const { return children_; }
    int numChildren() const { return static_cast<int>(children_.size()); }
    bool contains(const Node3D& child) const { return child.parent_ == this; }
    Node3D* getChildAt(int index) const;
    Node3D* getChildByName(std::string_view name) const;
    int getChildIndex(const Node3D& child) const;  // -1 if the node is no child of this one
    void setChildIndex(Node3D& child, int index);
    // Sorts the children by `liesBelow(a, b)`, which says whether `a` is drawn before `b`. This is an insertion sort:
    // it is quick if the list is almost sorted, as it is when this is called in each frame.
    template <class F> void sortChildren(F liesBelow) {
        for (size_t i = 1; i < children_.size(); ++i)
            for (size_t k = i; k > 0 && liesBelow(*children_[k], *children_[k - 1]); --k)
                children_[k].swap(children_[k - 1]);
    }
    std::shared_ptr<Node3D> self();

    // The root of the tree on the screen, or null if this node isn't in that tree. When a node gets there,
    // addedToStage() is called for the node first and then for its children.
    Scene3D* scene() const { return scene_; }
    virtual void setScene(Scene3D* scene);
    virtual void addedToStage() {}
    virtual void removedFromStage() {}

    double x() const { return position_[0]; }
    double y() const { return position_[1]; }
    double z() const { return position_[2]; }
    virtual void x(double value) { setPosition(value, position_[1], position_[2]); }
    virtual void y(double value) { setPosition(position_[0], value, position_[2]); }
    virtual void z(double value) { setPosition(position_[0], position_[1], value); }
    void setPosition(double x = 0, double y = 0, double z = 0);
    void addPosition(double x = 0, double y = 0, double z = 0) {
        setPosition(position_[0] + x, position_[1] + y, position_[2] + z);
    }

    double scaleX() const { return components().scale[0]; }
    double scaleY() const { return components().scale[1]; }
    double scaleZ() const { return components().scale[2]; }
    virtual void scaleX(double value) { pose().scale[0] = value; }
    virtual void scaleY(double value) { pose().scale[1] = value; }
    void scaleZ(double value) { pose().scale[2] = value; }
    void setScale(double x = 1, double y = 1, double z = 1);

    // All rotations are in degrees.
    double rotationX() const { return components().rotation[0]; }
    double rotationY() const { return components().rotation[1]; }
    double rotationZ() const { return components().rotation[2]; }
    void rotationX(double value) { pose().rotation[0] = value; }
    void rotationY(double value) { pose().rotation[1] = value; }
    void rotationZ(double value) { pose().rotation[2] = value; }
    void setRotation(double x = 0, double y = 0, double z = 0);
    void addRotation(double x = 0, double y = 0, double z = 0) {
        setRotation(rotationX() + x, rotationY() + y, rotationZ() + z);
    }
    // The matrix that consists of position, scale and rotation. Setting it changes all three.
    Matrix3D matrix() const;
    void matrix(const Matrix3D& matrix);

    // The size in which the node is drawn. Nodes without a size return 0.
    virtual double width() const { return 0; }
    virtual double height() const { return 0; }
    virtual void width(double) {}
    virtual void height(double) {}

    bool visible() const { return visible_; }
    virtual void visible(bool on);

    // The colour that the node is multiplied with, as 0xAARRGGBB. Its single parts a, r, g and b go from 0 to 1.
    uint32_t color() const { return color_; }
    virtual void color(uint32_t value) { color_ = value; }
    double a() const { return channel(24); }
    double r() const { return channel(16); }
    double g() const { return channel(8); }
    double b() const { return channel(0); }
    virtual void a(double value) { channel(24, value); }
    virtual void r(double value) { channel(16, value); }
    virtual void g(double value) { channel(8, value); }
    virtual void b(double value) { channel(0, value); }

    // Clips the node and its children to a rectangle in the node's own coordinates. Null means that nothing is clipped.
    // The rectangle moves nothing: to scroll, move the children. Its fields may be changed directly.
    Rectangle* scrollRect();
    void scrollRect(const Rectangle& rectangle);
    void removeScrollRect();
    // Shows the node and its children only in the area that `shape` covers, for example a MaskArc. Null removes the
    // mask.
    void mask(std::shared_ptr<Node3D> shape);

    // Converts the node's coordinates into those of the world, as of the last frame in which the node was visible.
    const Matrix3D& worldMatrix() const { return world_; }
    Matrix3D inv() const { return world_.inverse(); }
    // Grows by 1 when the world matrix changes, and when the node gets another parent.
    int worldVersion() const { return worldVersion_; }

    virtual void update(double /*milliseconds*/) {}

    std::string name;
    const int id;                                    // the first node of the program has 1, the next one 2, and so on
    bool mouseEnabled = true, mouseChildren = true;  // whether taps can hit the node itself, and its children

    // Each frame reads the following members of thousands of nodes. They stand next to each other in memory, because
    // that is faster.
    int passIndex = 0;  // 0: drawn with the world, 1: with the interface. The children are drawn there as well
    MaterialBase* material = nullptr;  // draws the node; if null, only its children are drawn

protected:
    virtual void childrenChanged() {}  // called when a child was added, removed or moved to another index

    double position_[3] = {0, 0, 0};

private:
    friend class BasicDoTransform3D;
    struct Pose;

    void insert(std::shared_ptr<Node3D> child, int index);
    std::shared_ptr<Node3D> take(int index);
    bool updateWorld(bool parentChanged);

    Vector3D place() const;
    const Components& components() const;
    Clipping& clipping();
    Components& pose();
    double channel(int shift) const { return (color_ >> shift & 255) / 255.0; }
    void channel(int shift, double value);

    Node3D* parent_ = nullptr;
    std::vector<std::shared_ptr<Node3D>> children_;
    std::unique_ptr<Clipping> clipping_;
    uint32_t color_ = 0xFFFFFFFF;
    bool visible_ = true;
    bool moved_ = false;  // whether the position was ever set; otherwise the node lies where its parent lies
    bool stale_ = true;   // whether the world matrix has to be computed again
    int worldVersion_ = 0;
    std::unique_ptr<Pose> pose_;
    Scene3D* scene_ = nullptr;
    Matrix3D world_;
};

// The root of the tree on the screen.
class Scene3D : public Node3D {
public:
    Scene3D() { setScene(this); }
};
