/*
 * Runs short scripts through the interpreter and compares the result, as text or as an error, with
 * what is expected. Programs go to Script::execute() as source text. Classes are put into
 * Script::scripts as source, or into Script::ascs when they are parsed already, and are then asked
 * for by name. These tables are static and outlast a single test, so the fixtures start the
 * interpreter before each test and empty what they have filled afterwards. The later tests let
 * scripts extend compiled windows and controllers, which also needs an interface, a layout and a
 * Session.
 */
#include "script/Script.h"
#include "base/amf.h"
#include "features/items/recycling/events.h"
#include "interface.h"
#include "log.h"
#include "script/arguments.h"
#include "script/ASC.h"
#include "script/DeclaredEvent.h"
#include "script/dump.h"
#include "script/names.h"
#include "script/Offer.h"
#include "script/Optimize.h"
#include "script/ScriptParser.h"
#include "script/session.h"
#include "velm/Button.h"
#include "velm/Dialog.h"
#include "velm/Label.h"
#include "velm/List.h"
#include "velm/ViewBuilder.h"

namespace {

// GoogleTest makes a new fixture for each test, so each test begins with a freshly started
// interpreter. Within one test the interpreter stays the same, and variables of one program are
// still there for the next.
struct Scripts : testing::Test {
    Scripts() { Script::init(); }
    ~Scripts() override {
        // The tables and the switch `optimize` are static. Without this, a class such as "Animal"
        // or the simplifying that one test turns on would still be there in the next test.
        Script::scripts.clear();
        Script::ascs.clear();
        Script::optimize = false;
        Script::dispose();
    }
    // Encoding gives texts quotes and writes null inside a list as nothing, so "[,5]" is a list of
    // null and 5. Errors of the script are passed on to the caller.
    static std::string result(const std::string& program) { return Script::encode(Script::execute(program)); }
};

// A script and its result as text. `result` is null if the script must end with an error.
struct Program {
    const char* text;
    // SayWhereTheyAreNotUnderstood uses this field differently: there it is a part of the message
    // that the error must contain.
    const char* result;
};

// The programs run in this order in one interpreter, so a row may rely on an earlier one: `return
// kept;` gives 2 only because the row before it has declared and raised `kept`. Lists are encoded
// after the whole program has run. In the row with splice(), `l` is [3,9,5] after the splice, but
// the result shows [9,5], because shift() has taken the 3 from the same list by then. Comparisons
// group from the right: in `1 < 2 == true`, `2 == true` is false first, and 1 < false is false.
const Program programs[] = {
    // Values and operators.
    {"return 1 + 2 * 3 - 4 / 2;", "5"},
    {"\uFEFFreturn 10 - 3 - 2;", "5"},  // editors put a mark before a text
    {"return 7 % 4 << 2 | 1;", "13"},
    {"return 5 & 3 ^ 1;", "0"},
    {"return -8 >> 1;", "-4"},
    {"return -1 >>> 28;", "15"},
    {"return 1 + \"2\" + 3;", "\"123\""},
    {"return \"5\" - 2;", "3"},
    {"return \"a\" < \"b\";", "true"},
    {"return 1 < 2 == true;", "false"},  // comparisons group from the right
    {"return \"5\" == 5 && \"2024-01-01\" != 2024;", "true"},
    {"return null == undefined;", "true"},
    {"return 0 || \"x\";", "\"x\""},
    {"return 1 && 0 ? 2 : 3;", "3"},
    {"return !0;", "true"},
    {"return #FF0000 + 0x1F;", "16711711"},
    {"return [1, \"a\", null, {x: 2, y: [3]}];", "[1,\"a\",,{x:2,y:[3]}]"},
    {"var l = [1, 2, 3]; return l[1] + l.length;", "5"},
    {"return [\"abc\".length + 1, ([1, 2]).length + 1, /b/.test(\"abc\") && new Array(1, 2).length > 1];",
     "[4,3,true]"},
    {"return [(1 + 2).toString(), [1, 2].toString()];", "[\"3\",\"1,2\"]"},
    {"return \"青龙刀\".charAt(1);", "\"龙\""},
    {"return new Array(100001).join(\"ab\").replace(new RegExp(\"a\", \"g\"), \"\").length;", "100000"},
    {"return \"a,b\".split(\",\").join(\"-\");", "\"a-b\""},
    {"return parseInt(\"12px\") + int(2.9) + Number(\"0.5\");", "14.5"},
    {"return isNaN(\"x\" * 1) && typeof([]) == \"object\";", "true"},
    {"var o = {n: null}; return [\"n\" in o, o.hasOwnProperty(\"n\"), o.hasOwnProperty(\"m\")];", "[true,true,false]"},
    {"return [1 is int, 1.5 is int, \"a\" is String, 1 as String, ([]) is Array];", "[true,false,true,,true]"},
    {"var o = new Object(); o.l = new Array(1, 2); return o;", "{l:[1,2]}"},
    {"var l = new Array(2); l[1] = 5; return [l, new Array(\"2\")];", "[[,5],[\"2\"]]"},
    {"var l = [3, 1, 2, 5]; return [l.splice(1, 2, 9), l, l.slice(-1), l.indexOf(9), l.shift()];",
     "[[1,2],[9,5],[5],1,3]"},
    {"return [3, 1, 2].sort().reverse();", "[3,2,1]"},
    {"function down(a, b) { return b - a; } return [3, 10, 2].sort(down).concat([1], 0);", "[10,3,2,1,0]"},
    {"var n = 2.5; return [\"abcb\".substring(3, 1), \"abcb\".lastIndexOf(\"b\"), n.toFixed(2)];",
     "[\"bc\",3,\"2.50\"]"},
    {"return [([10, 9, 1]).sort(), ([10, 9, 1]).sort(Array.NUMERIC), ([\"b\", \"A\", \"c\"]).sort(1 | 2)];",
     "[[1,10,9],[1,9,10],[\"c\",\"b\",\"A\"]]"},
    {"var l = [{a: 1, b: 9}, {a: 1, b: 10}, {a: 0, b: 1}]; l.sortOn([\"a\", \"b\"], [16, 16 | Array.DESCENDING]); "
     "return l;",
     "[{a:0,b:1},{a:1,b:10},{a:1,b:9}]"},
    {"function odd(n, i) { return n % 2; } var l = [3, 4, 5]; return [l.filter(odd), l.map(odd), l.some(odd), "
     "l.every(odd)];",
     "[[3,5],[1,0,1],true,false]"},
    {"return [\"青龙刀\".split(\"\"), \"a,b,c\".split(\",\", 2), \"abcb\".slice(-3, -1), \"abcb\".indexOf(\"b\", 2)];",
     "[[\"青\",\"龙\",\"刀\"],[\"a\",\"b\"],\"bc\",3]"},
    {"var n = 255; return [n.toString(16), n.toString(), ([5, 6, 5]).indexOf(5, 1), ([5, 6, 5]).lastIndexOf(5)];",
     "[\"ff\",\"255\",2,2]"},
    {"return \"aXb\".replace(\"X\", \"-\").toUpperCase();", "\"A-B\""},
    {"return [/b/.test(\"abc\"), \"abcB\".replace(/b/gi, \"-\"), \"a1b22\".match(new RegExp(\"[0-9]+\", \"g\"))];",
     "[true,\"a-c-\",[\"1\",\"22\"]]"},
    {"return [encodeURI(\"a b/中(1)\"), decodeURI(\"%E4%B8%AD%2F\"), decodeURIComponent(\"%2F\")];",
     "[\"a%20b/%E4%B8%AD(1)\",\"中%2F\",\"/\"]"},
    {"return encodeURIComponent(\"a b&c(1)*'!~\");", "\"a%20b%26c(1)*'!~\""},
    {"return [getVecUInt([-1, \"2.7\"]), getObjectKeys({a: 1, b: 2}), Int64(5), parseFloat(\"0x10\"), "
     "parseFloat(\"#ff\")];",
     "[[4294967295,2],[\"a\",\"b\"],5,0,NaN]"},
    {"var id = new Int64(5, 2); return [id.toNumber(), id.low, id.high, id.isZero(), id.equal(Int64(5)), id is Int64];",
     "[8589934597,5,2,false,false,true]"},
    {"return [parseInt(\"-0x1F\"), parseInt(\"ff\", 16), isXMLName(\"a1\"), isXMLName(\"1a\")];",
     "[-31,255,true,false]"},
    // Variables.
    {"var a:int; var b:String; var c:Vector.<int>=[1]; return [a, b, c.length];", "[0,,1]"},
    {"var a:*=5; function f(b:Vector.<int>=null, c:*=2) { return c; } return a + f();", "7"},
    {"var y = 1; NONE::a NONE::b y = 7; NONE::a y = y = 4; return y;", "1"},
    {"var a:Vector.<String>=new Vector.<String>(); a.push('x'); return [a, Vector.<int>([1.5, '2']), "
     "new Vector.<uint>(2)];",
     "[[\"x\"],[1,2],[0,0]]"},
    {"var a = [1, 2, 3]; a.length = 1; return a;", "[1]"},
    {"var a = 1; var b = 2; a = b = 5; return a + b;", "10"},
    {"function f() { var Array; return Array(1, 2); } return f();", "[1,2]"},
    {"function f() { var Array; Array = 3; return Array; } return f();", "3"},
    {"var kept = 1; function f() { return kept; } kept++; return f();", "2"},
    {"return kept;", "2"},  // a variable of the program before
    {"var a = \"5\"; return [a++, a];", "[5,6]"},
    {"var a = \"5\"; ++a; return a;", "\"51\""},
    {"var o = {}; return [o.lost.n++, ++o.lost.n];", "[0,0]"},
    {"var a = 7; a -= 2; a *= 3; a /= 5; a %= 2; a ^= 3; return a;", "2"},
    {"var o = {n: 1}; o.n += 2; o[\"m\"] = 4; return o;", "{n:3,m:4}"},
    {"var l = []; l.push(1, 2); l[2] = 3; return l;", "[1,2,3]"},
    // Statements.
    {"if (0) { return 1; } else if (1) return 2; else return 3;", "2"},
    {"var n = 0; while (true) { n++; if (n < 3) continue; break; } return n;", "3"},
    {"var s = 0; for (var i = 0; i < 5; i++) { if (i == 3) continue; s += i; } return s;", "7"},
    {"var s = 0; for (var i = 0, j = 0; i < 2; i++) s++; return s;", nullptr},
    {"var s = \"\"; for (var k in {a: 1, b: 2}) s += k; return s;", "\"ab\""},
    {"var s = 0; for each (var v:int in [4, 5]) s += v; return s;", "9"},
    {"for (var i = 0; i < 3; i++) for each (var v in [1, 2]) if (v == 2) return i + v;", "2"},
    {"switch (2) { case 1: return 1; case 2: case 3: if (true) break; return 3; default: return 4; } return 5;", "5"},
    {"switch (9) { case 1: return 1; default: return 4; }", "4"},
    {"var s = \"\"; try { null.x = 1; s += \"a\"; } catch (e) { s += \"b\"; } finally { s += \"c\"; } return s;",
     "\"bc\""},
    {"try { nobody.x.y = 1; } catch (e) { return \"lost\"; }", "\"lost\""},
    {"function twice(n:int = 4) { return n * 2; } return [twice(), twice(5)];", "[8,10]"},
    {"function f(a, b, c = 3) { return arguments.length; } function g(a, b) { return arguments.length; } "
     "return [f(), f(1, 2, 3, 4), g(1)];",
     "[3,4,1]"},
    {"function fact(n) { return n < 2 ? 1 : n * fact(n - 1); } return fact(10);", "3628800"},
    {"return", "null"},
    {"if (1) return else return 2;", "null"},
    {"/* a */ // b\n return 1; // c", "1"},
};

// Scripts can use a type of the game only if a shape describes it: without one they would get null, and no error would
// say why.
TEST(ScriptShapes, AreThereForAllThatScriptsSee) {
    // EXPECT instead of ASSERT lets the loop go on, so one run names all types whose shape is
    // missing.
    for (const NeededShape& shape : shapesNeeded()) EXPECT_TRUE(shape.isThere()) << shape.type;
}

TEST_F(Scripts, CalculateWhatTheySay) {
    for (const Program& program : programs) {
        // A null `result` can't be compared as text, so it has to be sorted out first. The
        // program's text is added to a failure because the line number is the same for all rows.
        if (program.result) EXPECT_EQ(result(program.text), program.result) << program.text;
        else EXPECT_THROW(result(program.text), ScriptError) << program.text;
    }
}

// The message of an error contains the line or the part of the program that is wrong.
TEST_F(Scripts, SayWhereTheyAreNotUnderstood) {
    // Lines are counted from 0: two line breaks stand before the `if`, so the message says 2. A
    // tab of the program appears in the message as four spaces, which is why the part for `a.b =
    // 5` begins with spaces.
    const Program wrong[] = {
        {"return 1 +;", "行号:0,return 1 +;，单词：;"},
        {"\n\nif (1) {", "行号:2"},
        {"a ? b ? 1 : 2 : 3;", "语法错误"},
        {"return \"open", "Unterminated string literal"},
        {"/* open", "Multi-line comment not closed"},
        {"return 1 ， 2;", "Unexpected ， 2;"},
        {"var a = null;\n\ta.b = 5;", "左值取值失败=    a.b = 5;"},
        {"parseInt(1) = 5;", "左值取值失败=parseInt(1) = 5;"},
    };
    // ADD_FAILURE is reached only if a program runs without an error. It doesn't leave the loop,
    // so the remaining programs are still tried.
    for (const Program& program : wrong) {
        try {
            Script::execute(program.text);
            ADD_FAILURE() << program.text;
        } catch (const ScriptError& error) {
            EXPECT_NE(std::string(error.what()).find(program.result), std::string::npos) << error.what();
        }
    }
    // The parser has to give up on deep nesting by itself. If it went one call deeper for each of
    // the 100000 brackets without a limit, the stack would overflow, and no `catch` could help.
    EXPECT_THROW(Script::execute(std::string(100000, '(')), ScriptError);
}

// Scripts that never end, or that are nested too deeply, are stopped with an error and don't crash the game.
TEST_F(Scripts, HostileOnesEndWithAMessage) {
    // Builds "return ", then 100000 times the part, then "1;". For "-" this is a number with
    // 100000 signs before it, for "1 + " a sum with 100001 terms.
    auto repeated = [](const char* part) {
        std::string text = "return ";
        for (int i = 0; i < 100000; ++i) text += part;
        return text + "1;";
    };
    // These hide the table of the same name above. They go on without end in different ways:
    // loops, one of them inside a `try` of the script, functions that call themselves, a text that
    // doubles, an index far behind the end of a list, lists that contain themselves directly or
    // through another list, and very long expressions.
    const std::string programs[] = {
        "while (true) {}",
        "try { for (var i = 0; 1; i++) {} } catch (e) {} return 1;",
        "function f() { return f(); } return f();",
        "function f() { return -(-(-(-(-f())))); } return f();",
        "var s = \"xx\"; while (true) s += s;",
        "var l = []; l[999999999] = 1;",
        "var l = []; l.push(l); return l.join();",
        "var l = []; l.push([l]); return l.join();",
        repeated("1 + "),
        repeated("1 == "),
        repeated("-"),
        repeated("1 && "),
        repeated("1 ? 2 : "),
    };
    // A program may also end without an error, since a long sum can be calculated after all. What
    // counts is that execute() comes back, and that an error, if there is one, has a message.
    for (const std::string& program : programs) {
        try {
            Script::execute(program);
        } catch (const std::runtime_error& error) { EXPECT_NE(std::string(error.what()), ""); }
    }
    // After all these errors the same interpreter must still run an ordinary program.
    EXPECT_EQ(result("return 1;"), "1");
}

// A script that needs too much memory is stopped.
TEST_F(Scripts, DoNotFillTheMemory) {
    // Each filling becomes the body of a function, so its variables are local to the call. At the
    // top level they would outlast the program and go on holding their memory. The sizes grow
    // fast: in the row with replace(), `s` has 65536 letters, and each of them is replaced by all
    // of `s`, which would make 65536 * 65536 letters.
    for (const char* filling : {"var a = new Array(1000000); for (var i = 0; i < 40; i++) a = a.concat(a);",
                                "var a = []; while (true) a.push({x: 1, b: [1, 2, 3]});",
                                "var a = []; while (true) a.push(new Array(1000000));",
                                "var a = []; var s = new Array(9999).join(); while (true) a.push(s.split(','));",
                                "var s = new Array(65537).join('a'); s.replace(new RegExp('a', 'g'), s);",
                                "var s = new Array(1 << 20).join(); while (true) s.concat(s, s, s, s);"})
        EXPECT_THROW(Script::execute(std::string("function fills() {") + filling + "} fills();"), ScriptStopped)
            << filling;
    // Each of these functions keeps some more memory at each call. When a function reaches the limit, it is stopped and
    // not called again.
    Script::execute(
        "var text = new Array(100000).join(); var kept;"
        "function lists() { for (var i = 0; i < 50; i++) kept[kept.length] = new Array(1000); }"
        "function texts() { for (var i = 0; i < 20; i++) kept[kept.length] = text + i; }"
        "function names() { var named = {}; named[text + kept.length] = 1; kept.push(named); }"
        "function methods() { kept.push((text + kept.length).charAt); }");
    // The four functions hold memory in different forms: many lists, many texts, long names of
    // fields, and methods bound to a text. One call needs little: lists() adds 50 lists of 1000
    // elements. Only what stays in `kept` from call to call reaches the limit.
    for (const char* function : {"lists", "texts", "names", "methods"}) {
        // Calls the function from C++ as an event of the game would, each time as a run of its
        // own. An exception leaves the loop, so the first stop ends it.
        auto callOften = [&] {
            ScriptArgs none;
            for (int i = 0; i < 3000; ++i) Script::getFunc(function).object()->call({}, none);
        };
        // Replaces the list, so that what the function before has kept is released and the next
        // one starts with an empty list.
        Script::execute("kept = [];");
        EXPECT_THROW(callOften(), ScriptStopped) << function;
        // The length at the moment of the stop. If the second callOften() still ran the function,
        // the list would be longer afterwards.
        std::string held = result("return kept.length;");
        // This call stands outside of EXPECT_THROW on purpose: calls of a stopped function must
        // return quietly, and an exception here would fail the test.
        callOften();
        EXPECT_EQ(result("return kept.length;"), held) << function;
    }
    // A text that many elements of a list share needs its memory only once. But returning the list would copy it for
    // each element, so that is stopped.
    result("kept = []; for (var i = 0; i < 100000; i++) kept.push(text); return kept.length;");
    // `text` has 99999 characters, so writing it out for each of the 100000 elements would take
    // about ten thousand million characters.
    EXPECT_THROW(result("return kept;"), ScriptStopped);
    // Other scripts still run, and memory that they have released doesn't count.
    EXPECT_EQ(result("var n = 0; for (var i = 0; i < 200; i++) n += new Array(100000).length; return n;"), "20000000");
}

// A function that runs too long is stopped, and later calls of it do nothing. Other functions are still called.
TEST_F(Scripts, WhoHasHeldTheGameIsNotCalledAgain) {
    // `calls` is raised before the endless loop, so it counts how often sorts() has been entered,
    // even though it never gets to its end. The list of 20000 numbers makes each single sort()
    // take a while, too.
    Script::execute(
        "var calls = 0; var all = []; for (var i = 0; i < 20000; i++) all.push(i % 7);"
        "function sorts() { calls++; while (true) all.sort(); } function counts() { calls += 10; }");
    // The limit is a global variable. It is lowered to 50 milliseconds to keep the test short, and
    // the old value is put back below for everything that runs later.
    int usual = std::exchange(maxRunMilliseconds, 50);
    ScriptArgs none;
    EXPECT_THROW(Script::getFunc("sorts").object()->call({}, none), ScriptStopped);
    Script::getFunc("sorts").object()->call({}, none);
    maxRunMilliseconds = usual;
    Script::getFunc("counts").object()->call({}, none);
    // 1 from the first call of sorts() and 10 from counts(). If the second call of sorts() had
    // entered the function, this would be 12.
    EXPECT_EQ(result("return calls;"), "11");
}

// An event must be declared in one place only. The error names both places.
TEST(ScriptEvents, ASecondPlaceOfANameIsRefused) {
    try {
        // The header included above has declared this event already, so the constructor must throw
        // here.
        DeclaredEvent(Events::recycleAgreed, "elsewhere/events.h:7");
        FAIL() << "the second declaration was accepted";
    } catch (const std::logic_error& error) {
        // The first place is given without its line number, so the test still holds when lines in
        // that header move.
        for (const char* place : {"items/recycling/events.h:", "elsewhere/events.h:7"})
            EXPECT_NE(std::string_view(error.what()).find(place), std::string_view::npos) << error.what();
    }
}

// Both classes stand in one text, Animal inside the package and Bird behind it. The constructor
// writes `_name` directly, while the setter adds "!", so the results show which way a name was
// set.
constexpr const char* animals = R"(package game.things {
import a.b.Sound;
[Event(name="x")]
public class Animal {
    public static var count:int = 0;
    protected var legs:int = 4;
    private var _name:String;
    public function Animal(name:String = "nobody") { _name = name; Animal.count += 1; }
    public function get name():String { return _name; }
    public function set name(value:String):void { _name = value + "!"; }
    public function speak():String { return name + " has " + legs + " legs"; }
    public function stand(legs) { return legs; }
    public static function total():int { return count; }
}
}
class Bird extends Animal {
    public function Bird(name) { super(name); this.legs = 2; }
    public function fly() { return speak() + " and wings"; }
    public function kin() { return [Animal.total(), this is Animal]; }
})";

