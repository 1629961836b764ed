#include "effects/Kind.h"

namespace {

constexpr const char* programs[] = {"billboard", "flat", "ribbon"};
constexpr double directionShapes[] = {0, 12, 13, 14};
constexpr double turn = 360;

Value list(std::initializer_list<double> numbers) { return std::vector<Value>(numbers.begin(), numbers.end()); }

void addColour(Value& numbers, uint32_t color) {
    for (int shift : {16, 8, 0, 24}) numbers.push((color >> shift & 255) / 255.0);
}

// In the order of common.vert.
Value constants(const Kind& kind) {
    Value all = list({0, kind.life.from, kind.life.to, double(kind.scattered),            //
                      kind.speed.from, kind.speed.to, kind.fall, double(kind.stretched),  //
                      kind.size.from, kind.size.to, kind.turns.from, kind.turns.to,       //
                      double(kind.sheet), double(kind.sheet), double(kind.sheet * kind.sheet), kind.loops});
    addColour(all, kind.born);
    addColour(all, kind.gone ? kind.gone : kind.born);
    for (double number : {kind.fades.from, kind.fades.to, 0.0, 0.0}) all.push(number);
    for (double number : kind.area) all.push(number);
    return all;
}

Value directions(const Kind& kind) {
    double height = kind.spread > 0 ? 1 / kind.spread : 1000;
    return Value::object({{"id", directionShapes[kind.directions]},
                          {"h", height},
                          {"numCols", kind.count},
                          {"numRows", 1},
                          {"angle", turn / kind.count}});
}

}  // namespace

Value Kind::definition() const {
    bool tail = follow == Tail;
    Value shape = Value::object({{"id", tail ? 3 : 0},
                                 {"w", .5},
                                 {"h", .5 * length},
                                 {"d", 1},
                                 {"numCols", 1},
                                 {"numRows", tail ? count : 1},
                                 {"angle", 0}});
    Value base = Value::object({{"diffuseTex", texture + ".png"},
                                {"isBillboard", program == Billboard},
                                {"count", tail ? 1 : count},
                                {"lifeTimeMin", life.from},
                                {"lifeTimeMax", life.to},
                                {"isAddRandomLifeTime", scattered},
                                {"randomStartTime", 0},
                                {"loop", 0},  // the program counts the lives of each
                                {"isPosAdder", follow != Effect},
                                {"shape", shape},
                                {"blend", shines ? "add" : "layer"},
                                {"culling", "none"},
                                {"depthMask", false}});
    if (directions != Still) base.set("velocityShape", ::directions(*this));
    Value move = Value::object({{"delay", delay},
                                {"liftTime", loops > 0 ? life.to * (loops + scattered) : 0},
                                {"startPos", list({at[0], 2 * at[1], at[2]})}});
    Value ahead = Value::object({{"followstype", follow - 1},
                                 {"followspeed", .4},
                                 {"numLine", 1},
                                 {"posMin", list({0, -size.from, 0})},
                                 {"posMax", list({0, size.from, 0})}});
    Value shader = std::vector<Value>{programs[program], constants(*this), list({shines ? 0.0 : 1.0})};
    return Value::object({{"basedata", base}, {"movedata", move}, {"followdata", ahead}, {"shader", shader}});
}
