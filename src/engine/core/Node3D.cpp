/*
 * Keeps the tree of nodes and computes their world matrices. A new child goes through insert() and
 * a removed one through take(); both set the parent and the scene, and then call
 * childrenChanged(). The setters for position, scale and rotation only mark the node as stale.
 * Later updateWorld() multiplies the parent's world matrix by the node's own, so a parent has to
 * be updated before its children. Pose and Clipping are made when they are first needed.
 */
#include "engine/core/Node3D.h"

#include "base/number.h"
#include "engine/core/Clipping.h"

// Scale, rotation and the matrix made of them. Most nodes have neither scale nor rotation: these nodes have no Pose,
// which saves memory and time.
struct Node3D::Pose {
    // setPosition() doesn't write to the position in here. The valid one is position_, which
    // matrix() copies over it.
    Components parts;
    Matrix3D local;
    bool stale = true;
};

namespace {

int createdNodes = 0;

}  // namespace

Node3D::Node3D() : id(++createdNodes) {}

Node3D::~Node3D() {
    // A child lives on if someone else holds it too, so it must not keep a pointer to this node.
    for (auto& child : children_) {
        child->parent_ = nullptr;
        child->setScene(nullptr);
    }
}

std::shared_ptr<Node3D> Node3D::self() { return std::static_pointer_cast<Node3D>(shared_from_this()); }

void Node3D::add(std::shared_ptr<Node3D> child) { addAt(std::move(child), numChildren()); }

void Node3D::addAt(std::shared_ptr<Node3D> child, int index) {
    if (!child) return;
    if (child->parent_ == this) setChildIndex(*child, index);
    else insert(std::move(child), index);
}

void Node3D::addChildAt(std::shared_ptr<Node3D> child, int index) {
    if (child) insert(std::move(child), index);
}

void Node3D::insert(std::shared_ptr<Node3D> child, int index) {
    Node3D& added = *child;
    // Goes up from this node to the root. The check comes before any change, so the tree is still
    // as it was after the exception.
    for (const Node3D* ancestor = this; ancestor; ancestor = ancestor->parent_)
        if (ancestor == &added) throw std::logic_error("a node can't hang below itself");
    // `child` keeps the node alive while its old parent lets go of it. If that parent is this
    // node, the list is now one shorter, and `index` counts in the shorter list.
    added.removeSelf();
    added.parent_ = this;
    added.stale_ = true;
    ++added.worldVersion_;
    children_.insert(children_.begin() + std::clamp(index, 0, numChildren()), std::move(child));
    added.setScene(scene_);
    childrenChanged();
}

std::shared_ptr<Node3D> Node3D::remove(Node3D& child) {
    int index = getChildIndex(child);
    return index < 0 ? nullptr : take(index);
}

std::shared_ptr<Node3D> Node3D::removeChildAt(int index) {
    return index < 0 || index >= numChildren() ? nullptr : take(index);
}

std::shared_ptr<Node3D> Node3D::take(int index) {
    // Moved out before the erase, so that the node survives the calls below even if the list was
    // its only owner.
    std::shared_ptr<Node3D> child = std::move(children_[index]);
    children_.erase(children_.begin() + index);
    child->parent_ = nullptr;
    child->setScene(nullptr);
    childrenChanged();
    return child;
}

void Node3D::removeAllChild() {
    while (!children_.empty()) take(0);
}

std::shared_ptr<Node3D> Node3D::removeSelf() { return parent_ ? parent_->remove(*this) : nullptr; }

Node3D* Node3D::getChildAt(int index) const {
    return index < 0 || index >= numChildren() ? nullptr : children_[index].get();
}

Node3D* Node3D::getChildByName(std::string_view name) const {
    for (auto& child : children_)
        if (child->name == name) return child.get();
    return nullptr;
}

int Node3D::getChildIndex(const Node3D& child) const {
    if (child.parent_ != this) return -1;
    for (int i = numChildren() - 1; i >= 0; --i)
        if (children_[i].get() == &child) return i;
    return -1;
}

void Node3D::setChildIndex(Node3D& child, int index) {
    int from = getChildIndex(child);
    if (from < 0) return;
    int to = std::clamp(index, 0, numChildren() - 1);
    // The child changes its place, and the children between its old and its new place move by one.
    auto first = children_.begin();
    // In A B C D, moving from 1 to 3 turns B C D into C D B, which gives A C D B. Moving from 3 to
    // 1 gives A D B C.
    if (from < to) std::rotate(first + from, first + from + 1, first + to + 1);
    else std::rotate(first + to, first + from, first + from + 1);
    childrenChanged();
}