// Creates objects of the script classes Animal and Bird, calls their methods and changes their fields.
TEST_F(Scripts, ClassesHaveMembersAndBases) {
    // Bird has no entry of its own. It becomes known when the text under "Animal" is read, so
    // Animal has to be asked for before Bird.
    Script::scripts["Animal"] = animals;
    ASSERT_TRUE(Script::hasScript("Animal"));
    EXPECT_FALSE(Script::hasScript("Fish"));
    auto cat = Script::New("Animal", {"cat"}), bird = Script::New("Bird", {"owl"});
    // Goes through the setter, which makes "tom!" of it. The owl keeps its name without "!",
    // because it has only passed through the constructor.
    cat->set("name", "tom");
    EXPECT_EQ(cat->call("speak").text(), "tom! has 4 legs");
    EXPECT_EQ(cat->call("stand").number(), 4) << "a parameter without a value doesn't hide the field of the same name";
    EXPECT_EQ(bird->call("fly").text(), "owl has 2 legs and wings");
    // Bird's constructor calls super(), so the cat and the owl have both been counted. The bird
    // created for kin() below is the third.
    EXPECT_EQ(Script::getStaticFunc("Animal", "count").number(), 2);
    EXPECT_EQ(result("return Animal.total();"), "2");
    EXPECT_EQ(result("return new Bird(\"owl\").kin();"), "[3,true]")
        << "in a class the name of its base can be used, too";
    EXPECT_EQ(result("return [new Bird(\"x\") is Animal, new Animal() is Bird];"), "[true,false]");
    // A method taken twice from one object must be the same function object, or comparing two
    // references to it would fail.
    EXPECT_EQ(cat->getAFunc("speak").object(), cat->get("speak").object());
    // The message has to be announced before the call that writes it. Calling a method that
    // doesn't exist is logged and doesn't throw.
    expectLog("的方法:swim 未定义");
    cat->call("swim");
    // The cat exists already when the method is added and finds it nevertheless: 2 + 4 legs gives
    // 6.
    Script::declare("function sit() { return 2 + legs; }", "Animal");
    EXPECT_EQ(cat->call("sit").number(), 6) << "a method can be added to a class";
}

