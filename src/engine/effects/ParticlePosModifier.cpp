#include "engine/effects/ParticlePosModifier.h"

#include "base/clock.h"
#include "base/random.h"
#include "engine/core/Drawable3D.h"
#include "engine/effects/ParticleNode.h"
#include "engine/effects/ParticleShape.h"

namespace {

// The values of `followstype` in the definition.
enum ModifierKind { Lines, Ribbon, LeftBehind };

// Where particles are born: on the line from one point to another, both in the coordinates of the effect. Without these
// points in the definition it is the effect's own place.
class Source {
public:
    // With `mayBePoint`, a definition without the second point means a single point.
    Source(const Value& followdata, bool mayBePoint) {
        const Value &from = followdata["posMin"], &to = followdata["posMax"];
        if (from.isNull() || (to.isNull() && !mayBePoint)) return;
        from_ = ParticleShape::toVector(from);
        to_ = ParticleShape::toVector(to.isNull() ? from : to);
    }
    // A point of the line in the coordinates of the effect's parent. `share` is 0 for its start and 1 for its end.
    Vector3D at(const Matrix3D& effect, float share) const {
        Vector3D place = from_ + (to_ - from_) * share;
        place[3] = 1;
        return effect * place;
    }

private:
    Vector3D from_{}, to_{};
};

// Reads and writes the places of the vertices, which are a plain list of numbers.
class Places {
public:
    explicit Places(std::vector<float>& numbers) : numbers_(numbers) {}
    Vector3D operator[](size_t vertex) const {
        const float* at = &numbers_[3 * vertex];
        return Vector3D{at[0], at[1], at[2], 1};
    }
    // Gives `count` vertices this place, from the vertex `first` on.
    void set(size_t first, size_t count, const Vector3D& place) {
        size_t end = std::min(first + count, size());
        for (size_t vertex = first; vertex < end; ++vertex)
            for (int k = 0; k < 3; ++k) numbers_[3 * vertex + k] = place[k];
    }
    size_t size() const { return numbers_.size() / 3; }

private:
    std::vector<float>& numbers_;
};

// Makes one or several chains of particles behind the effect. The first particle of a chain lies at the effect, and
// each other one moves towards the particle before it. A ribbon is two chains of single vertices: its left and right
// edge.
class BaseParticlePosModifier : public ParticlePosModifier {
public:
    BaseParticlePosModifier(const Value& followdata, bool ribbon)
        : source_(followdata, true),
          speed_(static_cast<float>(followdata.d("followspeed"))),
          chains_(ribbon ? 2 : std::max(1, followdata.i("numLine"))),
          isRibbon_(ribbon) {}

    void update(const ParticleNode& node, std::vector<float>& numbers) override {
        Places places(numbers);
        Matrix3D effect = node.parent()->matrix();
        size_t verticesEach = isRibbon_ ? 1 : node.particle->randomStep;
        // For each chain the place of the particle that was placed last. The next particle of the chain moves towards
        // it. The particles belong to the chains in turn.
        std::vector<Vector3D> leaders = startPlaces(effect);
        for (size_t particle = 0; particle * verticesEach < places.size(); ++particle) {
            size_t firstVertex = particle * verticesEach;
            Vector3D& leader = leaders[particle % chains_];
            Vector3D place = leader;
            bool isFirstOfChain = particle < chains_;
            if (!isFirstFrame_ && !isFirstOfChain) {
                Vector3D previous = places[firstVertex];
                place = previous + (leader - previous) * speed_;
            }
            places.set(firstVertex, verticesEach, place);
            leader = place;
        }
        isFirstFrame_ = false;
    }

private:
    // Where each chain begins. The two edges of a ribbon begin at the two ends of the source; other chains are spread
    // evenly over it, and none begins at its end.
    std::vector<Vector3D> startPlaces(const Matrix3D& effect) const {
        std::vector<Vector3D> places;
        size_t parts = isRibbon_ ? 1 : chains_;
        for (size_t chain = 0; chain < chains_; ++chain)
            places.push_back(source_.at(effect, float(chain) / float(parts)));
        return places;
    }

    Source source_;
    float speed_;  // which share of the way to its leader a particle moves in each frame
    size_t chains_;
    bool isRibbon_, isFirstFrame_ = true;
};

// Leaves each particle where it was born, while the effect moves on. At the end of its life the particle is born again
// at the new place of the effect.
class FollowParticlePosModifier : public ParticlePosModifier {
public:
    explicit FollowParticlePosModifier(const Value& followdata) : source_(followdata, false) {}

    void update(const ParticleNode& node, std::vector<float>& numbers) override {
        Places places(numbers);
        Particle& particle = *node.particle;
        const std::vector<float>& random = particle.drawable()->random->data;
        Matrix3D effect = node.parent()->matrix();
        size_t verticesEach = particle.randomStep;
        lives_.resize(places.size() / verticesEach, notBorn);
        for (size_t i = 0; i < lives_.size(); ++i) {
            // The GPU program computes the life of a particle from the same random numbers.
            const float* randomNumbers = &random[4 * i * verticesEach];
            double lifeTime = std::max(1.0, std::lerp(particle.lifeTimeMin, particle.lifeTimeMax, randomNumbers[0]));
            // The next two values are counted in lives: 2.5 is the middle of the third one.
            double firstBirth = particle.isAddRandomLifeTime ? randomNumbers[1] : 0;
            double passedLives = (CacheTimer::time - node.startTime) / lifeTime - firstBirth;
            int life = passedLives < 0 ? notBorn : int(passedLives);
            bool staysInPlace = life != notBorn && life <= lives_[i];
            if (staysInPlace) continue;
            lives_[i] = life;
            places.set(i * verticesEach, verticesEach, source_.at(effect, chance()));
        }
    }

private:
    static constexpr int notBorn = -1;

    Source source_;
    std::vector<int> lives_;  // for each particle, the number of the life for which it was placed last, from 0
};

}  // namespace

std::unique_ptr<ParticlePosModifier> ParticlePosModifier::create(const Value& followdata) {
    switch (followdata.i("followstype")) {
        case Lines: return std::make_unique<BaseParticlePosModifier>(followdata, false);
        case Ribbon: return std::make_unique<BaseParticlePosModifier>(followdata, true);
        case LeftBehind: return std::make_unique<FollowParticlePosModifier>(followdata);
        default: return nullptr;
    }
}
