// Gift codes: the player types a code into a page of the game's website, and gets a gift by mail.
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

// The codes that a character has used already.
struct UsedCodes {
    static constexpr const char* saved = "codes";
    std::vector<std::string> codes;
};

// The answers of the web page on which players redeem gift codes.
constexpr int32_t giftSent = 0, unknownCode = -1, alreadyUsed = -2;

// Redeems a gift code: the character gets the gift by mail. Each character can use each code once.
const OnPage redeem("servertool/new_gift.aspx", [](Server& server, const Value& query) -> Value {
    auto role = server.accounts.findRole(static_cast<int64_t>(query.d("roleid")));
    auto gift = std::ranges::find(gifts, query["card"].view(), &Gift::code);
    if (!role || gift == std::end(gifts)) return unknownCode;
    auto& usedCodes = role->get<UsedCodes>().codes;
    if (std::ranges::count(usedCodes, gift->code)) return alreadyUsed;
    usedCodes.emplace_back(gift->code);
    role->get<Mailbox>().send({.title = "激活码礼包", .text = "感谢你的支持，请查收礼包。", .items = gift->items});
    return giftSent;
});

}  // namespace gifts
