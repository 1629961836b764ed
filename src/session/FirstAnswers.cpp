/*
 * Stores the server's calendar and task list for other code, and raises `areThere` once the tasks
 * arrive, are refused or the timer ends.
 */
#include "session/FirstAnswers.h"

#include "gamedata/DateUtil.h"
#include "screens/TaskDataManager.h"
#include "session/events.h"
#include "session/messages.h"

FirstAnswers::FirstAnswers() {
    constexpr int patience = 3000;  // milliseconds: better late than never
    request(Events::s_opendtimenums, 100639);
    reply(500639, [](const OpenData& dates) { DateUtil::openData() = dates; });
    // It comes second.
    reply(500905, [this](const std::vector<TaskState>& states) {
        TaskDataManager::Tasks all;
        for (const TaskState& task : states) all.push_back({task.id, task.state, task.value, task.total});
        session<TaskDataManager>().setTaskdata(all);
        areThere = true;
    });
    refused(500905, [this] { areThere = true; });
    // Counts from construction, not from start(). Afterwards the flag doesn't prove that either
    // answer came.
    doOnce(patience, [this] { areThere = true; });
}

// The calendar is asked for first, because the tasks' answer alone ends the wait.
void FirstAnswers::start() { SendEvent(Events::s_opendtimenums), con.Send(100905); }

static const Controller<FirstAnswers> firstAnswers;
