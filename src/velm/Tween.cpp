#include "velm/Tween.h"

#include "base/clock.h"
#include "base/lists.h"
#include "velm/UIProgressBar.h"

namespace {

// A number of a node that can be moved.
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

// One number on its way.
struct Move {
    std::weak_ptr<Node3D> node;
    const Property* property;  // none when it only counts
    Callback each;
    double from, to;
    double began, milliseconds;
    double (*ease)(double);
    Callback done;

    bool alive() const { return property ? !node.expired() : each.alive(); }
    bool over() const { return CacheTimer::time - began >= milliseconds; }
    void step() const {
        double value = over() ? to : from + (to - from) * ease((CacheTimer::time - began) / milliseconds);
        if (!property) each(value);
        else if (auto target = node.lock()) property->write(*target, value);
    }
};

struct Mover : Owner {
    std::vector<std::shared_ptr<const Move>> moves;

    void begin(Move move) {
        moves.push_back(std::make_shared<const Move>(std::move(move)));
        doFrameLoop(1, &Mover::tick);
    }
    // A step may begin others, or stop them.
    void tick() {
        auto now = moves;
        for (const auto& move : now) {
            if (!has(moves, move)) continue;
            if (move->alive()) move->step();
            if (move->alive() && !move->over()) continue;
            std::erase(moves, move);
            move->done();
        }
        if (moves.empty()) clearTimer(&Mover::tick);
    }
    template <class F> void drop(F which) {
        std::erase_if(moves, [&](const auto& move) { return which(*move); });
    }
} mover;

}  // namespace

double Ease::circOut(double t) { return std::sqrt(1 - (t - 1) * (t - 1)); }

void Tween::to(Node3D& node, double seconds, const Goal& goal, Callback done, double (*ease)(double)) {
    std::vector<Move> moves;
    for (const Property& property : properties) {
        const std::optional<double>& to = goal.*property.goal;
        if (!to) continue;
        mover.drop([&](const Move& move) { return move.property == &property && move.node.lock().get() == &node; });
        moves.push_back(
            {node.self(), &property, {}, property.read(node), *to, CacheTimer::time, seconds * 1000, ease, {}});
    }
    if (moves.empty()) return;
    moves.back().done = std::move(done);  // the last one to be set
    for (Move& move : moves) mover.begin(std::move(move));
}

void Tween::count(double from, double to, double seconds, Callback each, Callback done, double (*ease)(double)) {
    mover.drop([&](const Move& move) { return !move.property && move.each == each; });
    mover.begin({{}, nullptr, std::move(each), from, to, CacheTimer::time, seconds * 1000, ease, std::move(done)});
}

void Tween::stop(const Node3D& node) {
    mover.drop([&](const Move& move) { return move.property && move.node.lock().get() == &node; });
}
