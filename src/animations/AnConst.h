#pragma once
#include <cstdint>

// The numbers by which servers, files and tables call directions and actions.
struct AnConst {
    // Clockwise from up. Files hold the first five; the others are drawn flipped.
    enum Direction { UP = 1, RIGHT_UP, RIGHT, RIGHT_DOWN, DOWN, LEFT_DOWN, LEFT, LEFT_UP };

    enum Action {
        PICTURE = -100,  // one that doesn't move
        STAND = 0,
        WALK,
        RUN,
        DIE,
        HURT,
        TOFIGHT,
        ATTACK,
        Magic,
        FLY,  // a dash
        Creat,
        waKuang,
        YUNXUAN,
        STAND_M,  // the same in twice as many frames
        WALK_M,
        RUN_M,
        STAND_R,  // on a mount
        RUN_RM = 17,
        STAND_RM16,
        RUN_RM16 = 20
    };
    static bool isAttack(int action) { return action >= ATTACK && action <= FLY; }
    static bool isMoving(int action) { return action == WALK || action == RUN || action == FLY; }
    static bool isRun(int action) { return action == RUN || action == RUN_M || action == RUN_RM || action == RUN_RM16; }

    // Milliseconds a frame; of a run the whole cycle.
    static double ActionTimer(int action);
    static double MountsActionTimer(int action);  // of monsters, and of whatever isn't there yet

    // Models that look the same from all sides.
    static bool Nodir(int32_t id) { return id == 500500806 || id == 500500900 || id == 500502006; }

    // Degrees from up, for effects that are turned.
    static int getYrot(int direction) { return 45 * (direction - 1); }
};
