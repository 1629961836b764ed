#pragma once
#include "base/owner.h"
#include "net/ConnectionManager.h"
#include "net/Refusal.h"

// A feature's talk with the server, as rows: who takes which answer. A window has it as a member, `BaseControl
// server_`, and its constructor has the rows:
//   server_.reply(500559, *this, &Hlist::came);
class BaseControl : public Owner {
public:
    explicit BaseControl(Connection& con = ConnectionManager::getConnection()) : con(con) {}

    // What the function takes is the answer's body, and behind it what was asked: Asked<int32_t>.
    // A window that is named hears only what was asked while it was shown.
    template <class F> void reply(int32_t id, F f) { reply(id, *this, f); }
    template <class F> void reply(int32_t id, Owner& who, F f) {
        con.addEventListener(id, MessageListener::to(who, f));
    }
    template <class C, class D, class... A> void reply(int32_t id, C& who, void (D::*method)(A...)) {
        con.addEventListener(id, MessageListener::to(static_cast<D&>(who), method));
    }
    // Keeps the answer's body, and tells that it has come.
    template <class T> void reply(int32_t id, T& kept, EventOf<> came) {
        reply(id, [kept = &kept, came](const T& now) {
            *kept = now;
            SendEvent(came);
        });
    }
    // The server says no: the function takes the error code first, and does what must be done besides the text.
    template <class F> void refused(int32_t id, F f) { refused(id, *this, f); }
    template <class F> void refused(int32_t id, Owner& who, F f) { hear<Outcome::Refused>(id, who, f); }
    // The link was lost before the answer: it may have been carried out, or never have arrived.
    template <class F> void unknown(int32_t id, F f) { unknown(id, *this, f); }
    template <class F> void unknown(int32_t id, Owner& who, F f) { hear<Outcome::Unknown>(id, who, f); }
    // Either of them: for what only waits for an answer. After a lost link the error code is 0.
    template <class F> void failed(int32_t id, F f) { failed(id, *this, f); }
    template <class F> void failed(int32_t id, Owner& who, F f) {
        hear<Outcome::Refused | Outcome::Unknown>(id, who, f);
    }

    Connection& con;

private:
    template <int outcomes, class F> void hear(int32_t id, Owner& who, F f) {
        con.addEventListener(id, MessageListener::on<outcomes>(who, f));
    }
};
