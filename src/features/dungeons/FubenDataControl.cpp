#include "features/dungeons/FubenDataControl.h"

#include "base/lists.h"
#include "gamedata/UserData.h"
#include "screens/alerts/FubenJiShiView.h"
#include "world/map/MapUtil.h"

FubenDataControl::FubenDataControl() {
    addEvent("s_jinrufuben", [this](int32_t id) { con.Send(102101, lastDupid_ = id); });
    addEvent("s_saodang", [this](int32_t id, int32_t type) { con.Send(102116, DungeonId{lastDupid_ = id, type}); });
    addEvent("s_buydupnum",
             [this](int32_t id, std::optional<int32_t> count) { con.Send(102120, id, count.value_or(1)); });
    request<int32_t>("s_getfubennum", 102105);
    request<int32_t, int32_t>("s_getfubenawad", 102119);
    request<int32_t>("s_stopfuben", 102121);
    request("s_exitfuben", 102104);
    request("up_cailiaofubens", 102106);

    for (int32_t id : {502101, 502104, 502121}) reply(id, [] {});
    reply(502105, *this, &FubenDataControl::stateCame);
    reply(502106, *this, &FubenDataControl::recordsCame);
    reply(502116, *this, &FubenDataControl::swept);
    reply(502120, *this, &FubenDataControl::bought);
    reply(502119, [] { SendEvent("r_fubenAwad"); });
    reply<Always>(801011, *this, &FubenDataControl::finished);
    reply(801014, *this, &FubenDataControl::targetsCame);
    reply<Always>(801019, [this](const GuildWave& wave) {
        guildWave = wave;
        if (wave.curr) session<FubenJiShiView>().showText(wave.curr);
        SendEvent("setshowweidata");
    });
    reply<Always>(801021, [] { SendEvent("sfubenshibai"); });
}

bool FubenDataControl::isDaily(int32_t id) { return has(JingYanArr, id); }

const DupInfoVo* FubenDataControl::find(int32_t id) const {
    auto known = dic_.find(id);
    return known == dic_.end() ? nullptr : &known->second;
}

int32_t FubenDataControl::entriesLeft(const DupVo& dungeon) const {
    const DupInfoVo* today = find(dungeon.id);
    return today ? dungeon.maxnum + today->clbuy - today->completenum : dungeon.maxnum;
}

int32_t FubenDataControl::entriesForSale(const DupVo& dungeon) const {
    const DupInfoVo* today = find(dungeon.id);
    return today ? dungeon.clbuynum[myself().tequanLvl].i() - today->clbuy : 0;
}

void FubenDataControl::targetsCame(const Message& message) {
    if (message.refused()) return;
    Reader body(message.body);
    targets = body.get<DungeonTargets>();
    if (dungeonOf(MapUtil::here()) == GuildBoss::dungeon) {
        dupHang = body.get<GuildBoss>();
        SendEvent("duphang_change");
    }
    SendEvent("fubenAnimalNum", targets.monsters, targets.bosses);
}

void FubenDataControl::recordsCame(const std::vector<DungeonRecord>& all) {
    numMin = numMax = 0;
    for (const DungeonRecord& record : all) {
        dic_[record.id] = {record.id, record.completenum, record.buynum, record.clbuy, 0, record.isfirst, 0, 0};
        if (!isDaily(record.id)) continue;
        DupVo dungeon(record.id);
        numMax += dungeon.maxnum + dungeon.clbuynum[myself().tequanLvl].i();
        numMin += record.completenum;
    }
    SendEvent("return_cailiaofubens");
}

void FubenDataControl::stateCame(const DungeonState& state) {
    dic_[state.id] = {state.id,     state.completenum, state.buynum,    0,
                      state.ishave, state.isfirst,     state.isJingyan, state.isDaoju};
    SendEvent("FuBenIntoInfo", state.id);
    SendEvent("GeRenFuBenIntoNum");
}

void FubenDataControl::swept() {
    auto known = dic_.find(lastDupid_);
    if (known == dic_.end()) return;
    ++known->second.completenum, numMin += isDaily(lastDupid_);
    SendEvent("FuBenIntoInfo", lastDupid_);
}

void FubenDataControl::bought(int32_t id, int32_t count) {
    DupInfoVo& record = dic_[id];
    (isDaily(id) ? record.clbuy : record.buynum) += count;
    SendEvent("FuBenIntoInfo", id);
}

void FubenDataControl::finished(int32_t id) {
    auto known = dic_.find(id);
    if (known != dic_.end()) ++known->second.completenum, known->second.isfirst = 1, numMin += isDaily(id);
    SendEvent("XiuLuoOvers", id);
    SendEvent("funbenOver", id);
    SendEvent("teskelyijifuben_over", id);
}

static const Registered<FubenDataControl> entered;
