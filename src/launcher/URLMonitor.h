#pragma once
#include "base/owner.h"

#include <string>

struct HttpAnswer;

// Asks for one address until it answers.
class URLMonitor : public Owner {
public:
    // `status` is called once, when the address can be reached.
    URLMonitor(std::string url, Callback status) : url_(std::move(url)), status_(std::move(status)) {}
    void start() override;
    void stop();

    bool available = false;
    int pollInterval = 40;  // milliseconds from a failure to the next question

private:
    void came(const HttpAnswer& answer);

    std::string url_;
    Callback status_;
    int request_ = 0;
};
