#pragma once
#include <cstdint>

// The numbers that servers, animation files and tables use for directions and actions.
struct AnConst {
    // The directions into which a model can look, clockwise. Animation files contain the first five. For the others the
    // frames are mirrored.
    enum Direction { UP = 1, RIGHT_UP, RIGHT, RIGHT_DOWN, DOWN, LEFT_DOWN, LEFT, LEFT_UP };

    static bool isToLeft(int direction) { return direction > DOWN; }
    // Returns the direction that is mirrored at the vertical axis, such as RIGHT_UP for LEFT_UP.
    static int mirrored(int direction) { return RIGHT_UP + LEFT_UP - direction; }

    enum Action {
        PICTURE = -100,  // a single picture without animation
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
        STAND_M,  // these are the first actions with twice as many frames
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

    // Returns how long each frame of an action is shown, in milliseconds. For running it is the time of all frames
    // together.
    static double ActionTimer(int action);
    static double MountsActionTimer(int action);  // the same for monsters, and for models that aren't loaded yet

    // Whether the model looks the same from all sides, and so has frames for one direction only.
    static bool Nodir(int32_t id) { return id == 500500806 || id == 500500900 || id == 500502006; }

    // The angle by which an effect is rotated for a direction, in degrees clockwise. 0 is up.
    static int getYrot(int direction) { return 45 * (direction - 1); }
};
