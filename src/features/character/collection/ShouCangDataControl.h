#pragma once
#include "base/value.h"
#include "features/character/collection/messages.h"
#include "gamedata/DragVO.h"
#include "net/BaseControl.h"
#include "script/session.h"

#include <map>

// Collections of equipment, for each class that the player has. He hands in a piece for each part.
class ShouCangDataControl : public BaseControl {
public:
    static constexpr int32_t parts[] = {1, 2, 3, 4, 5, 6, 7, 8, 9, 11};

    ShouCangDataControl();
    void start() override { con.Send(101138); }
    void s_jihuo(int32_t id, int32_t part, int32_t job) { con.Send(101139, GivenPiece{id, part, job}); }

    static const Value& rowsOf(int32_t id);  // its tiers; the first one tells about the collection as well
    static int32_t pieceOf(int32_t id, size_t place, int32_t job);  // 0 when none fits the player
    bool isCollected(int32_t id, int32_t part, int32_t job) const;
    int32_t countOf(int32_t id, int32_t job) const;
    // He has a piece that is missing there, and doesn't need it himself.
    bool canGive(int32_t id, size_t place, int32_t job) const;
    bool canGive(int32_t id, int32_t job) const;

private:
    std::map<std::pair<int32_t, int32_t>, std::vector<int32_t>> collected_;
};
