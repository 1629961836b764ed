#pragma once
#include "base/value.h"

// A season lasts a month: first one signs up, then there are matches for points, and the best of each division meet
// on four evenings. The days stand in the table; client and server count them alike.
class SeasonCalendar {
public:
    enum Phase : int32_t { SignUp, Points, Knockout, Preparation, Over };  // as screens count them

    explicit SeasonCalendar(int64_t now);  // milliseconds since 1970

    static const Value& terms();
    Phase getState() const;
    int32_t getTaotaiday() const;  // the evening of the knockout, from 0
    bool isOpen() const { return terms().i("open") <= clock_ && clock_ < terms().i("close"); }
    bool isAfterClose() const { return clock_ >= terms().i("close"); }
    bool isJueSai() const;       // the final is on
    bool isOver() const;         // there are champions
    bool isShowPaiMing() const;  // rankings show points
    bool hasPaiHang() const;     // and exist
    bool hasBracket() const;
    int32_t roundsOver() const;  // of the knockout, up to 4

    int32_t day = 0, month = 0;  // of the year 0
    int32_t knockoutDay = 0;     // may lie behind the end of the month

private:
    int32_t clock_ = 0;
};
