#include "engine/effects/Particle.h"

#include "base/Log.h"
#include "engine/core/Engine3D.h"
#include "engine/core/MeshUtils.h"
#include "engine/effects/ParticleShape.h"

#include <limits>

namespace {

constexpr double never = std::numeric_limits<double>::infinity();
constexpr int mostVertices = 65535;  // of one mesh, because an index has 16 bits

std::optional<Vector3D> vectorIn(const Value& record, const char* name) {
    if (record[name].isNull()) return std::nullopt;
    return ParticleShape::toVector(record[name]);
}

// The scale that is the same for all particles at all times. The mesh is made in that size. If the definition has
// different values for the smallest and the largest scale, the GPU program scales each particle.
double commonScale(const Value& base) {
    double scale = 1;
    for (auto [smallest, largest] : {std::pair{"scaleMin", "scaleMax"}, {"timeScaleMin", "timeScaleMax"}}) {
        bool isCommon = base.d(smallest) != 0 && base.d(smallest) == base.d(largest);
        if (isCommon) scale *= base.d(smallest);
    }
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
    bool endsByItself = loop > 0;
    if (liftTime == 0 && endsByItself) liftTime = std::max(lifeTimeMin, lifeTimeMax) * (loop + 1);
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
    // The mesh of a single particle, which is then copied.
    std::shared_ptr<Drawable3D> single = shapeBase ? shapeBase : ParticleShape::create(base["shape"]);
    if (!single || !single->indexBufferSet) return nullptr;
    randomStep = single->xyz->num();
    int count = Engine3D::isSoftware ? 1 : base.i("count");  // without a GPU more particles would take too long
    int mostCopies = std::max(1, mostVertices / randomStep);
    auto all = MeshUtils::mul(*single, std::clamp(count, 1, mostCopies));
    all->random = MeshUtils::computeRandom(*all, randomStep);
    ParticleShape::transform(all->xyz->data, base["shape"], commonScale(base));
    if (!directions.isNull())
        all->velocityShape = ParticleShape::createDirections(directions, all->xyz->num(), randomStep);
    // The particles are drawn even if their model lacks the colours that the definition asks for.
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
