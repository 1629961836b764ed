#pragma once
#include "base/value.h"
#include "features/goals/road/messages.h"
#include "net/BaseControl.h"

// The road of conquest: stages with tasks, and prizes for so many of them.
class XinZhengFuMange : public BaseControl {
public:
    enum State : int32_t { Open, Claimable, Taken };

    XinZhengFuMange();
    void start() override { con.Send(102501); }

    // Rows of the player's stage; none before the server has told of it.
    const Value& getListRen() const;
    const Value& getListAwrd() const;
    static bool hasDayCome(const Value& task);
    RoadTask single(const Value& task) const;
    bool isReached(const Value& task) const { return single(task).num >= task.i("amount"); }
    int32_t single2(const Value& prize) const;

    bool ZhenFuZhiluOver() const;
    bool showGanBoo() const;
    std::string skin() const;

private:
    void changed();

    RoadState zhenfuDate_;
};
