#include "login/ServerList.h"

#include "denglu3_list1UI.h"
#include "denglu3_listUI.h"
#include "gamedata/DateUtil.h"
#include "login/TamselUtil.h"
#include "velm/StageObj.h"

namespace {

constexpr int pageSize = 12, newServers = 11;

// The frames of the mark beside a server.
enum Mark { Smooth, NotOpen, Busy, Special };

struct Row {
    Value server;
    int mark;
    bool isNewest;
};

template <class View> void show(View& view, const Row& row) {
    view.viewData = row.server;
    view.lab_text.text(row.server.s("Name"));
    view.lab_text.color(0x80FB5E);
    view.lab_text.y((view.btn_fu.height() - view.lab_text.textHeight()) / 2);
    view.clip_yuan.index(row.mark);
    showIf(row.isNewest, view.xinfu);
}

// In the two cards above the lists the badge stands for the mark.
template <class Card> void showCard(Card& card, const Row& row) {
    show(card, row);
    showIf(!row.isNewest, card.clip_yuan);
}

struct ServerItemBut : denglu3_listUI {
    void dataSource(const std::string& desc) {
        lab_text.text(desc);
        lab_text.color(0xFFF1C7);
    }
};

struct ServerListBut : denglu3_list1UI {
    void dataSource(const Row& row) { show(*this, row); }
};

}  // namespace

ServerList::ServerList(Callback selectServer) : selectServer_(std::move(selectServer)) {
    click(btn_fh, [this] { selectServer_(Value()); });
    click(btn_fu.btn_fu, [this] { selectServer_(btn_fu.viewData); });
    click(btn_fu1.btn_fu, [this] { selectServer_(btn_fu1.viewData); });
    list_zuo.selectHandler(then(&ServerList::selectGroup));
    list_you.selectHandler(then(&ServerList::select));
    list_you.clickRest = true;
    uirect = Rectangle{-2000, -2000, 5000, 5000};
    setPosition((StageObj::initWidth - width()) / 2, (StageObj::initHeight - height()) / 2);
}

void ServerList::setData(const std::vector<Value>& servers, const std::vector<Value>& mine) {
    servers_ = servers;
    mine_ = mine;
    if (!servers_.empty()) showCard(btn_fu1, Row{servers_.back(), mark(servers_.back()), true});
    groups_ = makeGroups();
    std::vector<std::string> names;
    for (const Group& group : groups_) names.push_back(group.desc);
    list_zuo.array<ServerItemBut>(names);
}

// It begins with his own servers, or else with the newest.
void ServerList::addedToStage() {
    denglu3UI::addedToStage();
    list_zuo.choose(mine_.empty() ? 1 : 0);
}

void ServerList::setMyserver(const Value& server) {
    showCard(btn_fu, Row{server, mark(server), lastIndex(server) == 1});
    lab_zuijin.text(mine_.empty() ? "默认" : "最近登录");
}

// 1 is the newest server.
int ServerList::lastIndex(const Value& server) const {
    return static_cast<int>(servers_.size()) - server.i("serverIndex");
}

int ServerList::mark(const Value& server) const {
    int state = server.i("server_statue");
    if (state == Special) return Special;
    if (lastIndex(server) <= newServers) return Busy;
    return state == NotOpen || state == Busy ? state : Smooth;
}

// By the names that the operator gives them. When there is only one, by their numbers.
std::vector<ServerList::Group> ServerList::makeGroups() const {
    std::vector<Group> groups;
    auto groupOf = [&](const std::string& name) -> Group& {
        auto known = std::ranges::find(groups, name, &Group::desc);
        return known == groups.end() ? groups.emplace_back(Group{name, {}}) : *known;
    };
    for (const Value& server : servers_)
        groupOf(server["typeName"].truthy() ? server.s("typeName") : "经典服").servers.push_back(server);
    if (groups.size() <= 1) {
        groups.clear();
        for (size_t i = 0; i < servers_.size(); ++i) {
            size_t first = i / pageSize * pageSize;
            groupOf(std::to_string(first + 1) + " - " + std::to_string(first + pageSize) + "服")
                .servers.push_back(servers_[i]);
        }
    }
    for (Group& group : groups) std::ranges::reverse(group.servers);
    groups.push_back({"我的服务器", mine_});
    std::ranges::reverse(groups);
    return groups;
}

void ServerList::selectGroup(int index) {
    if (index < 0) return;
    std::vector<Row> rows;
    for (const Value& server : groups_[static_cast<size_t>(index)].servers)
        rows.push_back({server, mark(server), lastIndex(server) == 1});
    list_you.array<ServerListBut>(std::move(rows));
    list_you.scrollToIndex(0);
}

void ServerList::select(int index) {
    const Row* row = list_you.getItem<Row>(index);
    if (!row) return;
    std::string refusal = inMaintenance(row->server);
    if (refusal.empty()) refusal = notOpen(row->server);
    if (refusal.empty()) selectServer_(row->server);
    else TamselUtil::err(refusal);
}

std::string ServerList::notOpen(const Value& server) {
    int state = server.i("server_statue");
    if (state == NotOpen)
        return "将于 " + DateUtil::getTimeFormat2(static_cast<int64_t>(server.d("open_time"))) + " 开放，请耐心等待 ";
    return state == Busy ? "服务器已满,请选择新服" : "";
}

std::string ServerList::inMaintenance(const Value& server) {
    return server["login_type"].view() == "false" ? "服务器当前维护中,请稍后登陆" : "";
}
