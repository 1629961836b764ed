#pragma once
#include "base/owner.h"
#include "engine/core/Matrix3D.h"
#include "engine/core/Rectangle.h"

#include <string>
#include <vector>

class MaterialBase;
class Scene3D;
struct Cut;

// All that is on the screen is a tree of these. A node owns its children and draws them in their order; a child knows
// its parent only as long as it hangs there. Nodes are made with add(), addChild() or make().
class Node3D : public Owner {
public:
    Node3D();
    ~Node3D() override;

    // Makes a child: parent.add<Image3D>(64, 64).
    template <class T, class... A> T& add(A&&... a) {
        auto child = make<T>(std::forward<A>(a)...);
        add(std::shared_ptr<Node3D>(child));
        return *child;
    }
    // The last child is drawn over the others. One that is a child already only moves, and stays on the stage.
    virtual void add(std::shared_ptr<Node3D> child);
    void addAt(std::shared_ptr<Node3D> child, int index = 0);
    // Gives what it took off, or nothing when that was no child. Who drops the answer lets the node end.
    std::shared_ptr<Node3D> remove(Node3D& child);

    // The same for the content of a node: containers lead these to an inner one.
    template <class T, class... A> T& addChild(A&&... a) {
        auto child = make<T>(std::forward<A>(a)...);
        addChild(std::shared_ptr<Node3D>(child));
        return *child;
    }
    virtual void addChild(std::shared_ptr<Node3D> child) { add(std::move(child)); }
    void addChild(Node3D& child) { addChild(child.self()); }
    virtual void addChildAt(std::shared_ptr<Node3D> child, int index);  // leaves the stage first, also from here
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
    int getChildIndex(const Node3D& child) const;  // -1 when it is none
    void setChildIndex(Node3D& child, int index);
    // Few children change places from one frame to the next, so this costs little when it is done in each.
    template <class F> void sortChildren(F liesBelow) {
        for (size_t i = 1; i < children_.size(); ++i)
            for (size_t k = i; k > 0 && liesBelow(*children_[k], *children_[k - 1]); --k)
                children_[k].swap(children_[k - 1]);
    }
    std::shared_ptr<Node3D> self();

    // The root of the tree on the screen, as long as this node hangs in it. A node hears of it before its children.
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

    // In degrees.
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
    // Position, scale and rotation at once.
    Matrix3D matrix() const;
    void matrix(const Matrix3D& matrix);

    // How large it is drawn, for those that have a size.
    virtual double width() const { return 0; }
    virtual double height() const { return 0; }
    virtual void width(double) {}
    virtual void height(double) {}

    bool visible() const { return visible_; }
    virtual void visible(bool on);

    // 0xAARRGGBB; the parts go from 0 to 1.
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

    // Shows only this part of the node and of all below it, in the node's own coordinates. Nothing is moved by it, and
    // a rectangle that is changed in place takes effect in the next frame.
    Rectangle* scrollRect();
    void scrollRect(const Rectangle& rectangle);
    void removeScrollRect();
    // Shows the node and all below it only where `shape` would be drawn, like a MaskArc. No shape ends it.
    void mask(std::shared_ptr<Node3D> shape);

    // As of the last frame that drew it.
    const Matrix3D& worldMatrix() const { return world_; }
    Matrix3D inv() const { return world_.inverse(); }
    // Rises when the matrix changes, and when the node comes under another parent.
    int worldVersion() const { return worldVersion_; }

    virtual void update(double /*milliseconds*/) {}

    std::string name;
    const int id;  // nodes are numbered as they are made
    bool mouseEnabled = true, mouseChildren = true;

    // From here on stands what each frame reads of each node, close together, as there are thousands of them.
    int passIndex = 0;  // 0 is drawn with the world, 1 with the interface; it holds for all below as well
    MaterialBase* material = nullptr;  // draws it; without one only its children are seen

protected:
    virtual void childrenChanged() {}  // one came, went or changed its place

    double position_[3] = {0, 0, 0};

private:
    friend class BasicDoTransform3D;
    struct Pose;

    void insert(std::shared_ptr<Node3D> child, int index);
    std::shared_ptr<Node3D> take(int index);
    bool updateWorld(bool parentChanged);

    Vector3D place() const;
    const Components& components() const;
    Cut& cut();
    Components& pose();
    double channel(int shift) const { return (color_ >> shift & 255) / 255.0; }
    void channel(int shift, double value);

    Node3D* parent_ = nullptr;
    std::vector<std::shared_ptr<Node3D>> children_;
    std::unique_ptr<Cut> cut_;
    uint32_t color_ = 0xFFFFFFFF;
    bool visible_ = true;
    bool moved_ = false;  // false: it sits exactly in its parent's frame
    bool stale_ = true;   // the world matrix has to be computed again
    int worldVersion_ = 0;
    std::unique_ptr<Pose> pose_;
    Scene3D* scene_ = nullptr;
    Matrix3D world_;
};

class Scene3D : public Node3D {
public:
    Scene3D() { setScene(this); }
};
