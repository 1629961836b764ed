#pragma once
#include "base/owner.h"

#include <memory>

class GameClip2D;
class NewbieView;
class youshangUI;

// The button that leads to all bosses. A bar below it fills until the guard of the temple's treasure is back.
class BossGroup : public Owner {
public:
    explicit BossGroup(youshangUI& bar);
    ~BossGroup() override;

    void show(bool on);
    void opened();  // a tap on it needs no guide any more

private:
    double waited() const;
    void updateShenMiData();

    youshangUI& bar_;
    std::shared_ptr<GameClip2D> glow_;
    std::shared_ptr<NewbieView> arrow_;
    int32_t back_ = 0;  // when he is there again, in seconds of the server
    bool isShown_ = true, wasFull_ = false;
};
