#pragma once
#include "base/owner.h"
#include "base/value.h"

struct HttpAnswer;

// Leads an account through the channel's module: starts it, lets the player log in there, and has the channel's web
// server check the token that comes of it.
class PayAne : public Owner {
public:
    // `ready` when the module has started, `verified` with a good token, `refused` when the token is no good.
    PayAne(Callback ready, Callback verified, Callback refused)
        : ready_(std::move(ready)), verified_(std::move(verified)), refused_(std::move(refused)) {}

    // The folder with the settings of the module; "" when the game came without one.
    static std::string folder();
    // False when there is nothing to start.
    bool init();

    // Fills "(config.pid)", "(aneobj.token)", "(version)" and their like. What has no value stays as it stands. In an
    // address the values are encoded.
    std::string getStringFromConfig(std::string_view text, bool isAddress = false) const;

    std::string userID;  // the account, once it is verified

private:
    void hear(const std::string& status, const std::string& level);
    void started(const Value& answer);
    void loggedIn(const Value& answer);
    void askToken();
    void tokenCame(const HttpAnswer& answer);
    void accept();

    Callback ready_, verified_, refused_;
    Value settings_, login_, reply_;
    int request_ = 0, failures_ = 0;
};
