#pragma once
#include "features/guild/messages.h"
#include "net/BaseControl.h"

#include <optional>

// Keeps the relations between the player's guild and other guilds: alliances (同盟), wars (宣战), and requests for an
// alliance.
class GuildRelations : public BaseControl {
public:
    // Asked: the player's guild has sent the other one a request for an alliance. WasAsked: the other one has sent it.
    enum Kind { War, Allied, Asked, WasAsked };
    struct Relation {
        Kind kind;
        int64_t id;               // of the other guild
        int32_t time;             // the second in which the relation has begun
        std::string hname, name;  // only for requests: the name of the other guild, and of the player who speaks for it
    };
    GuildRelations();
    void start() override { requestAll(); }

    // The relation to another guild, or nothing. If there are several, the first one in the order of `Kind` counts.
    std::optional<Relation> of(int64_t guild) const;
    std::vector<Relation> all(Kind kind) const;
    // Accepts or refuses the request of another guild for an alliance.
    void answer(int64_t guild, bool yes) { con.Send(answerAlliance, guild, int32_t{yes}); }

    // Asks the server for the requests for an alliance. It only sends them to the leader and his deputy.
    void askRequests();

private:
    void listenForRequests();
    void requestAll();
    void changeState(Kind kind, int32_t state, int64_t guild);
    void replace(Kind kind, const std::vector<GuildSince>& guilds);
    void keepRequests(const GuildAskings& requests);
    void add(Kind kind, int64_t guild);
    void remove(Kind kind, int64_t guild);

    std::vector<Relation> relations_;
};
