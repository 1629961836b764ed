#pragma once
#include "features/character/outfits/events.h"
#include "features/character/outfits/messages.h"
#include "gamedata/DragVO.h"
#include "net/BaseControl.h"
#include "script/session.h"

#include <map>

// The awakening (启灵) of the divine outfit. Each part has a level, which strengthens the piece that is worn there.
// Each piece has a highest level that it can hold. Higher levels of the part don't strengthen it further.
class QiLingData : public BaseControl {
public:
    QiLingData();
    void start() override { con.Send(Events::sendqiling_infodata); }

    int32_t getQlingPartLvl(int32_t part) const;
    static const Value& getLevelObJ(int32_t level);   // the row with the price of a level
    static int32_t limitOf(int32_t cid);              // the highest level that such a piece can hold; 0 if it has none
    static bool canBeAwakened(const PropsVO* piece);  // whether the piece can be awakened at all
    // The attributes that the piece gains when its part has this level.
    static Value gainOf(const PropsVO& piece, int32_t level);
    // The kind of the simplest piece for this part that can be awakened to this level.
    static int32_t pieceFor(int32_t part, int32_t level);
    bool canRise(int32_t part) const;  // whether the player can awaken the part further now
    // Whether the part gets a red dot. The dots for higher levels only appear some days after the server has opened.
    bool SingRed(int32_t part) const;
    bool qilingRedBoo() const;  // whether any part gets a red dot

    std::map<int32_t, int32_t> qilingPart;  // the levels, by part
};
