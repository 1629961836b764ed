#pragma once

class Session;

// As long as it lives nobody finds a session: for the local server, which runs beside the client in tests, and
// otherwise on a machine where nobody plays.
class WithoutSession {
public:
    [[nodiscard]] WithoutSession();
    ~WithoutSession();
    WithoutSession(const WithoutSession&) = delete;

private:
    Session* hidden_;
};
