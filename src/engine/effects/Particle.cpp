#include "engine/effects/Particle.h"

#include "base/Log.h"
#include "engine/core/Engine3D.h"
#include "engine/core/MeshUtils.h"
#include "engine/effects/ParticleShape.h"

#include <limits>

namespace {

constexpr double never = std::numeric_limits<double>::infinity();
constexpr int mostVertices = 65535;

std::optional<Vector3D> vectorIn(const Value& record, const char* name) {
    return record[name].isNull() ? std::nullopt : std::optional(ParticleShape::toVector(record[name]));
}

// A size that all have belongs to the mesh; others are the program's work.
double commonScale(const Value& base) {
    double scale = 1;
    for (auto [from, to] : {std::pair{"scaleMin", "scaleMax"}, {"timeScaleMin", "timeScaleMax"}})
        if (base.d(from) != 0 && base.d(from) == base.d(to)) scale *= base.d(from);
    return scale;
}

}  // namespace

Particle::Particle(std::string name, const Value& definition)
    : name(std::move(name)), definition(definition), material(definition) {
    const Value &base = definition["basedata"], &move = definition["movedata"];
    lifeTimeMin = base.d("lifeTimeMin");
    lifeTimeMax = base.d("lifeTimeMax");
    loop = base.d("loop");
    isAddRandomLifeTime = base.b("isAddRandomLifeTime");
    randomStartTime = base.d("randomStartTime");
    delay = move.d("delay", never);
    liftTime = move.d("liftTime");
    if (liftTime == 0 && loop > 0) liftTime = std::max(lifeTimeMin, lifeTimeMax) * (loop + 1);
    startPos = vectorIn(move, "startPos");
    startRotation = vectorIn(move, "startRotation");
    posVelocity = ParticleShape::toVector(move["posVelocity"]);
    rotVelocity = ParticleShape::toVector(move["rotVelocity"]);
}

const std::shared_ptr<Drawable3D>& Particle::drawable() {
    if (!drawable_ && meshKey.empty()) drawable_ = createMesh();
    return drawable_;
}

std::shared_ptr<Drawable3D> Particle::createMesh() {
    const Value &base = definition["basedata"], &directions = base["velocityShape"];
    std::shared_ptr<Drawable3D> one = shapeBase ? shapeBase : ParticleShape::create(base["shape"]);
    if (!one || !one->indexBufferSet) return nullptr;
    randomStep = one->xyz->num();
    int count = Engine3D::isSoftware ? 1 : base.i("count");
    auto all = MeshUtils::mul(*one, std::clamp(count, 1, std::max(1, mostVertices / randomStep)));
    all->random = MeshUtils::computeRandom(*all, randomStep);
    ParticleShape::transform(all->xyz->data, base["shape"], commonScale(base));
    if (!directions.isNull())
        all->velocityShape = ParticleShape::createDirections(directions, all->xyz->num(), randomStep);
    if (base.b("isUseColorBuff") && !all->color) Log::error(name, "useColorBuff error");
    return all;
}

void Particle::setTexture(std::shared_ptr<TextureSet> texture) {
    diffuseTex = std::move(texture);
    textureKey.clear();
}

void Particle::setModel(std::shared_ptr<Drawable3D> model) {
    shapeBase = std::move(model);
    meshKey.clear();
}
