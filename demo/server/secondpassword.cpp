// The second password, which protects the player's items: after each login he enters it once, before he trades, drops
// or auctions items or manages his guild. A forgotten password can be cleared, which takes three days.
#include "base/text.h"
#include "Deeds.h"
#include "features/character/password/messages.h"
#include "OnCommand.h"
#include "screens/texts.h"
#include "SecondPasswords.h"
#include "Server.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

namespace demo {

namespace secondpassword {

using State = PassWordState::State;

constexpr int32_t wrong = 21062, needed = 21060, alreadySet = 21063;  // the texts of refusals
constexpr int32_t mostErrors = 5;
constexpr int32_t lockedFor = 600, clearsAfter = 3 * 86400;  // seconds

// The password itself isn't saved, only a digest with a random salt.
struct Password {
    static constexpr const char* saved = "secondpassword";
    template <class S> void body(S& s) { s(salt, digest, errors, clearedAt, lockedUntil); }

    std::string salt, digest;
    int32_t errors = 0;        // wrong attempts since the last correct one
    int32_t clearedAt = 0;     // the second in which a forgotten password is cleared; 0: it stays
    int32_t lockedUntil = 0;   // the second until which no password is accepted; 0: it isn't locked
    int32_t enteredSince = 0;  // the time of the login for which the player has entered the password
};

// Random bytes for the salt, as text.
std::string random(size_t length) {
    std::string bytes(length, 0);
    RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), static_cast<int>(length));
    return base64(bytes);
}
// The digest takes long on purpose, so that nobody can try many passwords.
std::string digestOf(const std::string& seal, const std::string& salt) {
    constexpr int rounds = 20000;
    unsigned char digest[32];
    PKCS5_PBKDF2_HMAC(seal.data(), static_cast<int>(seal.size()), reinterpret_cast<const unsigned char*>(salt.data()),
                      static_cast<int>(salt.size()), rounds, EVP_sha256(), sizeof digest, digest);
    return base64(std::string(reinterpret_cast<char*>(digest), sizeof digest));
}

// The player's second password. It is brought up to date first: a forgotten password is removed if its three days are
// over, and a locked one is unlocked if its ten minutes are over.
Password& passwordOf(Role& role) {
    Password& password = role.get<Password>();
    int32_t now = role.server.seconds();
    bool isCleared = password.clearedAt && now >= password.clearedAt;
    if (isCleared) {
        password.salt.clear();
        password.digest.clear();
        password.clearedAt = 0;
    }
    // A lock that ends later than any lock can was set while the server's clock was wrong.
    bool isLocked = now < password.lockedUntil && password.lockedUntil <= now + lockedFor;
    if (password.lockedUntil && !isLocked) password.lockedUntil = password.errors = 0;
    return password;
}
State stateOf(const Password& password) {
    if (password.digest.empty()) return State::None;
    if (password.lockedUntil) return State::Locked;
    return password.clearedAt ? State::Clearing : State::Set;
}
// Sends the state of the password, with the second in which this state ends.
void tell(Role& role) {
    const Password& password = passwordOf(role);
    State state = stateOf(password);
    int32_t endsAt = state == State::Locked ? password.lockedUntil : password.clearedAt;
    role.send(secondPasswordState, PassWordState{password.errors, state, endsAt});
}

// Sets timers that tell the client when a locked password is unlocked, and when a forgotten one is removed.
void awaitEnd(Role& role) {
    const Password& password = passwordOf(role);
    for (int32_t until : {password.lockedUntil, password.clearedAt}) {
        if (!until) continue;
        // The time is a parameter so that there can be two timers. Without it the second would replace the first.
        auto tellThen = [](Role& role, int32_t) { tell(role); };
        role.server.after(int64_t{until - role.server.seconds()} * 1000, role, until, tellThen);
    }
}

const OnDeed arrives([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Returned) {
        tell(role);
        awaitEnd(role);
    }
});

const OnCommand set(setSecondPassword, [](Role& role, const std::string& seal) {
    Password& password = passwordOf(role);
    if (stateOf(password) != State::None || seal.empty()) throw Refused{alreadySet};
    password.salt = random(16);
    password.digest = digestOf(seal, password.salt);
    password.enteredSince = role.lastLoginTime;
    tell(role);
});

// Checks the password that the player has entered. After five errors no password is accepted for ten minutes.
const OnCommand enter(enterSecondPassword, [](Role& role, const std::string& seal) {
    Password& password = passwordOf(role);
    if (password.digest.empty() || password.lockedUntil) throw Refused{wrong};
    bool wasEnteredBefore = password.enteredSince == role.lastLoginTime;
    if (wasEnteredBefore) return tell(role);
    bool isCorrect = digestOf(seal, password.salt) == password.digest;
    if (!isCorrect) {
        ++password.errors;
        if (password.errors >= mostErrors) {
            password.lockedUntil = role.server.seconds() + lockedFor;
            awaitEnd(role);
        }
        tell(role);
        throw Refused{wrong};
    }
    password.errors = 0;
    password.enteredSince = role.lastLoginTime;
    tell(role);
});

// The player has forgotten his password: it is removed after three days. Until then he can decide to keep it.
const OnCommand clear(clearSecondPassword, [](Role& role) {
    Password& password = passwordOf(role);
    if (stateOf(password) == State::Set) {
        password.clearedAt = role.server.seconds() + clearsAfter;
        awaitEnd(role);
    }
    tell(role);
});
const OnCommand keepPassword(keepSecondPassword, [](Role& role) {
    Password& password = passwordOf(role);
    if (stateOf(password) != State::Clearing) throw Refused{Texts::conditionsNotMet};
    password.clearedAt = 0;
    tell(role);
});

}  // namespace secondpassword

void checkSecondPassword(Role& role) {
    const secondpassword::Password& password = secondpassword::passwordOf(role);
    if (password.digest.empty() || password.enteredSince == role.lastLoginTime) return;
    role.send(secondPasswordNeeded);
    throw Refused{secondpassword::needed};
}

}  // namespace demo
