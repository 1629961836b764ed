#pragma once
#include "base/value.h"
#include "engine/core/Matrix3D.h"
#include "engine/effects/ParticleMaterial3.h"

class Drawable3D;
class TextureSet;

// One kind of particles, such as the sparks of an explosion. It is read once from its definition, and shared by all
// effects that show it. All times are in milliseconds.
class Particle {
public:
    Particle(std::string name, const Value& definition);

    // Returns the mesh that contains all particles of this kind. The mesh is made when the particles are drawn for the
    // first time. The result is null as long as the model of the particles is being loaded, or if the definition has no
    // usable shape.
    const std::shared_ptr<Drawable3D>& drawable();
    void dispose() { drawable_ = nullptr; }
    // Called when the texture or the model was loaded. If the model is null, the shape of the definition is used.
    void setTexture(std::shared_ptr<TextureSet> texture);
    void setModel(std::shared_ptr<Drawable3D> model);

    const std::string name;
    const Value definition;
    ParticleMaterial3 material;
    std::shared_ptr<TextureSet> diffuseTex;
    std::shared_ptr<Drawable3D> shapeBase;  // the model of a single particle; null: the shape of the definition
    std::string textureKey, meshKey;        // the files that are being loaded; empty when there is nothing to wait for
    int randomStep = 1;                     // how many vertices a single particle has

    // Each particle lives for a random time between the first two values, and is then born again. `loop` is how many
    // times it lives; 0 means without end.
    double lifeTimeMin, lifeTimeMax, loop;
    bool isAddRandomLifeTime;  // whether the particles are born at different times
    double randomStartTime;    // which share of a life may have passed already when the effect begins, from 0 to 1

    // The following values hold for all particles of this kind together. The particles are shown `delay` milliseconds
    // after the effect has begun, and removed `liftTime` milliseconds later, or never if that is 0. In each frame they
    // move by `posVelocity` and turn by `rotVelocity`.
    double delay, liftTime;
    std::optional<Vector3D> startPos, startRotation;
    Vector3D posVelocity, rotVelocity;

private:
    std::shared_ptr<Drawable3D> createMesh();

    std::shared_ptr<Drawable3D> drawable_;
};
