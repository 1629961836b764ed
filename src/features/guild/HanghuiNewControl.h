#pragma once
#include "features/guild/messages.h"
#include "net/BaseControl.h"

#include <optional>

class Value;

// Keeps the state of the player's guild (行会) while its window is closed: the buildings, the red packets, the dice
// game and the applicants. It also decides what the player may do in the guild. The window shows this data, and red
// dots and buttons on the main screen follow it.
class HanghuiNewControl : public BaseControl {
public:
    HanghuiNewControl();
    void start() override;

    enum Post { Leader, Deputy, Elder, Member };
    // Whether the player is the leader of his guild or the leader's deputy. These two accept members, and negotiate
    // with other guilds.
    static bool isLeading();

    // Returns the row of the table `league` with the terms for levels, for the dice game or for red packets.
    enum Terms { Levels = 1000, Shakes = 1002, Packets = 1004 };
    static const Value& hanghuishuju(Terms id);

    // The level to which the player has raised a building. 0 if he hasn't built it yet.
    int32_t levelOf(int32_t building) const;
    // Whether the guild's level and the player's contribution points are enough for the next level of a building.
    bool canRaise(int32_t building) const { return canRaise({building, levelOf(building)}); }
    bool canRaise(const GuildBuilding& building) const;
    bool canRaiseAny() const;

    // In the dice game, how often the player can still roll the dice now, and after how many seconds he gets another
    // roll. `wait` is 0 when he gets no more today.
    struct Due {
        int32_t left = 0, wait = 0;
    };
    Due yaotimes() const;
    int32_t OnLineTime() const;  // for how many seconds the player has been online today

    std::vector<GuildBuilding> buildings;
    std::vector<GuildPacket> packets;  // the red packets from which the player hasn't taken his share yet
    GuildShakes shakes;
    std::vector<GuildApplicant> applicants;  // the players who want to join; empty unless the player is leading

private:
    void listenToGame();
    void listenForMembership();
    void listenForGuildData();
    void listenForBuildings();
    void listenForApplicants();
    void listenForMembers();
    void listenForPackets();
    void listenForStore();

    void requestAll();
    void requestApplicants();
    void checkLevel();
    void recommendGuild();
    void showGuildChange();
    void handleMembershipChange();
    void keepRecord(const GuildRecord& record);
    void showContribution(int32_t change, int32_t points);
    void showFunds(const GuildFunds& funds);
    static void showFounded(int32_t foundedForFree, const std::string& guild);
    void changeGuild(int64_t guild);
    void changePost(int32_t post);
    void changeLevel(int32_t level);
    void clearMembership();
    static void showJoinRefusal(int32_t code, int32_t leftAt);
    void showSummons(int32_t activity);
    void keepOnlineTime(int32_t seconds);
    void keepShakes(const GuildShakes& received);
    void keepPackets(const std::vector<GuildPacket>& received);
    void destroyItems(int32_t seq, int32_t count, const std::optional<std::vector<int32_t>>& levels);

    bool mayJoin_;                 // the player's level is high enough for a guild
    int64_t guild_ = 0;            // the guild to which the data belongs
    int32_t onlineSeconds_ = 0;    // the player's time online today, as the server has last sent it
    double onlineTimeCameAt_ = 0;  // when the server has sent it, in CacheTimer::time
};
