#include "engine/effects/ParticlePosModifier.h"

#include "base/clock.h"
#include "base/random.h"
#include "engine/core/Drawable3D.h"
#include "engine/effects/ParticleNode.h"
#include "engine/effects/ParticleShape.h"

namespace {

enum SourceKind { Lines, Ribbon, LeftBehind };

// Points about the effect from which particles come: from one to another, or the effect's own place.
class Source {
public:
    Source(const Value& followdata, bool mayBePoint) {
        const Value &from = followdata["posMin"], &to = followdata["posMax"];
        if (from.isNull() || (to.isNull() && !mayBePoint)) return;
        from_ = ParticleShape::toVector(from);
        to_ = ParticleShape::toVector(to.isNull() ? from : to);
    }
    Vector3D at(const Matrix3D& effect, float part) const {
        Vector3D place = from_ + (to_ - from_) * part;
        place[3] = 1;
        return effect * place;
    }

private:
    Vector3D from_{}, to_{};
};

class Places {
public:
    explicit Places(std::vector<float>& numbers) : numbers_(numbers) {}
    Vector3D operator[](size_t vertex) const {
        const float* at = &numbers_[3 * vertex];
        return Vector3D{at[0], at[1], at[2], 1};
    }
    void set(size_t vertex, size_t count, const Vector3D& place) {
        for (size_t end = std::min(vertex + count, size()); vertex < end; ++vertex)
            for (int k = 0; k < 3; ++k) numbers_[3 * vertex + k] = place[k];
    }
    size_t size() const { return numbers_.size() / 3; }

private:
    std::vector<float>& numbers_;
};

// Chains behind the effect: each group of vertices draws nearer to the one before it.
class BaseParticlePosModifier : public ParticlePosModifier {
public:
    BaseParticlePosModifier(const Value& followdata, bool ribbon)
        : source_(followdata, true),
          speed_(static_cast<float>(followdata.d("followspeed"))),
          lines_(ribbon ? 2 : std::max(1, followdata.i("numLine"))),
          ribbon_(ribbon) {}

    void update(const ParticleNode& node, std::vector<float>& numbers) override {
        Places places(numbers);
        Matrix3D effect = node.parent()->matrix();
        size_t step = ribbon_ ? 1 : node.particle->randomStep, chains = lines_;
        // A ribbon reaches the second point, lines are spread before it.
        std::vector<Vector3D> ahead;
        for (size_t i = 0; i < chains; ++i) ahead.push_back(source_.at(effect, float(i) / float(ribbon_ ? 1 : chains)));
        for (size_t group = 0; group * step < places.size(); ++group) {
            Vector3D& leader = ahead[group % chains];
            Vector3D now = places[group * step];
            if (!first_ && group >= chains) leader = now + (leader - now) * speed_;
            places.set(group * step, step, leader);
        }
        first_ = false;
    }

private:
    Source source_;
    float speed_;
    int lines_;
    bool ribbon_, first_ = true;
};

// Each particle stays where it was born, and is born again where the effect is then.
class FollowParticlePosModifier : public ParticlePosModifier {
public:
    explicit FollowParticlePosModifier(const Value& followdata) : source_(followdata, false) {}

    void update(const ParticleNode& node, std::vector<float>& numbers) override {
        Places places(numbers);
        Particle& particle = *node.particle;
        const std::vector<float>& random = particle.drawable()->random->data;
        Matrix3D effect = node.parent()->matrix();
        size_t step = particle.randomStep;
        lives_.resize(places.size() / step, -1);
        for (size_t i = 0; i < lives_.size(); ++i) {
            const float* own = &random[4 * i * step];
            double life = std::max(1.0, std::lerp(particle.lifeTimeMin, particle.lifeTimeMax, own[0]));
            double lived = (CacheTimer::time - node.startTime) / life - (particle.isAddRandomLifeTime ? own[1] : 0);
            if (lived >= 0 && int(lived) <= lives_[i]) continue;
            lives_[i] = lived < 0 ? -1 : int(lived);
            places.set(i * step, step, source_.at(effect, chance()));
        }
    }

private:
    Source source_;
    std::vector<int> lives_;  // of each particle, the one in which it was placed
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
