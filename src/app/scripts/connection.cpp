// Lets scripts send and receive messages of their own over the game's connections, and read and write their fields one
// by one.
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

// The script function getHeadData(index), which returns a number of a message's head. The number at index 2 is the
// result of an answer, and 0 means success. `self` is the message, which must exist as long as the function.
ScriptValue headOf(std::shared_ptr<ScriptObject> self, const int32_t (&head)[6]) {
    return scriptFunction([self, &head](const ScriptValue&, ScriptArgs& args) -> ScriptValue {
        auto index = args.empty() ? 0 : static_cast<size_t>(args[0].whole());
        return index < std::size(head) ? head[index] : -1;
    });
}

// A command that a script sends: var cmd = new SimpleCmd(101202); cmd.writeInt(5); con.Send(cmd);
struct SimpleCmd : ScriptObject {
    explicit SimpleCmd(int32_t id) : head{id} {}
    ScriptValue get(const std::string& name) override {
        auto self = std::static_pointer_cast<SimpleCmd>(shared_from_this());
        if (name == "TypeId") return head[0];
        if (name == "getHeadData") return headOf(self, head);
        if (name == "setHeadData")
            return scriptFunction([self](const ScriptValue&, ScriptArgs& args) -> ScriptValue {
                if (args.size() > 1) self->setHead(static_cast<size_t>(args[0].whole()), args[1].whole());
                return {};
            });
        Write write = writeFunction(name);
        if (!write) return {};
        return scriptFunction([self, write](const ScriptValue&, ScriptArgs& args) -> ScriptValue {
            for (const ScriptValue& value : args) write(self->body, value);
            return {};
        });
    }
    void setHead(size_t index, int32_t number) {
        if (index < std::size(head)) head[index] = number;
    }

    using Write = void (*)(Writer& to, const ScriptValue& value);
    // The function that adds a value of the named type to the body, or null if the name isn't one of these.
    static Write writeFunction(const std::string& name) {
        if (name == "writeInt") return put<int32_t>;
        if (name == "writeShort") return put<int16_t>;
        if (name == "writeByte") return put<int8_t>;
        if (name == "writeInt64") return put<int64_t>;
        if (name == "writeStr") return put<std::string>;
        return name == "write" ? putAny : nullptr;
    }
    template <class T> static void put(Writer& to, const ScriptValue& value) { to.put(fromScript<T>(value)); }
    // Adds a text or a whole number, and ignores all other values.
    static void putAny(Writer& to, const ScriptValue& value) {
        if (value.isText()) put<std::string>(to, value);
        else if (value.isNumber() && value.number() == value.whole()) put<int32_t>(to, value);
    }

    int32_t head[6];
    Writer body;
};

// A received message. Scripts read it as in `message.getSimpleMsg().readInt()`.
struct SimpleMsg : ScriptObject {
    explicit SimpleMsg(const Message& message) : message(message), body(message.body), rest(body) {}
    ScriptValue get(const std::string& name) override {
        if (name == "TypeId") return message.id();
        if (name == "type") return std::to_string(message.id());
        if (name == "ErrorCode") return message.ErrorCode();
        auto self = std::static_pointer_cast<SimpleMsg>(shared_from_this());
        if (name == "getSimpleMsg")  // reading begins again at the start, because several listeners get this object
            return scriptFunction([self](const ScriptValue&, ScriptArgs&) {
                self->rest = Reader(self->body);
                return ScriptValue(self);
            });
        if (name == "getHeadData") return headOf(self, message.head);
        Read read = readFunction(name);
        if (!read) return {};
        return scriptFunction([self, read](const ScriptValue&, ScriptArgs&) { return read(self->rest); });
    }

    using Read = ScriptValue (*)(Reader& from);
    // The function that reads the next value of the named type, or null if the name isn't one of these.
    static Read readFunction(const std::string& name) {
        if (name == "readInt") return next<int32_t>;
        if (name == "readShort") return next<int16_t>;
        if (name == "readByte") return next<int8_t>;
        if (name == "readInt64") return next<int64_t>;
        if (name == "readStr") return next<std::string>;
        return name == "hasNext" ? hasNext : nullptr;
    }
    template <class T> static ScriptValue next(Reader& from) { return toScript(from.get<T>()); }
    static ScriptValue hasNext(Reader& from) { return from.left() > 0; }

    const Message message;   // only its head is used, because its body ends with the call of the listener
    const std::string body;  // a copy of the body
    Reader rest;             // the part of the body that the script hasn't read yet
};

