#pragma once
#include "base/owner.h"
#include "net/ConnectionManager.h"
#include "net/Refusal.h"

// A feature's talk with the server, as rows: who takes which answer. A window has it as a member, `BaseControl
// server_`, and its constructor has the rows:
//   server_.reply(listMails, *this, &EmailView::EmailData);
// A command stands for its answer.
class BaseControl : public Owner {
public:
    explicit BaseControl(Connection& con = ConnectionManager::getConnection()) : con(con) {}

    // What the function takes is the answer's body, and behind it what was asked: Asked<int32_t>.
    // A window that is named hears only what was asked while it was shown.
    template <class M, class F> void reply(M message, F f) { reply(message, *this, f); }
    template <class M, class F> void reply(M message, Owner& who, F f) {
        static_assert(bodies::isHeardBy<M>(typename Signature<F>::Taken{}), "the message has another body");
        con.addEventListener(Incoming(message).id, MessageListener::to(who, f));
    }
    template <class M, class C, class D, class... A> void reply(M message, C& who, void (D::*method)(A...)) {
        reply(message, who, Method<D, A...>{&static_cast<D&>(who), method});
    }
    // Keeps the answer's body, and tells that it has come.
    template <class M, class T> void reply(M message, T& kept, EventOf<> came) {
        reply(message, [kept = &kept, came](const T& now) {
            *kept = now;
            SendEvent(came);
        });
    }
    // The server says no: the function takes the error code first, and does what must be done besides the text.
    template <class F> void refused(Incoming answer, F f) { refused(answer, *this, f); }
    template <class F> void refused(Incoming answer, Owner& who, F f) { hear<Outcome::Refused>(answer, who, f); }
    // The link was lost before the answer: it may have been carried out, or never have arrived.
    template <class F> void unknown(Incoming answer, F f) { unknown(answer, *this, f); }
    template <class F> void unknown(Incoming answer, Owner& who, F f) { hear<Outcome::Unknown>(answer, who, f); }
    // Either of them: for what only waits for an answer. After a lost link the error code is 0.
    template <class F> void failed(Incoming answer, F f) { failed(answer, *this, f); }
    template <class F> void failed(Incoming answer, Owner& who, F f) {
        hear<Outcome::Refused | Outcome::Unknown>(answer, who, f);
    }

    // The same for several messages: reply({claimMail, claimAllMails}, ...). Their bodies aren't compared.
    using Several = std::initializer_list<Incoming>;
    template <class... How> void reply(Several messages, How&&... how) {
        for (Incoming message : messages) reply(message, how...);
    }
    template <class... How> void refused(Several answers, How&&... how) {
        for (Incoming answer : answers) refused(answer, how...);
    }
    template <class... How> void unknown(Several answers, How&&... how) {
        for (Incoming answer : answers) unknown(answer, how...);
    }
    template <class... How> void failed(Several answers, How&&... how) {
        for (Incoming answer : answers) failed(answer, how...);
    }

    Connection& con;

private:
    template <int outcomes, class F> void hear(Incoming answer, Owner& who, F f) {
        con.addEventListener(answer.id, MessageListener::on<outcomes>(who, f));
    }
};
