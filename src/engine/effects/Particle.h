#pragma once
#include "base/value.h"
#include "engine/core/Matrix3D.h"
#include "engine/effects/ParticleMaterial3.h"

class Drawable3D;
class TextureSet;

// A kind of particles, read once from its definition and shared by all effects that show it. Times are milliseconds.
class Particle {
public:
    Particle(std::string name, const Value& definition);

    // All of them in one mesh, made when they are drawn for the first time. Null while there is nothing to draw.
    const std::shared_ptr<Drawable3D>& drawable();
    void dispose() { drawable_ = nullptr; }
    // What was missing, when it comes. Without a model a simple shape stands in for it.
    void setTexture(std::shared_ptr<TextureSet> texture);
    void setModel(std::shared_ptr<Drawable3D> model);

    const std::string name;
    const Value definition;
    ParticleMaterial3 material;
    std::shared_ptr<TextureSet> diffuseTex;
    std::shared_ptr<Drawable3D> shapeBase;  // the model that each is a copy of, instead of a simple shape
    std::string textureKey, meshKey;        // files that it waits for
    int randomStep = 1;                     // vertices of each

    // A particle lives between these times, and begins anew. After `loop` lives all have ended; 0 is never.
    double lifeTimeMin, lifeTimeMax, loop;
    bool isAddRandomLifeTime;  // each begins at another time
    double randomStartTime;    // of a life, up to which they have lived already when they begin

    // The point that they come from begins and ends, and moves a little in each frame.
    double delay, liftTime;
    std::optional<Vector3D> startPos, startRotation;
    Vector3D posVelocity, rotVelocity;

private:
    std::shared_ptr<Drawable3D> createMesh();

    std::shared_ptr<Drawable3D> drawable_;
};