// The part of a message's body that the script hasn't read yet.
Reader& rest(const ScriptValue& message) {
    auto* received = dynamic_cast<SimpleMsg*>(message.object());
    if (!received) throw ScriptError("a message is needed here");
    return received->rest;
}
// Reads the fields of an item with the function `readFields`, and adds them to the script's record `thing`. The script
// has already read the first fields, the slot and the kind of the item, by itself.
template <void (ItemRecord::*readFields)(Reader&)> void readItem(ScriptValue message, ScriptValue thing) {
    ItemRecord item{.seq = fromScript<int32_t>(thing.get("id")), .cid = fromScript<int32_t>(thing.get("cid"))};
    (item.*readFields)(rest(message));
    ScriptValue fields = toScript(item);
    if (fields.isNothing()) return;
    for (const std::string& name : fields.object()->keys()) thing.object()->set(name, fields.get(name));
}
const OfferAs itemReaders[] = {
    {"PropsMsg.readALLprops",
     [](ScriptValue message, ScriptValue list) {
         auto item = rest(message).get<ItemRecord>().make();
         if (item && shapes::listOf(list)) list.object()->set(std::to_string(slotIndex(*item)), toScript(item));
         return item;
     }},
    {"PropsMsg.readPropsMsg", readItem<&ItemRecord::plain<Reader>>},
    {"PropsMsg.readGemMsg", readItem<&ItemRecord::plain<Reader>>},
    {"PropsMsg.readEquipMsg", readItem<&ItemRecord::equipment<Reader>>},
};

// The members of the player's team, as a script has read them from the server's message.
struct Roster : Owner {
    ScriptValue list;
};
const OfferAs roster[] = {
    {"GroupAllInfoMsgScript.ParseBody",
     [](ScriptValue message) {
         ScriptValue& list = session<Roster>().list;
         list = toScript(rest(message).get<std::vector<TeamMember>>());
         if (ScriptValue first = list.get("0"); first.object()) first.object()->set("leader", true);
     }},
    {"GroupAllInfoMsgScript.list", Told{[] { return session<Roster>().list; }}},
};

// Replaces the placeholders in the text of a notice by the values in the message. Names and ids that appear in the
// notice are also written into `record`, if the script gives one.
std::string noticeOf(std::string text, ScriptValue message, int32_t notice, int32_t, int32_t scene, std::string name,
                     ScriptValue record) {
    Announced announced{.pname = name, .notice = notice, .scene = scene};
    text = checkSeverStr(text, rest(message), announced);
    const std::pair<const char*, ScriptValue> fields[] = {{"sname", announced.sname},
                                                          {"mname", announced.mname},
                                                          {"pname", announced.pname},
                                                          {"mid", announced.mid},
                                                          {"icid", announced.icid}};
    for (const auto& [field, value] : fields)
        if (record.object() && value.truthy()) record.object()->set(field, value);
    return text;
}
const OfferAs notices[] = {{"ScriptViewUtil.checkSeverStr", noticeOf, 0, 0, 0, "", nullptr},
                           {"ChatUtil.checkSeverStr", noticeOf, 0, 0, 0, "", nullptr}};

// The functions that scripts have removed as listeners, with the number of the message. Connections can't remove a
// listener, so it stays there and its function is no longer called.
std::set<std::pair<int32_t, const ScriptObject*>> removedListeners;

// A listener that calls a script's function with each answer or message of the number `id`.
MessageListener listenerOf(int32_t id, const ScriptValue& function) {
    removedListeners.erase({id, function.object()});
    auto listener = ScriptListener::kept(function);
    return MessageListener::on<Outcome::Granted | Outcome::Refused>(
        *listener, [script = listener.get()](const Message& message) {
            bool isRemoved = removedListeners.contains({message.id(), script->function.object()});
            if (!isRemoved) script->run({std::make_shared<SimpleMsg>(message)});
        });
}

// Finds an event of a connection by its name, as in `con.addEventListener(ConnectEvent.CONNECTION_ERROR, lost)`. Null
// if there is none.
ConnectEvent* eventOf(Connection& connection, const std::string& name) {
    auto* mainConnection = dynamic_cast<MainConnection*>(&connection);
    if (mainConnection && name == "mConnected") return &mainConnection->mConnected;
    if (name == "connected") return &connection.connected;
    if (name == "connectError") return &connection.connectError;
    if (name == "connectping") return &connection.connectping;
    return nullptr;
}
// Finds an event of the login, as in `ConnectionManager.getManager().addEventListener("lineList", show)`.
ConnectEvent* eventOf(GateNet& login, const std::string& name) {
    const std::map<std::string_view, ConnectEvent*> all{
        {"connected", &login.connected},       {"connectError", &login.connectError},
        {"retRoleList", &login.retRoleList},   {"roleCreateError", &login.roleCreateError},
        {"lineList", &login.lineList},         {"lineSelected", &login.lineSelected},
        {"roleSelected", &login.roleSelected}, {"roleSelectedError", &login.roleSelectedError},
        {"userEnter", &login.userEnter}};
    return valueIn(all, std::string_view(name));
}
// Calls a script's function with an event that has the value as its field `data`.
template <class Data> Callback callbackWith(const ScriptValue& function) {
    auto listener = ScriptListener::kept(function);
    return listener->then([script = listener.get()](std::optional<Data> data) {
        auto event = std::make_shared<ScriptMap>();
        event->set("data", toScript(data));
        script->run({event});
    });
}
// The callback for an event of a connection or of the login. The name tells the type of the event's value.
Callback callbackFor(const std::string& event, const ScriptValue& function) {
    if (event == "userEnter") return callbackWith<EnteredUser>(function);
    if (event == "lineList") return callbackWith<std::vector<Line>>(function);
    return callbackWith<int32_t>(function);
}

