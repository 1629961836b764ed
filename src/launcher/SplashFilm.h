#pragma once
#include "platform/Film.h"
#include "velm/UIBase3D.h"

class Image3D;
class TextureSet;

// Covers the screen with a film, once. A tap ends it as well.
class SplashFilm : public UIBase3D {
public:
    // The bytes of its file.
    SplashFilm(const std::string& file, Callback ended);
    ~SplashFilm() override;

    bool canPlay() const { return texture_ != nullptr; }
    void setSize(double w, double h) override;

private:
    void play();
    void end();

    Film film_;
    std::shared_ptr<TextureSet> texture_;
    Image3D& picture_;
    Callback ended_;
    double began_ = 0;
    int sound_ = 0;
};