// A parsed script can be simplified, saved and loaded again.
TEST_F(Scripts, AreStoredParsedAndSimplified) {
    // Set before anything is parsed; the fixture's destructor turns it off again.
    Script::optimize = true;
    Lex lex(
        "class Sum { static var n = 3; var all = 2 + 3 * 4; function get(x) { return \"a\" + \"b\" + x; trace(1); } }");
    GenTree tree;
    ScriptParser(lex, tree).classes();
    Optimize::optimizeTree(tree);
    // The first child of a function holds its parameters, the second its statements. Of `return`
    // and `trace(1)` only the `return` is left.
    EXPECT_EQ(tree.motheds.find("get")->childs[1]->size(), 1u) << "statements behind a return are removed";
    // Takes the tree through the bytes of AMF and back, so that the class below is built from what
    // a file would hold and not from the tree in memory.
    auto stored = readAmf(writeAmf(ASC::encode(tree)));
    // Leads to the statements of get(), the only method of the class. The indexes follow the order
    // in which ASC::encode() writes its lists and must change with it.
    const Value& body = (*stored)[5][0][6];
    EXPECT_TRUE(body[3].view().empty() && body[4].isNull()) << "a list of statements has neither a name nor a value";
    // Script::scripts has no entry for "Sum", so New() can only use the stored form.
    Script::ascs["Sum"] = *stored;
    auto sum = Script::New("Sum");
    EXPECT_EQ(sum->get("all").number(), 14);
    EXPECT_EQ(sum->call("get", {5}).text(), "ab5");
    EXPECT_EQ(Script::getStaticFunc("Sum", "n").number(), 3);

    // A stored class written by hand, with its name in the second place and a list with one
    // unusable entry in the fifth. Asking for the class must end with a ScriptError.
    Script::ascs["Bad"] = std::vector<Value>{
        nullptr, "Bad",   false,   nullptr, std::vector<Value>{std::vector<Value>{200, false, "", "+", nullptr}},
        nullptr, nullptr, nullptr, nullptr};
    EXPECT_THROW(Script::hasScript("Bad"), ScriptError);
}

