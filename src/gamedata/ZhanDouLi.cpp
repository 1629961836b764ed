#include "gamedata/ZhanDouLi.h"

#include "base/number.h"
#include "gamedata/Definitions.h"
#include "gamedata/UserData.h"

namespace {

constexpr int firstSingle = 12, lastSingle = 33;
constexpr uint64_t shares = 1ull << 16 | 1ull << 20 | 1ull << 22 | 1ull << 23 | 1ull << 24 | 1ull << 25 | 1ull << 26 |
                            1ull << 27 | 1ull << 29 | 1ull << 30 | 1ull << 32 | 1ull << 33;

// Some attributes differ by class and are lists.
double at(const Value& property, int place, int32_t job) {
    const Value& number = property[place];
    return number.kind() == Value::List ? number[job - 1].d() : number.d();
}

}  // namespace

int32_t ZhanDouLi::equipZhanDouLi(const Value& property, int32_t job) {
    if (!job) job = myself().faction;
    if (job < 1 || job > 3) return 0;
    constexpr double lifeOf[] = {1, .45, .6};  // weaker classes make more of it
    double sum = at(property, 0, job) / lifeOf[job - 1];
    for (int place : {job * 2, job * 2 + 1}) sum += 3 * at(property, place, job);
    for (int place = 8; place < firstSingle; ++place) sum += 5 * at(property, place, job);
    return toInt(sum);
}

int32_t ZhanDouLi::eqZhanli(const Value& property, int32_t job, double factor) {
    if (!job) job = myself().faction;
    const Value& weights = table("down_level")[job]["property"];
    double sum = 0;
    for (int place = 0; place <= lastSingle; ++place) {
        bool isOthers = place >= 2 && place < 8 && place / 2 != job;
        double number = std::trunc(at(property, place, job) * (place < 2 ? 1 : factor));
        if (shares >> place & 1) number = std::trunc(number / 100) * 100;  // whole per cents count
        if (!isOthers) sum += number * weights[place].d();
    }
    return toInt(sum);
}
