#pragma once
#include "Deeds.h"
#include "features/tasks/messages.h"

namespace demo {

// What a character has to do, by the rows of the tables of tasks.
class Tasks {
public:
    static constexpr const char* saved = "tasks";
    explicit Tasks(Role& role);
    template <class S> void body(S& s) { s(open_); }

    std::vector<TaskState> list() const;
    void take(int32_t id);
    void giveUp(int32_t id);
    // Gives the reward, and the tasks that follow. Throws Refused when it can't be handed in.
    void handIn(int32_t id);
    // Something that one of them may wait for.
    void count(Deed deed, int32_t what, int32_t times);

private:
    struct Open {
        int32_t state = 0, value = 0;
    };
    void update(int32_t id, Open& task, int32_t value);
    void tell(int32_t id, TaskPush::Change change) const;

    Role& role_;
    std::map<int32_t, Open> open_;
};

}  // namespace demo