// A compiled window and a compiled controller, which the scripts of the tests extend.
struct CounterView : Dialog {
    // "counter" is the name of the layout that the fixture ScriptScreens adds as test/counter.xml.
    // The window can be built only while that layout is there.
    CounterView() : Dialog("counter") {}
    void show() override {
        Dialog::show();
        ++shown;
    }
    // Raised only by the compiled show(), so it tells whether a script's super.show() has arrived
    // there.
    int shown = 0;
};
// This and the next objects are created before main() and register the classes under their names,
// so that tests can find them by name.
const Registered<CounterView> counter;
struct Counting : Owner {};
const Controller<Counting> counting;
// In each pair the second name for scripts comes first and the name of the compiled class follows.
const ClassNames otherNames{{"CounterPanel", "CounterView"}, {"CountControl", "Counting"}};

// A small interface with a layout for the window "counter".
struct ScriptScreens : Interface {
    ScriptScreens() {
        Script::init();
        // The script finds the parts of the window by their `var`: btn_jia, list_n and lab_n. The
        // list shows two rows, so with three elements its length differs from the number of rows.
        Layouts::add("test/counter.xml",
                     R"(<Dialog width="400" height="200"><Button var="btn_jia" skin="png.comp.button2" x="20" y="20"/>
            <List var="list_n" x="20" y="60" width="200" height="40" repeatY="2"><Label name="render" width="9"/></List>
            <Label var="lab_n" x="20" y="100" width="200" height="30"/></Dialog>)");
    }
    // Runs before the destructor of Interface, so the scripts let go of their objects while the
    // interface still exists.
    ~ScriptScreens() override {
        Script::scripts.clear();
        Script::dispose();
    }
    // The text of the window's label.
    static std::string text(const View& view) { return dynamic_cast<Label&>(*view.getComp("lab_n")).text(); }
};

