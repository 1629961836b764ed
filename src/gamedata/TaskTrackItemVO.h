#pragma once
#include "gamedata/Definitions.h"
#include "gamedata/RouteTarget.h"

// A task that the player has accepted or can accept. The fields are his progress. The functions return what the task's
// row in the table says.
struct TaskTrackItemVO {
    enum State { Gone = -1, GENERAL, UNACCEPT, ACCEPT, ACCEPTED, DELIVER, DELIVERED };
    enum Type { T_truck = 1, T_fuben, T_routine, T_tafang, T_loop, T_zhixian, T_chargeDart, T_xuanshang, T_OTHER };
    enum Change { Kept, U_ADD, U_DEL, U_UPD };

    int32_t tID = 0, tState = GENERAL;
    int32_t value = 0, total = 0;  // how much is done, such as killed monsters. `total` is only set if the row lacks it
    int32_t num = 1, maxNum = 1;   // how often the player has begun such a task today, and how often he may
    int32_t exeType = Kept;        // how the latest message from the server has changed the task
    std::shared_ptr<const Value> made = {};  // used instead of a row, for tasks that are in no table

    const Value& row() const { return made ? *made : Definitions::getTask(tID); }
    int32_t typeindex() const { return tID / 100000000; }  // the Type
    // Whether the player can only have one task of this type at a time.
    bool fugai() const;

    std::string taskname() const { return row().s("name"); }
    std::string target() const { return row().s("target"); }
    std::string showinfo() const { return row()["accept"].s("detail"); }
    std::string other() const { return row()["execute"]["other"][0].s("type"); }
    // Some tasks have a special kind, which is the first word of other(). Returns whether this is `kind`.
    bool isSuperTask(std::string_view kind) const;
    // Whether the player must use an item with this effect for the task, and hasn't done so yet.
    bool asksFor(std::string_view effect) const;
    int32_t acceptLvl() const { return row()["accept"].i("min_level"); }
    int32_t acceptid() const { return row()["accept"].i("talk"); }
    int32_t talknpcid() const { return row()["execute"].i("talk"); }
    int32_t completeid() const { return row()["complete"].i("talk"); }
    int32_t totalValue() const { return row()["execute"]["kill"][0].i("amount", total); }
    int32_t autofly() const { return row()["extend"].i("clound"); }
    const Value& goods() const { return row()["award"]["goods"]; }

    // The text in the list of tasks, which says what the player must do now. It contains places, see RouteTarget.
    std::string trackText() const;
    // Returns the goal to which the player's character walks for the task. It is the last place in trackText(). If no
    // monster or NPC is given there, the player fights any monsters at that place.
    std::optional<AutoRouteVO> autoRoute() const;
    // Returns the id of the monster that the player must fight for the task now, or AutoRouteVO::anyMonster if any will
    // do. 0 if he must do something else.
    int32_t animalId() const;
};
