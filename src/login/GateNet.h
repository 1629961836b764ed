#pragma once
#include "login/messages.h"
#include "net/ConnectionManager.h"

// Carries out the login, whose steps are listed in login/messages.h. First it connects to the login server, and then to
// the game server, which is called the gate. After a lost connection the same object logs in again.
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

    // The next three members are only used by downloaded scripts.
    const RoleVO* getSelectedRoleVO() const;  // the selected character; null if there is none
    void setSound(bool isOn);
    ConnectEvent userEnter{"userEnter"};  // another player has entered the game. With the EnteredUser

    // Forgets the data of the selected character, before the client logs in again.
    void clearSelectRole() { selectedRole_.clear(); }
    // Closes the connections to both servers without raising an event.
    void close();

private:
    void listenToLoginServer();
    void listenToGate();
    std::string hostOf(std::string_view host) const;
    void loginConnected();
    void gateFound(const GateAddress& gate);
    void gateConnected();
    void rolesCame(const std::vector<RoleVO>& roles);
    void roleCreated(const CreatedRole& role, const Asked<NewRole>& wanted);
    void roleRemoved(Asked<int32_t> index);
    void scenesCame(const std::vector<SceneLineVO>& scenes);
    void linesCame(const std::vector<Line>& lines);
    void recordCame(const Message& message);
    void refusedToEnter(ConnectEvent& event, int32_t code);
    void enterCheck();
    void lost(int32_t code);
    void startTimeout();
    void timedOut();

    std::shared_ptr<Connection> login_ = make<Connection>();
    std::shared_ptr<MainConnection> main_ = make<MainConnection>();
    LoginRequest account_;
    std::string loginHost_;
    std::vector<RoleVO> roleList_;
    std::string selectedRole_;  // the message with the data of the selected character; "" until it has arrived
    int64_t selectedId_ =
        0;  // its id. The index isn't enough, because the order can be different after a lost connection
    int32_t selectedLine_ = 0;
    bool areScenesKnown_ = false;  // the server has sent the addresses for the scenes
    bool hasEntered_ = false;      // the game has begun, so a new login is only needed after a lost connection
    bool isReasonKnown_ = false;   // the game server has said why it closes the connection
};
