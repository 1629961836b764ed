#include "effects/Kind.h"

namespace {

constexpr const char* programs[] = {"billboard", "flat", "ribbon"};  // file names, by Kind::Program
constexpr double directionShapes[] = {0, 12, 13, 14};                // ids in the effect file, by Kind::Directions
constexpr double fullTurn = 360;

Value list(std::initializer_list<double> numbers) { return std::vector<Value>(numbers.begin(), numbers.end()); }

void addColour(Value& numbers, uint32_t color) {
    for (int shift : {16, 8, 0, 24}) numbers.push((color >> shift & 255) / 255.0);
}

// The numbers that the shaders read, in the order in which common.vert names them. Each row holds four.
Value constants(const Kind& kind) {
    Value numbers = list({0, kind.life.from, kind.life.to, double(kind.scattered),            //
                          kind.speed.from, kind.speed.to, kind.fall, double(kind.stretched),  //
                          kind.size.from, kind.size.to, kind.turns.from, kind.turns.to,       //
                          double(kind.sheet), double(kind.sheet), double(kind.sheet * kind.sheet), kind.loops});
    addColour(numbers, kind.born);
    addColour(numbers, kind.gone ? kind.gone : kind.born);
    for (double number : {kind.fades.from, kind.fades.to, 0.0, 0.0}) numbers.push(number);
    for (double number : kind.area) numbers.push(number);
    return numbers;
}

// The shape of the space into which the particles fly, for example a cone for those that fly upwards.
Value directionShape(const Kind& kind) {
    double height = kind.spread > 0 ? 1 / kind.spread : 1000;
    return Value::object({{"id", directionShapes[kind.directions]},
                          {"h", height},
                          {"numCols", kind.count},
                          {"numRows", 1},
                          {"angle", fullTurn / kind.count}});
}

// The rectangle of a single particle. A tail is one ribbon with a section for each particle.
Value particleShape(const Kind& kind) {
    constexpr int rectangle = 0, ribbon = 3;
    bool isTail = kind.follow == Kind::Tail;
    return Value::object({{"id", isTail ? ribbon : rectangle},
                          {"w", .5},
                          {"h", .5 * kind.length},
                          {"d", 1},
                          {"numCols", 1},
                          {"numRows", isTail ? kind.count : 1},
                          {"angle", 0}});
}

}  // namespace

// The names of the fields are those of the effect file.
Value Kind::definition() const {
    Value base = Value::object({{"diffuseTex", texture + ".png"},
                                {"isBillboard", program == Billboard},
                                {"count", follow == Tail ? 1 : count},
                                {"lifeTimeMin", life.from},
                                {"lifeTimeMax", life.to},
                                {"isAddRandomLifeTime", scattered},
                                {"randomStartTime", 0},
                                {"loop", 0},  // the shader itself counts how often each particle has appeared
                                {"isPosAdder", follow != Effect},
                                {"shape", particleShape(*this)},
                                {"blend", shines ? "add" : "layer"},
                                {"culling", "none"},
                                {"depthMask", false}});
    if (directions != Still) base.set("velocityShape", directionShape(*this));
    Value movement = Value::object({{"delay", delay},
                                    {"liftTime", loops > 0 ? life.to * (loops + scattered) : 0},
                                    {"startPos", list({at[0], 2 * at[1], at[2]})}});
    Value following = Value::object({{"followstype", follow - 1},
                                     {"followspeed", .4},
                                     {"numLine", 1},
                                     {"posMin", list({0, -size.from, 0})},
                                     {"posMax", list({0, size.from, 0})}});
    Value shader = std::vector<Value>{programs[program], constants(*this), list({shines ? 0.0 : 1.0})};
    return Value::object({{"basedata", base}, {"movedata", movement}, {"followdata", following}, {"shader", shader}});
}
