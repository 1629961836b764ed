#pragma once
#include "features/guild/messages.h"
#include "net/BaseControl.h"

class Value;

// The player's guild, as far as it concerns others than its window: whether he has one, what he may do there, and what
// waits for him.
class HanghuiNewControl : public BaseControl {
public:
    HanghuiNewControl();
    void start() override;

    // Posts; whoever has none of them is an ordinary member.
    enum Post { Leader, Deputy, Elder, Member };
    static bool isLeading();  // may accept members, and speak for the guild

    // A row of the table of guilds; `id` is that of the kind of terms.
    enum Terms { Levels = 1000, Shakes = 1002, Packets = 1004 };
    static const Value& hanghuishuju(Terms id);

    int32_t levelOf(int32_t building) const;
    bool canRaise(int32_t building) const { return canRaise({building, levelOf(building)}); }
    bool canRaise(const GuildBuilding& building) const;
    bool canRaiseAny() const;  // a dot on the guild's button tells of it

    // Shakes that are left, and the seconds until there are more.
    struct Due {
        int32_t left = 0, wait = 0;
    };
    Due yaotimes() const;
    int32_t OnLineTime() const;  // seconds today

    std::vector<GuildBuilding> buildings;
    std::vector<GuildPacket> packets;  // whose share the player hasn't taken yet
    GuildShakes shakes;
    std::vector<GuildApplicant> applicants;  // who waits for an answer of those who lead

private:
    void listenForItself();
    void recommend();
    void listenForMembers();
    void listenForPackets();
    void listenForStore();

    void askAll();
    void askApplicants();
    void tellChange();
    void membershipChanged();
    void recordCame(const GuildRecord& record);
    void contributed(int32_t change, int32_t now);
    void fundsChanged(const GuildFunds& funds);
    void hasLeft();
    static void refusedToJoin(int32_t code, int32_t left);
    void summoned(int32_t activity);
    void onlineTimeCame(int32_t seconds);
    void shakesCame(const GuildShakes& came);
    void packetsCame(const std::vector<GuildPacket>& all);

    bool mayJoin_;            // he is old enough for a guild
    int64_t guild_ = 0;       // the one that all this is about
    int32_t online_ = 0;      // seconds today, when the server told them
    double onlineSince_ = 0;  // by the frame clock
};
