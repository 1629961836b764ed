// Messages that a script writes and reads by itself, field by field.
#include "base/maps.h"
#include "features/chat/noticeText.h"
#include "features/social/team/messages.h"
#include "gamedata/ItemRecord.h"
#include "login/GateNet.h"
#include "net/ConnectionManager.h"
#include "script/Offer.h"
#include "script/Script.h"

#include <set>

namespace {

// The third number of an answer says how it went, 0 for well: message.getHeadData(2).
ScriptValue headOf(std::shared_ptr<ScriptObject> self, const int32_t (&head)[6]) {
    // The function holds self because head is a reference into that object: it stays valid for as
    // long as a script keeps the function. So head has to belong to self.
    return scriptFunction([self, &head](const ScriptValue&, ScriptArgs& args) -> ScriptValue {
        // No argument means place 0. A negative one wraps to a huge size_t, so the one comparison
        // below covers both ends: getHeadData(6) and getHeadData(-1) both give -1.
        auto place = args.empty() ? 0 : static_cast<size_t>(args[0].whole());
        return place < std::size(head) ? head[place] : -1;
    });
}

// con.Send(cmd) with: var cmd = new SimpleCmd(101202); cmd.writeInt(5);
struct SimpleCmd : ScriptObject {
    explicit SimpleCmd(int32_t id) : head{id} {}
    ScriptValue get(const std::string& name) override {
        using Write = void (*)(Writer & to, const ScriptValue& value);
        static const std::map<std::string, Write> writes = {
            {"writeInt", put<int32_t>},
            {"writeShort", put<int16_t>},
            {"writeByte", put<int8_t>},
            {"writeInt64", put<int64_t>},
            {"writeStr", put<std::string>},
            {"write", [](Writer& to, const ScriptValue& value) {
                 // Picks the type by the value: a text goes as a string, a whole number as
                 // int32_t. So write(5, "a") puts a number and then a text, while write(1.5) puts
                 // nothing and reports nothing.
                 if (value.isText()) put<std::string>(to, value);
                 else if (value.isNumber() && value.number() == value.whole()) put<int32_t>(to, value);
             }}};
        auto self = std::static_pointer_cast<SimpleCmd>(shared_from_this());
        if (name == "TypeId") return head[0];
        if (name == "getHeadData") return headOf(self, head);
        if (name == "setHeadData")
            return scriptFunction([self](const ScriptValue&, ScriptArgs& args) -> ScriptValue {
                // setHeadData(2, 7) sets the third number. A call without a value, a place past 5
                // or a negative one, which wraps to a huge size_t, changes nothing.
                auto place = args.empty() ? 0 : static_cast<size_t>(args[0].whole());
                if (place < std::size(self->head) && args.size() > 1) self->head[place] = args[1].whole();
                return {};
            });
        auto write = writes.find(name);
        if (write == writes.end()) return {};
        // Writes its arguments one after the other, so writeInt(1, 2) does the same as two calls.
        return scriptFunction([self, write = write->second](const ScriptValue&, ScriptArgs& args) -> ScriptValue {
            for (const ScriptValue& value : args) write(self->body, value);
            return {};
        });
    }
    template <class T> static void put(Writer& to, const ScriptValue& value) { to.put(fromScript<T>(value)); }

    int32_t head[6];
    Writer body;
};

// What has come, as a listener reads it: message.getSimpleMsg().readInt().
struct SimpleMsg : ScriptObject {
    // Members are set up in the order of their declaration, so body has to stay above rest, which
    // is built from it.
    explicit SimpleMsg(const Message& message) : message(message), body(message.body), rest(body) {}
    ScriptValue get(const std::string& name) override {
        using Read = ScriptValue (*)(Reader & from);
        static const std::map<std::string, Read> reads = {
            {"readInt", next<int32_t>},     {"readShort", next<int16_t>},
            {"readByte", next<int8_t>},     {"readInt64", next<int64_t>},
            {"readStr", next<std::string>}, {"hasNext", [](Reader& from) -> ScriptValue { return from.left() > 0; }}};
        if (name == "TypeId") return message.id();
        if (name == "type") return std::to_string(message.id());
        if (name == "ErrorCode") return message.ErrorCode();
        auto self = std::static_pointer_cast<SimpleMsg>(shared_from_this());
        if (name == "getSimpleMsg")  // whoever asks for it reads from the start
            return scriptFunction([self](const ScriptValue&, ScriptArgs&) {
                // Starts over on this object and hands out the object itself. Two variables from
                // getSimpleMsg() therefore share one position, and a second call sets the first
                // back as well.
                self->rest = Reader(self->body);
                return ScriptValue(self);
            });
        if (name == "getHeadData") return headOf(self, message.head);
        auto read = reads.find(name);
        if (read == reads.end()) return {};
        return scriptFunction(
            [self, read = read->second](const ScriptValue&, ScriptArgs&) { return read(self->rest); });
    }
    template <class T> static ScriptValue next(Reader& from) { return toScript(from.get<T>()); }

