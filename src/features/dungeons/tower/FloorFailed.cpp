/*
 * Gives WayOut the window together with the order for leaving, so that the button and the
 * countdown of 15 seconds share one way out.
 */
#include "features/dungeons/tower/FloorFailed.h"

#include "screens/widgets/TaskUtil.h"
#include "script/session.h"
#include "world/notices/WayOut.h"

FloorFailed::FloorFailed(Order leave, std::string_view document)
    : tongtianta_shibaiUI(document), leave_(std::move(leave)) {
    // The name of each of these buttons is itself the string that TaskUtil::exeStr() runs.
    for (UIButton* link : {&equipmentButton, &strengthButton, &skillsButton, &shopButton})
        click(*link, [link] { TaskUtil::exeStr(link->name); });
    click(leaveButton, [] { session<WayOut>().take(); });
}

void FloorFailed::show() {
    constexpr int secondsToRead = 15;
    session<WayOut>().open(*this, secondsToRead, leave_, timeLabel);
}
