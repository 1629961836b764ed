#pragma once
#include "features/character/outfits/events.h"
#include "features/character/outfits/messages.h"
#include "gamedata/DragVO.h"
#include "net/BaseControl.h"
#include "script/session.h"

#include <map>

// The awakening of the divine outfit: each part has a level, by which whatever is worn there grows up to a limit of its
// own.
class QiLingData : public BaseControl {
public:
    QiLingData();
    void start() override { con.Send(Events::sendqiling_infodata); }

    int32_t getQlingPartLvl(int32_t part) const;
    static const Value& getLevelObJ(int32_t level);
    static bool canQlingBoo(const PropsVO* piece);
    // What the piece gains at a level of its part.
    static Value gainOf(const PropsVO& piece, int32_t level);
    static int32_t pieceFor(int32_t part, int32_t level);  // the first one that can hold it, by its id
    bool canRise(int32_t part) const;                      // the worn piece can be awakened further now
    bool SingRed(int32_t part) const;                      // and the server is old enough for it to be worth a hint
    bool qilingRedBoo() const;

    std::map<int32_t, int32_t> qilingPart;  // levels
};
