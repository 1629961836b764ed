#pragma once
#include <cstdint>
#include <string>

// A guild, as lists show it.
struct Hhvo {
    int64_t id = 0;
    std::string name, huleader;
    int32_t lvl = 0, user_num = 0, severID = 0;
    int32_t index = 0;     // in the list, from 1
    int32_t type = 0;      // the player is 1 its leader, 2 a member
    int32_t shenqing = 0;  // 1 when he has asked to join

    // Of the player's own one.
    std::string desc;
    int64_t money = 0;
    int32_t state = 4;     // his post: 0 leader, 1 deputy
    int32_t gongxian = 0;  // what he has done for it
    int32_t hasAwad = 0, cangkuLvl = 0, cangTime = 0;
    int32_t zidong = 1;  // whether everybody who asks may join
};
