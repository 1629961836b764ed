#include "base/text.h"
#include "Deeds.h"
#include "features/character/password/messages.h"
#include "OnCommand.h"
#include "SecondPasswords.h"
#include "Server.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

namespace demo {

namespace secondpassword {

using State = PassWordState::State;

constexpr int32_t wrong = 21062, needed = 21060, alreadySet = 21063, notReady = -2222;
constexpr int32_t mostErrors = 5, lockedFor = 600, clearsAfter = 3 * 86400;

// Of the password only a salted digest is kept.
struct Password {
    static constexpr const char* saved = "secondpassword";
    template <class S> void body(S& s) { s(salt, digest, errors, clearedAt, lockedUntil); }

    std::string salt, digest;
    int32_t errors = 0, clearedAt = 0, lockedUntil = 0;
    int32_t enteredSince = 0;  // since this login the player needn't enter it again
};

std::string random(size_t length) {
    std::string bytes(length, 0);
    RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), static_cast<int>(length));
    return base64(bytes);
}
std::string digestOf(const std::string& seal, const std::string& salt) {
    constexpr int rounds = 20000;
    unsigned char digest[32];
    PKCS5_PBKDF2_HMAC(seal.data(), static_cast<int>(seal.size()), reinterpret_cast<const unsigned char*>(salt.data()),
                      static_cast<int>(salt.size()), rounds, EVP_sha256(), sizeof digest, digest);
    return base64(std::string(reinterpret_cast<char*>(digest), sizeof digest));
}

Password& passwordOf(Role& role) {
    Password& own = role.get<Password>();
    int32_t now = role.server.seconds();
    if (own.clearedAt && now >= own.clearedAt) {
        own.salt.clear();
        own.digest.clear();
        own.clearedAt = 0;
    }
    bool isLocked = now < own.lockedUntil && own.lockedUntil <= now + lockedFor;  // or the clock was wrong then
    if (own.lockedUntil && !isLocked) own.lockedUntil = own.errors = 0;
    return own;
}
State stateOf(const Password& own) {
    if (own.digest.empty()) return State::None;
    return own.lockedUntil ? State::Locked : own.clearedAt ? State::Clearing : State::Set;
}
void tell(Role& role) {
    const Password& own = passwordOf(role);
    State state = stateOf(own);
    role.send(secondPasswordState,
              PassWordState{own.errors, state, state == State::Locked ? own.lockedUntil : own.clearedAt});
}

// Being locked and clearing end by themselves.
void awaitEnd(Role& role) {
    const Password& own = passwordOf(role);
    for (int32_t until : {own.lockedUntil, own.clearedAt})
        if (until)
            role.server.after(int64_t{until - role.server.seconds()} * 1000, role, until,
                              [](Role& role, int32_t /*each end by itself*/) { tell(role); });
}

const OnDeed arrives([](Role& role, Deed deed, int32_t, int32_t) {
    if (deed == Deed::Returned) {
        tell(role);
        awaitEnd(role);
    }
});

const OnCommand set(setSecondPassword, [](Role& role, const std::string& seal) {
    Password& own = passwordOf(role);
    if (stateOf(own) != State::None || seal.empty()) throw Refused{alreadySet};
    own.salt = random(16);
    own.digest = digestOf(seal, own.salt);
    own.enteredSince = role.lastLoginTime;
    tell(role);
});

const OnCommand enter(enterSecondPassword, [](Role& role, const std::string& seal) {
    Password& own = passwordOf(role);
    if (own.digest.empty() || own.lockedUntil) throw Refused{wrong};
    if (own.enteredSince == role.lastLoginTime) return tell(role);  // to check it takes long on purpose
    if (digestOf(seal, own.salt) != own.digest) {
        if (++own.errors >= mostErrors) {
            own.lockedUntil = role.server.seconds() + lockedFor;
            awaitEnd(role);
        }
        tell(role);
        throw Refused{wrong};
    }
    own.errors = 0;
    own.enteredSince = role.lastLoginTime;
    tell(role);
});

const OnCommand clear(clearSecondPassword, [](Role& role) {
    Password& own = passwordOf(role);
    if (stateOf(own) == State::Set) {
        own.clearedAt = role.server.seconds() + clearsAfter;
        awaitEnd(role);
    }
    tell(role);
});
const OnCommand keep(keepSecondPassword, [](Role& role) {
    Password& own = passwordOf(role);
    if (stateOf(own) != State::Clearing) throw Refused{notReady};
    own.clearedAt = 0;
    tell(role);
});

}  // namespace secondpassword

void checkSecondPassword(Role& role) {
    const secondpassword::Password& own = secondpassword::passwordOf(role);
    if (own.digest.empty() || own.enteredSince == role.lastLoginTime) return;
    role.send(secondPasswordNeeded);
    throw Refused{secondpassword::needed};
}

}  // namespace demo
