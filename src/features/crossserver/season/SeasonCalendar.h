#pragma once
#include "base/value.h"

// The calendar of a season, which lasts a month. First players sign up, then they collect points in matches, and in the
// end the best players of each division meet in a knockout of four evenings. Client and server both use this class, so
// the server doesn't send the phase.
class SeasonCalendar {
public:
    enum Phase : int32_t { SignUp, Points, Knockout, Preparation, Over };  // scripts use these numbers

    explicit SeasonCalendar(int64_t now);  // milliseconds since 1970

    static const Value& terms();  // the rules of the season, a row of the table "kf_battle"
    Phase getState() const;
    int32_t getTaotaiday() const;  // the evening of the knockout, from 0 on
    bool isOpen() const { return terms().i("open") <= clock_ && clock_ < terms().i("close"); }  // there are matches now
    bool isAfterClose() const { return clock_ >= terms().i("close"); }  // today's matches are over
    bool isJueSai() const;       // the finalists are known, and the final isn't over
    bool isOver() const;         // the champions are known
    bool isShowPaiMing() const;  // rankings show the points of the players
    bool hasPaiHang() const;     // there are rankings
    bool hasBracket() const;     // the pairs of the knockout are known
    int32_t roundsOver() const;  // how many rounds of the knockout are over, up to 4

    int32_t day = 0;          // of the month
    int32_t month = 0;        // the months since the year 0
    int32_t knockoutDay = 0;  // the first day of the knockout. It can be greater than the length of the month

private:
    int32_t clock_ = 0;  // the time as 100 * hours + minutes, like in the table
};
