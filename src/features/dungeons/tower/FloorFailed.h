#pragma once
#include "screens/widgets/Countdown.h"
#include "tongtianta_shibaiUI.h"

// The fight for a floor is lost. Leads out after some seconds, and before that to what makes one stronger.
class FloorFailed : public tongtianta_shibaiUI {
public:
    void show() override;
    void removedFromStage() override { left_.stop(); }

protected:
    explicit FloorFailed(std::string_view document = "tongtianta_shibai");
    virtual void leave() = 0;

private:
    void end() { close(), leave(); }

    Countdown left_{wenzi};
};
