#pragma once
#include "features/guild/messages.h"
#include "net/BaseControl.h"

#include <optional>

// Guilds that are allied with the player's own one or at war with it, and those that want to be allies.
class GuildRelations : public BaseControl {
public:
    enum Kind { War, Allied, Asked, WasAsked };
    struct Relation {
        Kind kind;
        int64_t id;
        int32_t time;  // second in which it began
        std::string hname, name;
    };
    GuildRelations();
    void start() override { ask(); }

    // War goes before the others.
    std::optional<Relation> of(int64_t guild) const;
    std::vector<Relation> all(Kind kind) const;
    void answer(int64_t guild, bool yes) { con.Send(answerAlliance, guild, int32_t{yes}); }

    void askRequests();

private:
    void ask();
    void replace(Kind kind, const std::vector<GuildSince>& told);
    void requestsCame(const GuildAskings& requests);
    void enter(Kind kind, int64_t guild);
    void forget(Kind kind, int64_t guild);

    std::vector<Relation> relations_;
};