// A script with the name of a compiled window extends it: it overrides show() and still calls the compiled method.
TEST_F(ScriptScreens, GoOnFromWhatACompiledClassDoes) {
    // The class names itself as its base, which here means the compiled CounterView. Its show()
    // writes the number of clicks and the length of the list, so the label tells whether both
    // halves work together.
    Script::scripts["CounterView"] = R"(class CounterView extends CounterView {
        var n:int = 0;
        function CounterView() { btn_jia.click = up; list_n.array = [1, 2, 3]; }
        function up() { n++; show(); }
        function show() { super.show(); lab_n.text = "已点击 " + n + " 次" + list_n.length; }
    })";
    // Removes objects that earlier tests have left for deletion. Otherwise they could vanish
    // during this test and make the count taken next too high.
    buryDead();
    int living = Owner::living;
    {
        // The block ends the Session before the living objects are counted again, since the
        // session itself holds the window.
        Session game;
        auto& view = session<CounterView>();
        // C++ asks by type and scripts ask by name, and both must get the same window.
        EXPECT_EQ(session().getInstanceScript("CounterView"), &view);
        view.show();
        frame();
        EXPECT_EQ(text(view), "已点击 0 次3");
        tap(*view.getComp("btn_jia"));
        tap(*view.getComp("btn_jia"));
        EXPECT_EQ(text(view), "已点击 2 次3");
        // Once from view.show() above and once for each of the two taps, as up() calls show().
        EXPECT_EQ(view.shown, 3) << "the script has called the compiled method each time";
        view.close();
    }
    frame();
    EXPECT_EQ(Owner::living, living) << "the script's object is deleted with its window";
}

