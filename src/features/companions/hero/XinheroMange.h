#pragma once
#include "base/Tell.h"
#include "base/value.h"
#include "gamedata/ThingData.h"
#include "script/session.h"
#include "world/entities/Pet.h"

// The heroes (英雄) of the player, one of each class. They accompany him and fight for him. When a hero has fallen or
// rests, the player calls him back. A few calls a day are free of charge, and each further one uses up an item.
class XinheroMange : public Owner {
public:
    static constexpr int slots = 3;

    XinheroMange();

    static std::shared_ptr<PetData> herodata(int64_t id);  // null if this isn't a hero of the player
    static std::shared_ptr<PetData> heroAt(int slot);      // null if the player doesn't have this hero yet
    static bool isUnlocked(int slot);                      // whether the player can call the hero in this slot

    // The server has sent the life or the shield of a hero.
    void cheakPetHp(int64_t id, int64_t hp, int64_t maxhp);
    static void cheakHD(int64_t id, int32_t shield, int32_t maxShield);
    static void isheroChangeS();  // marks all heroes as resting

    static bool areAllowedHere(Tell tell);  // whether heroes are allowed in this scene
    static bool isdie();                    // whether a hero is alive, in spite of its name; for scripts
    static bool zhuantai();                 // whether a hero is alive and with the player
    static bool isState(int32_t faction);   // the same for the hero of this class
    static bool isCanChuZhanBoo();          // whether a hero rests, so that he can be called
    static bool isZhaoHuanBoo();            // whether a hero has fallen
    static bool isCanTishi();               // whether the player has heroes, but none is alive
    static bool isZidongZhaoHuan();         // whether so many heroes rest that they are called automatically

    static int32_t MaxZhNum() { return std::max(0, haveMaxNum() - calls()); }  // free calls that are left today
    static int32_t haveMaxNum();                                               // all free calls of a day
    static int32_t callingItem();  // the item that each further call uses up

    static int32_t JNmaxLvl();           // the highest level of the meridians
    static bool singlePetBoo(int slot);  // whether the player can train the meridians of this hero
    static bool jingmaiBoo();            // the same for any hero
    static int zhanqiJie(int32_t wing);  // the tier of the heroes' wings, from 0

    // The clothes and the weapon of a hero, in the scene and in the player's window.
    static Pet::Look pethudun(int32_t wing, int32_t gender, int32_t faction);
    static Pet::Look dunpai(const PetData& hero);

    // The player needs a title before his heroes can be called automatically. These functions return whether he has it,
    // and whether the activity in which he gets it has begun.
    static bool ChengHaoBoo();
    static bool ChengHaoIsOpen();

    // How many heroes must have fallen before they are called automatically. This is the player's last choice, and
    // stays when he switches the automatic calls off.
    int32_t fallenNeeded = 1;
    void offer();                      // the player has tapped the button that calls his heroes
    void sendChuZhanData();            // calls the heroes, and asks the player first if this uses up an item
    static bool callsAutomatically();  // whether the automatic calls are switched on
    void isDiesZidongZhaoh();          // calls the heroes automatically if enough of them have fallen
    void cheakTishi();                 // a hero has fallen: calls the heroes automatically, or asks the player

private:
    static int32_t calls();  // how often the player has called his heroes today
    void stateChanged();
    void ask();
    void begin();
    void call();
};
