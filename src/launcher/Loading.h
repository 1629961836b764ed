#pragma once
#include "velm/UIBase3D.h"

class UILabel;
class UILoader;

// A plain loading screen: a bar, what is being done, and the notice on healthy play.
class Loading : public UIBase3D {
public:
    Loading();
    void setLables(std::string_view text);
    const std::string& getText() const;
    void setpercent(int percent);

private:
    UILoader &frame_, &bar_;
    UILabel &label_, &notice_;
};
