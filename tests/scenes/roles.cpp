#include "config/GlobalVar.h"
#include "login/events.h"
#include "login/messages.h"
#include "Play.h"

namespace {

// The window in which the player creates and chooses characters.
struct Roles : Play {
    // Components of the windows that the tests use
    static constexpr auto nameInput = "chuangjue/lab_mingzi";
    static constexpr auto errorLabel = "chuangjue/lab_sm";
    static constexpr auto femaleButton = "chuangjue/view_1/btn_nv";
    static constexpr auto mageButton = "chuangjue/view_1/btn_fa";
    static constexpr auto firstCharacterLabel = "chuangjue/lab_1";
    static constexpr auto firstCharacter = "chuangjue/namedi1";
    static constexpr auto newCharacterButton = "chuangjue/btn_cj";
    static constexpr auto backButton = "chuangjue/btn_fh";

    // Starts the client with these launch parameters and waits for the window.
    void logIn(const Value& more = {}) {
        Value parameters = Value::object({{"userid", "test1"}});
        for (const auto& field : more.fields()) parameters.set(field.name(), field.value);
        stop();
        start(parameters);
        waitFor(chooseCharacterWindow);
        seconds(.5);
    }
    void typeName(const std::string& text) { type(nameInput, text); }
    // The player taps the button to enter the game, and reads why he can't.
    void expectRefusal(const std::string& why) {
        tap(enterGameButton);
        until(
            "the window says " + why, [&] { return isShown(errorLabel) && text(errorLabel) == why; }, 1);
    }
    const demo::Role* playedCharacter() { return server->accounts["test1"].gate->role.get(); }
    void enter() {
        tap(enterGameButton);
        waitForEnd(chooseCharacterWindow);
    }
};

TEST_F(Roles, ANewPlayerCreatesTwoCharactersAndChoosesOne) {
    logIn();
    picture("role_new");
    typeName("云中鹤");
    tap(femaleButton);
    tap(mageButton);
    enter();
    ASSERT_TRUE(playedCharacter());
    EXPECT_EQ(playedCharacter()->record.nickname, "云中鹤");
    constexpr int32_t female = 2, mage = 2;
    EXPECT_EQ(playedCharacter()->record.gender, female);
    EXPECT_EQ(playedCharacter()->record.faction, mage);

    // At the next login the player creates a second character.
    logIn();
    picture("role_one");
    EXPECT_EQ(text(firstCharacterLabel), "云中鹤");
    tap(newCharacterButton);
    tap(backButton);
    EXPECT_TRUE(isShown(newCharacterButton)) << "the button leads back to the list of characters";
    tap(newCharacterButton);
    seconds(1);
    enter();

    // An account can't have more than two characters. The player chooses the first one.
    logIn(Value::object({{"width", 1600}}));
    picture("role_two");
    EXPECT_FALSE(isShown(newCharacterButton));
    tap(firstCharacter);
    enter();
    EXPECT_EQ(playedCharacter()->record.nickname, "云中鹤");

    // The player logs out, and returns to the window in which he chooses a character.
    GlobalVar::returnRole = true;  // instead of to the login
    SendEvent(Events::restGame);   // logs out
    waitFor(chooseCharacterWindow);
}

TEST_F(Roles, TheWindowSaysWhyANameIsRefusedAndProposesAnother) {
    server->accounts.createRole(server->accounts["other"], {"云中鹤", 1, 1});
    logIn();

    // Too short, too short, special characters, special characters, a forbidden word, and a name that is taken
    struct {
        const char *name, *why;
    } cases[] = {
        {"", "名字至少需要2个字"},          {"云", "名字至少需要2个字"},        {"云_鹤", "名字不能包含特殊字符"},
        {"云。鹤", "名字不能包含特殊字符"}, {"开外挂", "名字不能包含特殊字符"}, {"云中鹤", "该用户名已经被注册"},
    };
    for (const auto& [name, why] : cases) {
        typeName(name);
        expectRefusal(why);
        EXPECT_NE(text(nameInput), name) << "the field contains a proposal";
    }
    seconds(1);
    typeName("云中鹤");
    tapTwice(enterGameButton);
    seconds(1);
    EXPECT_FALSE(playedCharacter()) << "the second tap doesn't accept the proposal, which the player hasn't read yet";
    EXPECT_NE(text(nameInput), "云中鹤");
    server->refused[makeRole] = -1102;  // the account has too many characters
    typeName("风清扬");
    expectRefusal("角色列表已满");  // "too many characters"
    EXPECT_EQ(text(nameInput), "风清扬");
}

TEST_F(Roles, ANewCharacterIsListedAlsoWhenTheServerDoesntLetItEnterYet) {
    server->refused[ownRecordCame] = -1;
    logIn();
    typeName("风清扬");
    expectRefusal("操作失败");  // "the operation has failed"
    EXPECT_EQ(text(firstCharacterLabel), "风清扬");
    tap(newCharacterButton);
    EXPECT_NE(text(nameInput), "风清扬") << "the next character needs another name";
}

TEST_F(Roles, TheChosenCharacterStaysChosenWhenTheServerRefusesItFirst) {
    for (const char* name : {"云中鹤", "风清扬"}) server->accounts.createRole(server->accounts["test1"], {name, 1, 1});
    logIn();
    tap(firstCharacter);
    server->refused[ownRecordCame] = -1;
    expectRefusal("操作失败");
    server->refused.clear();
    seconds(1);
    enter();
    EXPECT_EQ(playedCharacter()->record.nickname, "云中鹤");
}

}  // namespace
