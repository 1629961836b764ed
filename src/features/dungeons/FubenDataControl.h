#pragma once
#include "features/dungeons/messages.h"
#include "gamedata/DupVo.h"
#include "net/BaseControl.h"
#include "screens/panels/Here.h"

#include <map>

// Dungeons: entering and leaving them, and what the player has done in each of them today.
class FubenDataControl : public BaseControl {
public:
    FubenDataControl();

    // The daily dungeons for one player, which bring experience and materials.
    static constexpr int32_t JingYanArr[] = {20300, 21100, 20500, 20400, 20200, 20100};
    static bool isDaily(int32_t id);
    // Returns the dungeon to which a scene belongs. The numbers of its scenes differ from its own in the last two
    // digits.
    static int32_t dungeonOf(int32_t scene) { return scene / 100 * 100; }

    // Returns how many seconds the player has left in his present dungeon, or 0 if there is no time limit.
    static int32_t timeLeft();

    const DupInfoVo* find(int32_t id) const;  // null until the server has sent it
    const std::map<int32_t, DupInfoVo>& dic() const { return dic_; }
    // Stores the record of a dungeon that the server has sent to another feature.
    void keep(const DupInfoVo& record) { dic_[record.id] = record; }
    // How often the player can still enter a dungeon today, with the entries that he has bought.
    int32_t entriesLeft(const DupVo& dungeon) const;
    // How many entries he can still buy today.
    int32_t entriesForSale(const DupVo& dungeon) const;

    DungeonTargets targets{};  // the enemies in the present dungeon, when the player entered it
    DungeonTargets killed{};   // how many of them are dead
    // Whether all enemies are dead. After a lost connection the server may not send the end of the dungeon again, so
    // panels ask this function.
    bool isCleared() const;
    // The reward of the present dungeon: the player can still win it, he can claim it, or there is none any more.
    enum Prize : uint8_t { ToWin, ToClaim, Gone };
    Here<Prize> prize;
    Here<bool> fubenOver;  // whether the dungeon is over. For scripts, which also reset it
    Here<GuildBoss> dupHang;
    Here<GuildWave> guildWave;
    Here<int32_t> guildEnds;  // when the time for the guild's boss or for its defence ends, in seconds since 1970

private:
    void targetsCame(const Message& message);
    void recordsCame(const std::vector<DungeonRecord>& records);
    void stateCame(const DungeonState& state);
    void bought(int32_t id, int32_t count);
    void finished(int32_t id);

    std::map<int32_t, DupInfoVo> dic_;
    bool isEntering_ = false;  // the player enters a dungeon, and the server hasn't sent its enemies yet
};
