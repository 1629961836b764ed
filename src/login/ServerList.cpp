#include "login/ServerList.h"

#include "base/lists.h"
#include "denglu3_list1UI.h"
#include "denglu3_listUI.h"
#include "gamedata/DateUtil.h"
#include "login/TamselUtil.h"
#include "velm/StageObj.h"

namespace {

constexpr int serversInGroup = 12;
constexpr int newServers = 11;  // so many of the newest servers are always marked as busy

// The states of a server, as the web service sends them. They are also the frames of the mark beside its name.
enum Mark { Smooth, NotOpen, Busy, Special };

struct Row {
    Value server;
    int mark;
    bool isNewest;
};

// Fills a component that shows a server: a row of the list, or one of the two cards above it.
template <class View> void show(View& view, const Row& row) {
    view.viewData = row.server;
    view.nameLabel.text(row.server.s("Name"));
    view.nameLabel.color(0x80FB5E);
    view.nameLabel.y((view.serverButton.height() - view.nameLabel.textHeight()) / 2);
    view.stateClip.index(row.mark);
    showIf(row.isNewest, view.newestImage);
}

// On the cards there is only room for one sign, so the newest server has a badge there and no mark.
template <class Card> void showCard(Card& card, const Row& row) {
    show(card, row);
    showIf(!row.isNewest, card.stateClip);
}

// The row of a group.
struct ServerItemBut : denglu3_listUI {
    void dataSource(const std::string& name) {
        nameLabel.text(name);
        nameLabel.color(0xFFF1C7);
    }
};

// The row of a server.
struct ServerListBut : denglu3_list1UI {
    void dataSource(const Row& row) { show(*this, row); }
};

}  // namespace

ServerList::ServerList(Callback selectServer) : selectServer_(std::move(selectServer)) {
    click(backButton, [this] { selectServer_(Value()); });
    click(suggestedView.serverButton, [this] { selectServer_(suggestedView.viewData); });
    click(newestView.serverButton, [this] { selectServer_(newestView.viewData); });
    groupList.selectHandler(then(&ServerList::selectGroup));
    serverList.selectHandler(then(&ServerList::select));
    serverList.clickRest = true;
    uirect = Rectangle{-2000, -2000, 5000, 5000};  // takes the taps on the whole screen
    setPosition((StageObj::initWidth - width()) / 2, (StageObj::initHeight - height()) / 2);
}

void ServerList::setData(const std::vector<Value>& servers, const std::vector<Value>& visited) {
    servers_ = servers;
    visited_ = visited;
    if (!servers_.empty()) showCard(newestView, Row{servers_.back(), mark(servers_.back()), true});
    groups_ = makeGroups();
    std::vector<std::string> names;
    for (const Group& group : groups_) names.push_back(group.desc);
    groupList.array<ServerItemBut>(names);
}

// Selects the group with the servers on which the player has been. It is the first one. If it is empty, the group with
// the newest servers is selected, which stands behind it.
void ServerList::addedToStage() {
    denglu3UI::addedToStage();
    groupList.choose(visited_.empty() ? 1 : 0);
}

void ServerList::setMyserver(const Value& server) {
    showCard(suggestedView, Row{server, mark(server), placeFromNewest(server) == 1});
    suggestedCaption.text(visited_.empty() ? "默认" : "最近登录");
}

// Returns 1 for the newest server, 2 for the next older one, and so on.
int ServerList::placeFromNewest(const Value& server) const {
    return static_cast<int>(servers_.size()) - server.i("serverIndex");
}

int ServerList::mark(const Value& server) const {
    int state = server.i("server_statue");
    if (state == Special) return Special;
    if (placeFromNewest(server) <= newServers) return Busy;
    bool isKnown = state == NotOpen || state == Busy;
    return isKnown ? state : Smooth;
}

// Divides the servers into groups by the type that the operator has given them. If all have the same type, each group
// has twelve successive servers. The newest servers come first, but the group with the visited servers stands before
// all others.
std::vector<ServerList::Group> ServerList::makeGroups() const {
    std::vector<Group> groups;
    auto addToGroup = [&](const std::string& name, const Value& server) {
        Group* group = findIn(groups, name, &Group::desc);
        if (!group) group = &groups.emplace_back(Group{name, {}});
        group->servers.push_back(server);
    };
    for (const Value& server : servers_)
        addToGroup(server["typeName"].truthy() ? server.s("typeName") : "经典服", server);
    bool haveSameType = groups.size() <= 1;
    if (haveSameType) {
        groups.clear();
        for (size_t i = 0; i < servers_.size(); ++i) {
            size_t first = i / serversInGroup * serversInGroup;
            addToGroup(std::to_string(first + 1) + " - " + std::to_string(first + serversInGroup) + "服", servers_[i]);
        }
    }
    for (Group& group : groups) std::ranges::reverse(group.servers);
    groups.push_back({"我的服务器", visited_});
    std::ranges::reverse(groups);
    return groups;
}

void ServerList::selectGroup(int index) {
    if (index < 0) return;
    std::vector<Row> rows;
    for (const Value& server : groups_[static_cast<size_t>(index)].servers)
        rows.push_back({server, mark(server), placeFromNewest(server) == 1});
    serverList.array<ServerListBut>(std::move(rows));
    serverList.scrollToIndex(0);
}

void ServerList::select(int index) {
    const Row* row = serverList.getItem<Row>(index);
    if (!row) return;
    std::string refusal = inMaintenance(row->server);
    if (refusal.empty()) refusal = notOpen(row->server);
    if (refusal.empty()) selectServer_(row->server);
    else TamselUtil::err(refusal);
}

std::string ServerList::notOpen(const Value& server) {
    int state = server.i("server_statue");
    if (state == NotOpen) {
        auto openingTime = static_cast<int64_t>(server.d("open_time"));
        return "将于 " + DateUtil::getTimeFormat2(openingTime) + " 开放，请耐心等待 ";
    }
    return state == Busy ? "服务器已满,请选择新服" : "";
}

std::string ServerList::inMaintenance(const Value& server) {
    return server["login_type"].view() == "false" ? "服务器当前维护中,请稍后登陆" : "";
}
