#include "gamedata/ItemConst.h"
#include "Mailbox.h"
#include "Server.h"
#include "Web.h"

namespace gifts {

using namespace demo;

struct Gift {
    std::string_view code;
    std::vector<ItemCount> items;
};
const Gift gifts[] = {{"hello2026", {{ItemConst::YBjuan, 200}, {210200001, 20}}},
                      {"qingxi888", {{ItemConst::YBjuan, 88}, {210200010, 5}}}};

struct UsedCodes {
    static constexpr const char* saved = "codes";
    std::vector<std::string> codes;
};

constexpr int32_t taken = 0, unknown = -1, usedBefore = -2;

// Each code once for each character. The gift comes by mail.
const OnPage redeem("servertool/new_gift.aspx", [](Server& server, const Value& query) -> Value {
    auto role = server.accounts.findRole(static_cast<int64_t>(query.d("roleid")));
    auto gift = std::ranges::find(gifts, query["card"].view(), &Gift::code);
    if (!role || gift == std::end(gifts)) return unknown;
    auto& used = role->get<UsedCodes>().codes;
    if (std::ranges::count(used, gift->code)) return usedBefore;
    used.emplace_back(gift->code);
    role->get<Mailbox>().send({.title = "激活码礼包", .text = "感谢你的支持，请查收礼包。", .items = gift->items});
    return taken;
});

}  // namespace gifts