    const Message message;  // its head
    const std::string body;
    Reader rest;
};

// The items in it: PropsMsg.readALLprops(message). Who has read the head himself has the rest read into his record.
Reader& rest(const ScriptValue& message) {
    // A value without an object gives a null pointer, which dynamic_cast passes on, so it ends in
    // the error just as an object of another type does. The reference leads into the message and
    // is good while that lives.
    auto* read = dynamic_cast<SimpleMsg*>(message.object());
    if (!read) throw ScriptError("a message is needed here");
    return read->rest;
}
// Goes on from the position to which the script's own readInt and the like have moved, and leaves
// it after the last field read. The template argument decides which fields those are.
template <void (ItemRecord::*tail)(Reader&)> void readTail(ScriptValue message, ScriptValue thing) {
    // The script has read id and cid already, and the message is past them, so they are taken from
    // its record.
    ItemRecord told{.seq = fromScript<int32_t>(thing.get("id")), .cid = fromScript<int32_t>(thing.get("cid"))};
    (told.*tail)(rest(message));
    // The fields go into the script's own object and overwrite those of the same name. If the
    // conversion gives nothing, the object stays as it was, though the message has been read on.
    ScriptValue known = toScript(told);
    if (known.isNothing()) return;
    for (const std::string& field : known.object()->keys()) thing.object()->set(field, known.get(field));
}
const OfferAs itemReaders[] = {
    {"PropsMsg.readALLprops",
     [](ScriptValue message, ScriptValue list) {
         // Reads one item per call, whatever the name says, so a script calls it once for each
         // item. make() may give none; then nothing is filed.
         auto item = rest(message).get<ItemRecord>().make();
         // The key is the slot as a text: an item in slot 12 goes to "12" and replaces what was
         // there. Without a list the item is just returned.
         if (item && shapes::listOf(list)) list.object()->set(std::to_string(slotIndex(*item)), toScript(item));
         return item;
     }},
    {"PropsMsg.readPropsMsg", readTail<&ItemRecord::plain<Reader>>},
    {"PropsMsg.readGemMsg", readTail<&ItemRecord::plain<Reader>>},
    {"PropsMsg.readEquipMsg", readTail<&ItemRecord::equipment<Reader>>},
};

// The members of a team, as the server lists them in newTeam.
struct Roster : Owner {
    ScriptValue list;
};
const OfferAs roster[] = {
    {"GroupAllInfoMsgScript.ParseBody",
     [](ScriptValue message) {
         ScriptValue& list = session<Roster>().list;
         list = toScript(rest(message).get<std::vector<TeamMember>>());
         // The leader is told by place alone. An empty team has no entry "0", so nobody is marked.
         if (ScriptValue first = list.get("0"); first.object()) first.object()->set("leader", true);
     }},
    {"GroupAllInfoMsgScript.list", Told{[] { return session<Roster>().list; }}},
};

// A notice of their own, filled in as the server's are. What it tells of goes into their record as well.
std::string noticeOf(std::string text, ScriptValue message, int32_t notice, int32_t, int32_t scene, std::string name,
                     ScriptValue record) {
    Announced told{.pname = name, .notice = notice, .scene = scene};
    text = checkSeverStr(text, rest(message), told);
    const std::pair<const char*, ScriptValue> all[] = {
        {"sname", told.sname}, {"mname", told.mname}, {"pname", told.pname}, {"mid", told.mid}, {"icid", told.icid}};
    // A value that counts as false is left out, so it can't wipe a field that the script has
    // filled. Without a record nothing is written.
    for (const auto& [field, value] : all)
        if (record.object() && value.truthy()) record.object()->set(field, value);
    return text;
}
// The last five arguments have defaults, so a script has to give just the text and the message.
// Without a record it gets the text alone.
const OfferAs notices[] = {{"ScriptViewUtil.checkSeverStr", noticeOf, 0, 0, 0, "", nullptr},
                           {"ChatUtil.checkSeverStr", noticeOf, 0, 0, 0, "", nullptr}};

// What scripts don't want to hear any more: messages, and the functions that took them.
std::set<std::pair<int32_t, const ScriptObject*>> silenced;

// Lifts an earlier silence first, or a function that is added again would stay mute. Refused
// messages come through as well as granted ones, so a script has to look at ErrorCode itself. The
// silence is looked up when a message comes, which lets ignore() work without taking the listener
// off the link.
MessageListener heardBy(int32_t id, const ScriptValue& function) {
    silenced.erase({id, function.object()});
    auto listener = ScriptListener::kept(function);
    return MessageListener::on<Outcome::Granted | Outcome::Refused>(
        *listener, [to = listener.get()](const Message& message) {
            if (!silenced.contains({message.id(), to->function.object()}))
                to->run({std::make_shared<SimpleMsg>(message)});
        });
}

// What becomes of a link is told by name: con.addEventListener(ConnectEvent.CONNECTION_ERROR, lost), with the server's
// code as the event's `data`.
ConnectEvent* eventOf(Connection& link, const std::string& name) {
    // mConnected exists on the main link alone, hence the cast. Null means that the name is no
    // event of this link; listenTo and ignore then take it for the id of a message.
    auto* gate = dynamic_cast<MainConnection*>(&link);
    if (gate && name == "mConnected") return &gate->mConnected;
    return name == "connected"      ? &link.connected
           : name == "connectError" ? &link.connectError
           : name == "connectping"  ? &link.connectping
                                    : nullptr;
}
// And so is what becomes of the login, as after a lost link: ConnectionManager.getManager().addEventListener(...).
ConnectEvent* eventOf(GateNet& login, const std::string& name) {
    // Made anew at each call, unlike the static tables above, because its pointers lead into the
    // login that was passed.
    const std::map<std::string_view, ConnectEvent*> all{
        {"connected", &login.connected},       {"connectError", &login.connectError},
        {"retRoleList", &login.retRoleList},   {"roleCreateError", &login.roleCreateError},
        {"lineList", &login.lineList},         {"lineSelected", &login.lineSelected},
        {"roleSelected", &login.roleSelected}, {"roleSelectedError", &login.roleSelectedError},
        {"userEnter", &login.userEnter}};
    return valueIn(all, std::string_view(name));
}
template <class Data> Callback tells(const ScriptValue& function) {
    auto listener = ScriptListener::kept(function);
    return listener->then([to = listener.get()](std::optional<Data> data) {
        auto event = std::make_shared<ScriptMap>();
        event->set("data", toScript(data));
        to->run({event});
    });
}
// Chooses the type of `data` by the event's name: the user for userEnter, the lines for lineList,
// otherwise a number. An event that carries something else needs its own case here. Adding and
// removing both use this, so they agree on the type.
Callback toldBy(const std::string& name, const ScriptValue& function) {
    if (name == "userEnter") return tells<EnteredUser>(function);
    return name == "lineList" ? tells<std::vector<Line>>(function) : tells<int32_t>(function);
}

// Builds the message without changing the command, so a script can send the same one twice, or
// write more to it and send it again.
void sendOn(Connection& link, ScriptValue command) {
    auto* sent = dynamic_cast<SimpleCmd*>(command.object());
    if (!sent) throw ScriptError("a SimpleCmd is needed here");
    Message message{{}, sent->body.bytes};
    std::ranges::copy(sent->head, message.head);
    link.Send(message);
}
// Names of events are tried first. A number such as 101202 matches none of them, so it goes on as
// the id of a message.
void listenTo(Connection& link, ScriptValue what, ScriptValue f) {
    if (ConnectEvent* event = eventOf(link, what.text())) return event->add(toldBy(what.text(), f));
    auto id = fromScript<int32_t>(what);
    link.addEventListener(id, heardBy(id, f));
}
// An event loses its callback, but for a message the listener stays on the link and is muted
// through silenced. The function has to be the same object that was added, since silenced compares
// addresses.
void ignore(Connection& link, ScriptValue what, ScriptValue f) {
    if (ConnectEvent* event = eventOf(link, what.text())) event->remove(toldBy(what.text(), f));
    else silenced.insert({fromScript<int32_t>(what), f.object()});
}

// The links to the game and to the chat can be held from before the login until after the next one.
Connection& gateServer() { return ConnectionManager::getConnection(); }
Connection& chatServer() { return ConnectionManager::getConnection("chat"); }
// The template takes the function and not the link, so the link is looked up at each call and a
// script may keep Connection.Send across a new login.
template <Connection& (*to)()> void send(ScriptValue command) { sendOn(to(), command); }
template <Connection& (*to)()> void listen(ScriptValue what, ScriptValue f) { listenTo(to(), what, f); }
template <Connection& (*to)()> void silence(ScriptValue what, ScriptValue f) { ignore(to(), what, f); }
template <Connection& (*to)()> bool isThere() { return to().IsConnect(); }

// The two shared links are given as script definitions, whose members look up the link when they
// are called. Another id, such as "voice", gives the link itself.
ScriptValue connectionOf(std::string id) {
    if (id.empty() || id == "_default") return Script::getDef("Connection");
    return id == "chat" ? Script::getDef("ChatConnection") : toScript(&ConnectionManager::getConnection(id));
}
// To a server of their own: var con = ConnectionManager.getConnection("voice"); con.connect(host, port);
const OfferMember ownLink[] = {
    {"connect", &Connection::connect},     {"close", &Connection::close},         {"Send", sendOn},
    {"IsConnect", &Connection::IsConnect}, {"sendHeart", &Connection::sendHeart}, {"addEventListener", listenTo},
    {"removeEventListener", ignore},
};
const OfferProperty heartbeats("AutoConnect", nullptr, &Connection::AutoConnect);

// What a controller of a script extends: it has its connection and listens to events.
ScriptValue baseControl(ScriptValue view) {
    auto base = std::make_shared<ScriptMap>();
    ScriptValue bus = Script::getDef("EventControl");
    base->set("view", view);
    base->set("con", connectionOf(""));
    base->set("inited", true);
    base->set("addEvent", bus.get("pushMeagss"));
    base->set("removeEvent", bus.get("removeEvent"));
    ScriptValue nothing = scriptFunction([](const ScriptValue&, ScriptArgs&) { return ScriptValue(); });
    base->set("initS_Event", nothing);
    base->set("registerEvent", nothing);
    return ScriptValue(std::move(base));
}

ScriptValue emptyCommand(int32_t id) { return std::make_shared<SimpleCmd>(id); }
// Values after a function are defaults for its last arguments: getConnection() asks for "" and so
// gets the game's link, and addScriptEventListerer(id, f) passes true for override. What stands in
// Told is read as a value, without a call.
const OfferAs messages[] = {
    {"SimpleCmd.new", emptyCommand, 0},
    {"BaseCmd.new", emptyCommand, 0},
    {"ConnectionManager.getConnection", connectionOf, ""},
    {"ConnectionManager.getManager", [] { return ConnectionManager::getManager().get(); }},
    {"NetConfig.isServer", Told{[] { return true; }}},
    {"Server.MAIN", Told{[] { return connectionOf(""); }}},
    {"Server.CHAT", Told{[] { return connectionOf("chat"); }}},
    {"BaseControl.new", baseControl, nullptr},
    {"Connection.Send", send<gateServer>},
    {"Connection.IsConnect", isThere<gateServer>},
    {"Connection.sendHeart", [] { gateServer().sendHeart(); }},
    {"Connection.addEventListener", listen<gateServer>},
    {"Connection.removeEventListener", silence<gateServer>},
    {"ChatConnection.Send", send<chatServer>},
    {"ChatConnection.IsConnect", isThere<chatServer>},
    {"ChatConnection.addEventListener", listen<chatServer>},
    {"ChatConnection.removeEventListener", silence<chatServer>},
    {"Connection.addScriptEventListerer",
     [](int32_t id, ScriptValue f, bool override) { Connection::addScriptEventListerer(id, heardBy(id, f), override); },
     true},
};
// An unknown event name is ignored here, while listenTo takes it for the id of a message.
const OfferMember login[] = {
    {"addEventListener",
     [](GateNet& login, std::string name, ScriptValue f) {
         if (ConnectEvent* event = eventOf(login, name)) event->add(toldBy(name, f));
     }},
    {"removeEventListener",
     [](GateNet& login, std::string name, ScriptValue f) {
         if (ConnectEvent* event = eventOf(login, name)) event->remove(toldBy(name, f));
     }},
    {"getMainConnection", [](IConnectionManager&) { return connectionOf(""); }},
    {"getRoleList", &IConnectionManager::getRoleList},
    // For a screen of their own that shows the roles: in the game it is too late to choose.
    {"selectRole",
     [](IConnectionManager& login, int32_t index) {
         if (!hasSession()) login.selectRole(index);
     }},
    {"createRole",
     [](IConnectionManager& login, NewRole is) {
         if (!hasSession()) login.createRole({.nickname = is.nickname, .gender = is.gender, .faction = is.faction});
     }},
    {"deleteRole", &IConnectionManager::deleteRole},
    {"getSelectedLine", &IConnectionManager::getSelectedLine},
    {"enterLine", &IConnectionManager::enterLine},
    {"getSelectedRoleVO",
     [](GateNet& gate) {
         // The script gets a copy of the role, or nothing if none is selected, and holds no
         // pointer to the login's own.
         const RoleVO* role = gate.getSelectedRoleVO();
         return role ? std::optional(*role) : std::nullopt;
     }},
    {"setSound", &GateNet::setSound},
};

}  // namespace
