#pragma once
#include "login/messages.h"
#include "net/ConnectionManager.h"

// Leads through the login: the login server names the gate, the gate lists the roles and sends the chosen one's record.
// The same one also logs in again after the link was lost.
class GateNet : public IConnectionManager {
public:
    GateNet();

    MainConnection& getMainConnection() override { return *main_; }
    std::shared_ptr<Connection> getConnection() override { return make<Connection>(); }

    void connect(const std::string& host, int32_t port) override;
    void login(const std::string& user, const std::string& key, const std::string& time, int32_t isp,
               int32_t vd) override;
    std::vector<RoleVO>& getRoleList() override { return roleList_; }
    void createRole(const RoleVO& role) override;
    void deleteRole(int32_t index) override { main_->Send(removeRole, index); }
    void selectRole(int32_t index) override;
    void enterLine(int32_t line) override;
    const std::string& getSelectedRole() const override { return selectedRole_; }
    int32_t getSelectedLine() const override { return selectedLine_; }

    // Only scripts use these. The chosen one, if he is in the list.
    const RoleVO* getSelectedRoleVO() const;
    void setSound(bool open);
    ConnectEvent userEnter{"userEnter"};  // with the EnteredUser: somebody else has come into the world

    void clearSelectRole() { selectedRole_.clear(); }
    // Both sockets; nobody is told.
    void close();

private:
    std::string hostOf(std::string_view told) const;
    void loginConnected();
    void gateTold(const GateAddress& gate);
    void gateConnected();
    void rolesCame(const std::vector<RoleVO>& roles);
    void roleCreated(const CreatedRole& role, const Asked<NewRole>& asked);
    void scenesCame(const std::vector<SceneLineVO>& scenes);
    void linesCame(const std::vector<Line>& lines);
    void recordCame(const Message& message);
    bool refusedAgain(int32_t code);
    void enterCheck();
    void lost(int32_t code);
    void expectAnswer();
    void unanswered();

    std::shared_ptr<Connection> login_ = make<Connection>();
    std::shared_ptr<MainConnection> main_ = make<MainConnection>();
    LoginRequest account_;
    std::string loginIp_;
    std::vector<RoleVO> roleList_;
    std::string selectedRole_;
    int64_t selectedId_ = 0;  // the server may list them in another order next time
    int32_t selectedLine_ = 0;
    bool address_ = false;     // the scenes' servers are known
    bool hasEntered_ = false;  // from then on the game reads the record itself
    bool isTold_ = false;      // the server has said why it closes
};
