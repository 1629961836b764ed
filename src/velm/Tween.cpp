#include "velm/Tween.h"

#include "base/clock.h"
#include "base/lists.h"
#include "velm/UIProgressBar.h"

namespace {

// A property that can be animated: its goal in Tween::Goal, and how it is read and written.
struct Property {
    std::optional<double> Tween::Goal::*goal;
    double (*read)(const Node3D&);
    void (*write)(Node3D&, double);
};

double alphaOf(const Node3D& node) {
    auto* object = dynamic_cast<const GameObject3D*>(&node);
    return object ? object->alpha() : node.a();
}
void setAlpha(Node3D& node, double value) {
    if (auto* object = dynamic_cast<GameObject3D*>(&node)) object->alpha(value);
    else node.a(value);
}

using Goal = Tween::Goal;
const Property properties[] = {
    {&Goal::x, [](const Node3D& n) { return n.x(); }, [](Node3D& n, double v) { n.x(v); }},
    {&Goal::y, [](const Node3D& n) { return n.y(); }, [](Node3D& n, double v) { n.y(v); }},
    {&Goal::scale, [](const Node3D& n) { return n.scaleX(); }, [](Node3D& n, double v) { n.setScale(v, v, v); }},
    {&Goal::scaleX, [](const Node3D& n) { return n.scaleX(); }, [](Node3D& n, double v) { n.scaleX(v); }},
    {&Goal::scaleY, [](const Node3D& n) { return n.scaleY(); }, [](Node3D& n, double v) { n.scaleY(v); }},
    {&Goal::alpha, alphaOf, setAlpha},
    {&Goal::rotation, [](const Node3D& n) { return n.rotationZ(); }, [](Node3D& n, double v) { n.rotationZ(v); }},
    {&Goal::width, [](const Node3D& n) { return n.width(); }, [](Node3D& n, double v) { n.width(v); }},
    {&Goal::height, [](const Node3D& n) { return n.height(); }, [](Node3D& n, double v) { n.height(v); }},
    {&Goal::value, [](const Node3D& n) { return dynamic_cast<const UIProgressBar&>(n).value(); },
     [](Node3D& n, double v) { dynamic_cast<UIProgressBar&>(n).value(v); }},
};

// The animation of one property, or of a number for Tween::count().
struct Move {
    std::weak_ptr<Node3D> node;
    const Property* property;  // null for Tween::count()
    Callback each = {};        // for Tween::count()
    double from, to;
    double began, milliseconds;  // the start time and the duration
    double (*ease)(double);
    Callback done = {};

    // False when the node or the owner of the callback has been deleted.
    bool alive() const { return property ? !node.expired() : each.alive(); }
    bool over() const { return CacheTimer::time - began >= milliseconds; }
    void step() const {
        double elapsed = (CacheTimer::time - began) / milliseconds;  // the fraction of the duration
        double value = over() ? to : from + (to - from) * ease(elapsed);
        if (!property) each(value);
        else if (auto target = node.lock()) property->write(*target, value);
    }
};

// Runs all animations, with one step per frame.
struct Mover : Owner {
    std::vector<std::shared_ptr<const Move>> moves;

    void begin(Move move) {
        moves.push_back(std::make_shared<const Move>(std::move(move)));
        doFrameLoop(1, &Mover::tick);
    }
    // Moves all animations on by one step, and ends those that are over or have lost their node.
    void tick() {
        auto current = moves;  // a copy, because the callbacks may start and stop animations
        for (const auto& move : current) {
            bool isStopped = !has(moves, move);
            if (isStopped) continue;
            if (move->alive()) move->step();
            bool goesOn = move->alive() && !move->over();
            if (goesOn) continue;
            std::erase(moves, move);
            move->done();
        }
        if (moves.empty()) clearTimer(&Mover::tick);
    }
    // Stops the animations for which `which` returns true.
    template <class F> void drop(F which) {
        std::erase_if(moves, [&](const auto& move) { return which(*move); });
    }
} mover;

}  // namespace

double Ease::circOut(double t) { return std::sqrt(1 - (t - 1) * (t - 1)); }

// Starts an animation for each property that has a goal.
void Tween::to(Node3D& node, double seconds, const Goal& goal, Callback done, double (*ease)(double)) {
    std::vector<Move> moves;
    for (const Property& property : properties) {
        const std::optional<double>& to = goal.*property.goal;
        bool isAnimated = to.has_value();
        if (!isAnimated) continue;
        // An earlier animation of this property ends here, without a call of its `done`.
        mover.drop([&](const Move& move) { return move.property == &property && move.node.lock().get() == &node; });
        moves.push_back({
            .node = node.self(),
            .property = &property,
            .from = property.read(node),
            .to = *to,
            .began = CacheTimer::time,
            .milliseconds = seconds * 1000,
            .ease = ease,
        });
    }
    if (moves.empty()) return;
    moves.back().done = std::move(done);  // in the last step all other properties have reached their goals already
    for (Move& move : moves) mover.begin(std::move(move));
}

void Tween::count(double from, double to, double seconds, Callback each, Callback done, double (*ease)(double)) {
    mover.drop([&](const Move& move) { return !move.property && move.each == each; });  // it is replaced
    mover.begin({
        .node = {},
        .property = nullptr,
        .each = std::move(each),
        .from = from,
        .to = to,
        .began = CacheTimer::time,
        .milliseconds = seconds * 1000,
        .ease = ease,
        .done = std::move(done),
    });
}

void Tween::stop(const Node3D& node) {
    mover.drop([&](const Move& move) { return move.property && move.node.lock().get() == &node; });
}
