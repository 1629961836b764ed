#include "base/bytes.h"
#include "config/Setting.h"
#include "login/messages.h"
#include "Target.h"

namespace {

// A message whose last field is sent only if `named` is true.
struct Flags {
    ShortList<int16_t> places;
    bool named = false;
    std::string name;
    template <class Stream> void body(Stream& s) {
        s(places, named);
        if (named) s(name);
    }
};

// Reads a message from any bytes, writes it and reads it again. Returns what was wrong, or an empty text: the message
// must stay the same and not be much larger than the bytes.
template <class T> std::string travels(std::string_view body) {
    Writer first, second;
    first.put(Reader(body).get<T>());
    Reader reader(first.bytes);
    second.put(reader.get<T>());
    if (reader.ranOut() || reader.left() || first.bytes != second.bytes) return "a body changed on its way";
    return first.bytes.size() > body.size() + 512 ? "a body grew" : "";
}

// The first byte of the input chooses one of these messages.
constexpr Target::Run messages[] = {
    travels<LoginRequest>,  travels<EnterRequest>, travels<std::vector<RoleVO>>, travels<std::vector<SceneLineVO>>,
    travels<SettingsReply>, travels<PlayerRecord>, travels<std::vector<Line>>,   travels<std::vector<Flags>>,
};

const Target bodies("bodies", [](std::string_view input) -> std::string {
    if (input.empty()) return "";
    return messages[static_cast<unsigned char>(input[0]) % std::size(messages)](input.substr(1));
});

}  // namespace
