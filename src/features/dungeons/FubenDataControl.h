#pragma once
#include "features/dungeons/messages.h"
#include "gamedata/DupVo.h"
#include "net/BaseControl.h"
#include "screens/panels/Here.h"

#include <map>

// Entering dungeons and leaving them, and what the player has done there today.
class FubenDataControl : public BaseControl {
public:
    FubenDataControl();

    // Those for one player, which bring experience and materials.
    static constexpr int32_t JingYanArr[] = {20300, 21100, 20500, 20400, 20200, 20100};
    static bool isDaily(int32_t id);
    // The scenes of a dungeon have its number and a little more.
    static int32_t dungeonOf(int32_t scene) { return scene / 100 * 100; }

    // Seconds that the player still has for the one that he is in; 0 where he may take his time.
    static int32_t timeLeft();

    const DupInfoVo* find(int32_t id) const;
    const std::map<int32_t, DupInfoVo>& dic() const { return dic_; }
    // What others hear of their dungeons.
    void keep(const DupInfoVo& record) { dic_[record.id] = record; }
    // Entries that are left, those that were bought among them; and how many can still be bought.
    int32_t entriesLeft(const DupVo& dungeon) const;
    int32_t entriesForSale(const DupVo& dungeon) const;

    DungeonTargets targets{};  // of the one that he is in, as it began
    DungeonTargets killed{};   // of those
    // Who comes back when all have fallen may not be told once more that it is over.
    bool isCleared() const;
    // What the one that he is in still has for him.
    enum Prize : uint8_t { ToWin, ToClaim, Gone };
    Here<Prize> prize;
    Here<bool> fubenOver;  // for a panel of scripts, which takes it back
    Here<GuildBoss> dupHang;
    Here<GuildWave> guildWave;
    Here<int32_t> guildEnds;  // when the time for either is over, in seconds of the server

private:
    void targetsCame(const Message& message);
    void recordsCame(const std::vector<DungeonRecord>& all);
    void stateCame(const DungeonState& state);
    void bought(int32_t id, int32_t count);
    void finished(int32_t id);

    std::map<int32_t, DupInfoVo> dic_;
    bool isEntering_ = false;  // whom he meets there hasn't been told yet
};