void Node3D::setScene(Scene3D* scene) {
    if (scene_ == scene) return;
    scene_ = scene;
    if (scene) addedToStage();
    else removedFromStage();
    // A call for one child may also remove others, so the index is compared with the size once more.
    for (size_t i = children_.size(); i-- > 0;)
        if (i < children_.size()) children_[i]->setScene(scene);
}

void Node3D::setPosition(double x, double y, double z) {
    position_[0] = x;
    position_[1] = y;
    position_[2] = z;
    // The position is just the last column, so the Pose needn't become stale, and scale and
    // rotation aren't computed again.
    if (pose_) pose_->local.columns[3] = place();
    moved_ = stale_ = true;
}

Vector3D Node3D::place() const { return Vector3D{float(position_[0]), float(position_[1]), float(position_[2]), 1}; }

void Node3D::setScale(double x, double y, double z) {
    auto& scale = pose().scale;
    scale[0] = x;
    scale[1] = y;
    scale[2] = z;
}

void Node3D::setRotation(double x, double y, double z) {
    auto& rotation = pose().rotation;
    rotation[0] = x;
    rotation[1] = y;
    rotation[2] = z;
}

const Components& Node3D::components() const {
    static const Components unchanged;
    return pose_ ? pose_->parts : unchanged;
}

// Each call makes the node stale and creates a missing Pose. Code that only reads uses
// components() instead, which returns shared default values if there is no Pose.
Components& Node3D::pose() {
    if (!pose_) pose_ = std::make_unique<Pose>();
    pose_->stale = stale_ = true;
    return pose_->parts;
}

Matrix3D Node3D::matrix() const {
    Components parts = components();
    std::ranges::copy(position_, parts.position);
    return parts.recompose();
}

void Node3D::matrix(const Matrix3D& matrix) {
    pose() = decompose(matrix);
    std::ranges::copy(pose_->parts.position, position_);
}

void Node3D::visible(bool on) {
    if (on && !visible_) stale_ = true;  // while the node was hidden, it wasn't updated when its parents moved
    visible_ = on;
}

// Replaces one byte of the colour: with shift 16 and value 1, 0xFF000000 becomes 0xFFFF0000.
// Values outside 0 to 1 are clamped. The result goes through the virtual color(), so overrides of
// it also see changes of a single part.
void Node3D::channel(int shift, double value) {
    auto byte = static_cast<uint32_t>(std::clamp(toInt(value * 255), 0, 255));
    color((color_ & ~(255u << shift)) | byte << shift);
}

Clipping& Node3D::clipping() {
    if (!clipping_) clipping_ = std::make_unique<Clipping>();
    return *clipping_;
}

Rectangle* Node3D::scrollRect() { return clipping_ && clipping_->clips ? &clipping_->scrollRect : nullptr; }

void Node3D::scrollRect(const Rectangle& rectangle) {
    clipping().scrollRect = rectangle;
    clipping().clips = true;
}

void Node3D::removeScrollRect() {
    // The Clipping itself stays, because it also holds the mask.
    if (clipping_) clipping_->clips = false;
}

void Node3D::mask(std::shared_ptr<Node3D> shape) { clipping().mask.node = std::move(shape); }

// Computes the world matrix again if the node or its parent has changed. Returns false if the old matrix is still
// right.
bool Node3D::updateWorld(bool parentChanged) {
    if (!stale_ && !parentChanged) return false;
    static const Matrix3D identity;
    const Matrix3D& parentWorld = parent_ ? parent_->world_ : identity;
    if (pose_) {
        if (pose_->stale) {
            pose_->local = matrix();
            pose_->stale = false;
        }
        world_ = parentWorld * pose_->local;
    } else {  // neither scale nor rotation, so only the position differs from the parent's
        world_ = parentWorld;
        // The axes are the parent's, and only the origin moves. If the parent lies at x = 10 with
        // scale 2, a child at x = 3 gets 10 + 2 * 3 = 16.
        if (moved_) world_.columns[3] = parentWorld * place();
    }
    stale_ = false;
    ++worldVersion_;
    return true;
}