// A script may show a window again that it has closed. Windows that it no longer refers to are deleted.
TEST_F(ScriptScreens, KeepWhatTheyMayShowAgain) {
    // done() writes to the label after close(), so a closed window must keep its parts as long as
    // the script refers to it.
    Script::scripts["Note"] = R"(class Note extends Dialog {
        function Note() { super("counter"); btn_jia.click = done; }
        function done() { close(); lab_n.text = "done"; }
    })";
    Session game;
    Script::execute("var note = new Note(); note.show(); note.done();");
    // Lets a frame pass while the window is closed. If closing deleted it in spite of `note`, that
    // would happen here, and the next show() would fail.
    frame();
    Script::execute("note.show();");
    // isPopup gives "true" because the window is shown again, and the text set after closing is
    // still there.
    EXPECT_EQ(Script::eval("note.isPopup + note.lab_n.text").text(), "truedone");
    std::vector<int> living;
    for (int i = 0; i < 4; ++i) {
        // Setting `note` to null drops the script's last reference to the closed window, and the
        // frame and buryDead() below give it the chance to be deleted.
        Script::execute("note = new Note(); note.show(); note.done(); note = null;");
        frame();
        buryDead();
        living.push_back(Owner::living);
    }
    // Two more rounds must not raise the number. If closed windows stayed, it would grow by at
    // least one in each round. It may fall, so the numbers needn't be equal.
    EXPECT_LE(living[3], living[1]);
}

