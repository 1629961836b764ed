#pragma once
#include "base/owner.h"
#include "base/value.h"

struct HttpAnswer;

// Carries out the login to the player's account at the channel, the company that distributes the game. It starts the
// channel's module, in which the player logs in. The module returns a token, and a web server checks whether it is
// genuine.
class PayAne : public Owner {
public:
    // `ready` is called when the module has started, `verified` when the player has logged in, and `refused` if the web
    // server doesn't accept the token.
    PayAne(Callback ready, Callback verified, Callback refused)
        : ready_(std::move(ready)), verified_(std::move(verified)), refused_(std::move(refused)) {}

    // Returns the folder in the game's package with the settings of the module, or "" if there is no module.
    static std::string folder();
    // Starts the module. Returns false if there is none.
    bool init();

    // Replaces names in parentheses by their values: "(version)" is the version of the game, "(config.pid)" comes from
    // the configuration, "(aneobj.token)" from the module and "(webobj.uid)" from the web server. Unknown names stay as
    // they are. With `isAddress` the values are encoded for a web address.
    std::string getStringFromConfig(std::string_view text, bool isAddress = false) const;

    std::string userID;  // the account; "" until it is verified, or if the settings don't tell how to find it

private:
    void hear(const std::string& status, const std::string& details);
    void updateService(const Value& answer);
    void updateRealName(const Value& answer);
    void started(const Value& answer);
    void loggedIn(const Value& answer);
    void askToken();
    void tokenCame(const HttpAnswer& answer);
    void accept();

    Callback ready_, verified_, refused_;
    Value settings_;                  // the file with the settings of the module
    Value login_;                     // the answer of the module when the player has logged in
    Value reply_;                     // the answer of the web server
    int request_ = 0, failures_ = 0;  // the request to the web server, and how often it has failed
};
