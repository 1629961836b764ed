#pragma once
#include "velm/UIBase3D.h"

// A notice that has to be answered: it takes every tap outside of its buttons, and goes with the answer.
class Malert : public UIBase3D {
public:
    // With a second callback it has a second button, for no.
    Malert(std::string_view text, Callback yes, Callback no = {});
    void updateLayout() override;

private:
    void addButton(const char* key, const char* name, double x, const Callback& answer);

    Callback yes_, no_;
    UIBase3D &veil_, &panel_;
};