// A class can have a second name for scripts. A script under the second name extends the class like one under the
// first, and both names of a controller mean the same object.
TEST_F(ScriptScreens, KnowClassesUnderTheirOtherNames) {
    // Goes through all second names that are registered, not only the two from above. Each must
    // lead to a compiled class or to static members offered to scripts.
    for (auto [name, ofClass] : ClassNames::all())
        EXPECT_TRUE(findClass(name) || ScriptOffers::statics().contains(std::string(ofClass)))
            << name << " of " << ofClass;
    Script::scripts["CounterPanel"] =
        "class CounterPanel extends CounterPanel { function show() { super.show(); lab_n.text = 'other'; } }";
    Session game;
    auto& view = session<CounterView>();
    view.show();
    EXPECT_EQ(text(view), "other");
    // Creates the controller by its type first, so that the call by its second name has an
    // existing object to find.
    session<Counting>();
    EXPECT_EQ(runScript("CountControl").get(), &session<Counting>());
}

// A script with the name of a compiled window, but with another base, replaces it when the window is opened by its
// name.
TEST_F(ScriptScreens, StandInForACompiledClassByItsName) {
    // The base is Dialog, so nothing of the compiled CounterView is used, although the layout is
    // the same.
    Script::scripts["CounterView"] = R"(class CounterView extends Dialog {
        function CounterView() { super("counter"); lab_n.text = "另一个"; }
    })";
    Script::scripts["Plain"] = "class Plain { static var made = 0; function Plain() { made++; } }";
    Session game;
    auto view = std::dynamic_pointer_cast<Dialog>(runScript("CounterView"));
    // ASSERT, because the next line dereferences the pointer.
    ASSERT_TRUE(view);
    EXPECT_EQ(text(*view), "另一个");
    EXPECT_EQ(dynamic_cast<CounterView*>(session().getInstanceScript("CounterView")), nullptr);
    EXPECT_EQ(text(session<CounterView>()), "") << "C++ code that asks for the compiled class gets it";
    Owner* plain = session().getInstanceScript("Plain");
    // Asking a second time must give the same object. `made` counts the constructor's runs, so it
    // stays 1.
    EXPECT_TRUE(plain && plain == session().getInstanceScript("Plain"));
    EXPECT_EQ(Script::getStaticFunc("Plain", "made").number(), 1);
    // `new` in a script takes the script's class, too. The window is a Dialog, but it isn't a
    // popup as long as nobody has shown it.
    EXPECT_EQ(Script::encode(Script::execute("var v = new CounterView(); return [v is Dialog, v is List, v.isPopup];")),
              "[true,false,false]");
}

// A parsed class can be written as source text and as a tree.
TEST_F(Scripts, TheirClassesCanBeReadAgain) {
    // Given a class, init() makes its members usable without an object, so eval() can name twice()
    // and `n` directly.
    Script::init("class Any { public var n:int = 3; public function twice(x:int):int { return x * 2; } }");
    EXPECT_EQ(Script::eval("twice(n)").text(), "6");
    auto tree =
        Script::LoadFromString("package a { import b.C; class Known { var l:Array; function f():int { l = 1; } } }");
    // The text is compared character by character: declarations end with \r, while the body of a
    // function is written as its tokens with \n. A member without an access word is written as
    // public.
    EXPECT_EQ(toAS(*tree),
              "packagea{\rimport b.C;\rclass Known{\rpublic var l:Array\r"
              "public function f():int{\nIDENT\nVarIDl\n=1\n}\r}\r}");
    // In this form each level of the tree is indented by four more spaces, and the parameters come
    // before the statements.
    EXPECT_NE(toString(*tree).find("int FunDecl f\n    Params\n    Stms\n        AssignStm =\n"), std::string::npos);
    EXPECT_EQ(std::string(getName(16)) + std::string(getName(100)), "threeStm");
}

}  // namespace
