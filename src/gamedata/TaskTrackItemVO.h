#pragma once
#include "gamedata/Definitions.h"
#include "gamedata/RouteTarget.h"

// A task that the player has or can take. What its row says is read where it is asked for.
struct TaskTrackItemVO {
    enum State { Gone = -1, GENERAL, UNACCEPT, ACCEPT, ACCEPTED, DELIVER, DELIVERED };
    enum Type { T_truck = 1, T_fuben, T_routine, T_tafang, T_loop, T_zhixian, T_chargeDart, T_xuanshang, T_OTHER };
    enum Change { Kept, U_ADD, U_DEL, U_UPD };

    int32_t tID = 0, tState = GENERAL;
    int32_t value = 0, total = 0;            // how much is done; how much there is to do, when the row doesn't say it
    int32_t num = 1, maxNum = 1;             // which time today, of how many
    int32_t exeType = Kept;                  // what an update did to it
    std::shared_ptr<const Value> made = {};  // in place of its row, when no table has it

    const Value& row() const { return made ? *made : Definitions::getTask(tID); }
    int32_t typeindex() const { return tID / 100000000; }
    // Whether there is only one task of its type at a time.
    bool fugai() const;

    std::string taskname() const { return row().s("name"); }
    std::string target() const { return row().s("target"); }
    std::string showinfo() const { return row()["accept"].s("detail"); }
    std::string other() const { return row()["execute"]["other"][0].s("type"); }
    bool isSuperTask(std::string_view kind) const;  // by the first word of `other`
    // He is still to use a thing with this effect, also where it does nothing else for him.
    bool asksFor(std::string_view effect) const;
    int32_t acceptLvl() const { return row()["accept"].i("min_level"); }
    int32_t acceptid() const { return row()["accept"].i("talk"); }
    int32_t talknpcid() const { return row()["execute"].i("talk"); }
    int32_t completeid() const { return row()["complete"].i("talk"); }
    int32_t totalValue() const { return row()["execute"]["kill"][0].i("amount", total); }
    int32_t autofly() const { return row()["extend"].i("clound"); }
    const Value& goods() const { return row()["award"]["goods"]; }

    // What the tracker says now. Places in it are routes, see RouteTarget.
    std::string trackText() const;
    // Where it only names a place, he fights whoever is there.
    std::optional<AutoRouteVO> autoRoute() const;
    // The monster that it leads to, perhaps any; 0 for all else.
    int32_t animalId() const;
};