void sendOn(Connection& connection, ScriptValue command) {
    auto* sent = dynamic_cast<SimpleCmd*>(command.object());
    if (!sent) throw ScriptError("a SimpleCmd is needed here");
    Message message{{}, sent->body.bytes};
    std::ranges::copy(sent->head, message.head);
    connection.Send(message);
}
// `what` is the name of an event or the number of a message.
void addListener(Connection& connection, ScriptValue what, ScriptValue function) {
    ConnectEvent* event = eventOf(connection, what.text());
    if (event) return event->add(callbackFor(what.text(), function));
    auto id = fromScript<int32_t>(what);
    connection.addEventListener(id, listenerOf(id, function));
}
void removeListener(Connection& connection, ScriptValue what, ScriptValue function) {
    ConnectEvent* event = eventOf(connection, what.text());
    if (event) event->remove(callbackFor(what.text(), function));
    else removedListeners.insert({fromScript<int32_t>(what), function.object()});
}

// Scripts can keep `Connection` and `ChatConnection` from before the login until after the next one. So these functions
// look up the current connection in each call.
Connection& gateServer() { return ConnectionManager::getConnection(); }
Connection& chatServer() { return ConnectionManager::getConnection("chat"); }
template <Connection& (*server)()> void send(ScriptValue command) { sendOn(server(), command); }
template <Connection& (*server)()> void listen(ScriptValue what, ScriptValue f) { addListener(server(), what, f); }
template <Connection& (*server)()> void ignore(ScriptValue what, ScriptValue f) { removeListener(server(), what, f); }
template <Connection& (*server)()> bool isConnected() { return server().IsConnect(); }

ScriptValue connectionOf(std::string id) {
    if (id.empty() || id == "_default") return Script::getDef("Connection");
    return id == "chat" ? Script::getDef("ChatConnection") : toScript(&ConnectionManager::getConnection(id));
}
// A script's connection to another server: var con = ConnectionManager.getConnection("voice"); con.connect(host, port);
const OfferMember connectionMembers[] = {
    {"connect", &Connection::connect},       {"close", &Connection::close},         {"Send", sendOn},
    {"IsConnect", &Connection::IsConnect},   {"sendHeart", &Connection::sendHeart}, {"addEventListener", addListener},
    {"removeEventListener", removeListener},
};
const OfferProperty heartbeats("AutoConnect", nullptr, &Connection::AutoConnect);

// The class BaseControl, which the controllers of scripts extend. It has the connection and functions for events.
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
    {"Connection.IsConnect", isConnected<gateServer>},
    {"Connection.sendHeart", [] { gateServer().sendHeart(); }},
    {"Connection.addEventListener", listen<gateServer>},
    {"Connection.removeEventListener", ignore<gateServer>},
    {"ChatConnection.Send", send<chatServer>},
    {"ChatConnection.IsConnect", isConnected<chatServer>},
    {"ChatConnection.addEventListener", listen<chatServer>},
    {"ChatConnection.removeEventListener", ignore<chatServer>},
    {"Connection.addScriptEventListerer",
     [](int32_t id, ScriptValue f, bool override) {
         Connection::addScriptEventListerer(id, listenerOf(id, f), override);
     },
     true},
};
const OfferMember login[] = {
    {"addEventListener",
     [](GateNet& login, std::string name, ScriptValue f) {
         if (ConnectEvent* event = eventOf(login, name)) event->add(callbackFor(name, f));
     }},
    {"removeEventListener",
     [](GateNet& login, std::string name, ScriptValue f) {
         if (ConnectEvent* event = eventOf(login, name)) event->remove(callbackFor(name, f));
     }},
    {"getMainConnection", [](IConnectionManager&) { return connectionOf(""); }},
    {"getRoleList", &IConnectionManager::getRoleList},
    // For a script's own screen with the account's characters. They have no effect while the player is in the game.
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
         const RoleVO* role = gate.getSelectedRoleVO();
         return role ? std::optional(*role) : std::nullopt;
     }},
    {"setSound", &GateNet::setSound},
};

}  // namespace
