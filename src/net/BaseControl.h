#pragma once
#include "base/owner.h"
#include "net/ConnectionManager.h"
#include "net/Refusal.h"

// Says which functions handle the messages of the server. Controllers derive from this class, and a window has a member
// `BaseControl server_`. Each call of reply() in the constructor connects a message with a function:
//   server_.reply(listMails, *this, &EmailView::EmailData);
// `listMails` is the declaration of a command. In all functions of this class it stands for the answer to that command.
class BaseControl : public Owner {
public:
    // `con` is the connection to the server whose messages are handled: without an argument that to the game server.
    explicit BaseControl(Connection& con = ConnectionManager::getConnection()) : con(con) {}

    // Calls `f` each time the message arrives. Its parameters are the fields of the message, and behind them, if it
    // needs them, the values that were sent with the command, as Asked<T>. It isn't called if the server has refused
    // the command.
    // If `owner` is a window, `f` is only called while the window is shown. Answers to commands that were sent in that
    // time still arrive after the window was closed.
    template <class M, class F> void reply(M message, F f) { reply(message, *this, f); }
    template <class M, class F> void reply(M message, Owner& owner, F f) {
        static_assert(bodies::isHeardBy<M>(typename Signature<F>::Taken{}), "the message has another body");
        con.addEventListener(Incoming(message).id, MessageListener::to(owner, f));
    }
    template <class M, class C, class D, class... A> void reply(M message, C& owner, void (D::*method)(A...)) {
        reply(message, owner, Method<D, A...>{&static_cast<D&>(owner), method});
    }
    // Stores the body of each such message in `target`, and then raises the event.
    template <class M, class T> void reply(M message, T& target, EventOf<> changed) {
        reply(message, [target = &target, changed](const T& body) {
            *target = body;
            SendEvent(changed);
        });
    }
    // Calls `f` if the server refuses the command. The first parameter of `f` is the error code, and behind it can
    // stand the values of the command. `f` needn't tell the player the reason: the connection shows him the text of the
    // error code (see Refusal).
    template <class F> void refused(Incoming answer, F f) { refused(answer, *this, f); }
    template <class F> void refused(Incoming answer, Owner& owner, F f) { handle<Outcome::Refused>(answer, owner, f); }
    // Calls `f` if the connection was lost before the answer arrived. The server may have carried out the command, or
    // may never have received it.
    template <class F> void unknown(Incoming answer, F f) { unknown(answer, *this, f); }
    template <class F> void unknown(Incoming answer, Owner& owner, F f) { handle<Outcome::Unknown>(answer, owner, f); }
    // Calls `f` in both cases, for code that only has to know that it needn't wait any longer. If the connection was
    // lost, the error code is 0.
    template <class F> void failed(Incoming answer, F f) { failed(answer, *this, f); }
    template <class F> void failed(Incoming answer, Owner& owner, F f) {
        handle<Outcome::Refused | Outcome::Unknown>(answer, owner, f);
    }

    // Use one function for several messages: reply({claimMail, claimAllMails}, ...). The compiler doesn't check whether
    // the parameters of the function fit the bodies of these messages.
    using Several = std::initializer_list<Incoming>;
    template <class... Handler> void reply(Several messages, Handler&&... handler) {
        for (Incoming message : messages) reply(message, handler...);
    }
    template <class... Handler> void refused(Several answers, Handler&&... handler) {
        for (Incoming answer : answers) refused(answer, handler...);
    }
    template <class... Handler> void unknown(Several answers, Handler&&... handler) {
        for (Incoming answer : answers) unknown(answer, handler...);
    }
    template <class... Handler> void failed(Several answers, Handler&&... handler) {
        for (Incoming answer : answers) failed(answer, handler...);
    }

    Connection& con;

private:
    // Calls `f` when a command has one of these outcomes.
    template <int outcomes, class F> void handle(Incoming answer, Owner& owner, F f) {
        con.addEventListener(answer.id, MessageListener::on<outcomes>(owner, f));
    }
};
