#pragma once

class Session;

// Hides the session: while an object of this class exists, hasSession() is false. Tests use it while the local server's
// code runs. There it runs in the same program as the client, but elsewhere it has no session.
class WithoutSession {
public:
    [[nodiscard]] WithoutSession();
    ~WithoutSession();
    WithoutSession(const WithoutSession&) = delete;

private:
    Session* hidden_;
};
