/*
 * Runs short Lua snippets against a script state and checks what crosses the border between
 * scripts and C++: values, references, callbacks, errors and time limits. The fixture describes
 * two small types, exposes them to a fresh state and puts a living Shop into a global, so a test
 * can act from the script and look at the object, or the other way round. Types have to be
 * described before they are exposed. Several tests destroy the object or the state early, to see
 * what a reference held by the other side does then.
 */
#include "scripting/ScriptState.h"

#include <gtest/gtest.h>

#include "engine/KernelTypes.h"
#include "engine/SceneObject.h"

using namespace engine;
using scripting::ScriptError;
using scripting::ScriptState;

namespace {

struct Row {
  int id = 0;
  std::string label;
};

// A component with many kinds of members that a script can meet: static and plain fields, lists, a
// map, an event, a callback, overloads and functions that throw.
struct Shop : Component {
  static inline int discount = 5;
  // 2^53 + 1 is the first whole number that a double can't hold, so scripts get it as text, digit
  // for digit.
  int64_t owner = 9007199254740993;
  std::vector<std::shared_ptr<Row>> rows;
  engine::Event<int> onSold;
  std::function<int(int, std::string)> price;
  Row best;
  std::vector<int> sold{1, 2};
  // Unlike the plain vectors, this list lets a script hold on to one of its records while others
  // are removed around it.
  Records<Row> shelf{{1, "one"}, {2, "two"}};
  std::map<std::string, int> prices{{"tea", 3}};

  // The comma makes the handlers run first. The result, id + 1, does not depend on them.
  int Sell(int id) { return onSold.Raise(id), id + 1; }
  Row& Best() { return best; }
  std::vector<int>& Sold() { return sold; }
  std::tuple<std::string, int> Two() { return {"a", 2}; }
  // The length is given because a zero byte would otherwise end the literal. Bytes must pass
  // through with such zeros: three go in and five come out.
  std::string Bytes(const std::string& text) { return text + std::string("\0x", 2); }
  static std::string Pick(int) { return "whole"; }
  static std::string Pick(float) { return "float"; }
  static std::string Label(const Row& row) { return row.label; }
  static void Fail() { throw std::runtime_error("on purpose"); }
  static Value Same(Value value) { return value; }
  static void Call(Function function) { function(); }
  // The two versions differ only in a last function argument, which lets the test on nil see which
  // one was chosen.
  static std::string Fill(int) { return "one"; }
  static std::string Fill(int, Function) { return "two"; }
};

class ScriptTest : public testing::Test {
 protected:
  void SetUp() override {
    // The kernel types come first, since Shop is described as a kind of Component.
    RegisterKernelTypes();
    Describe<Row>("Shop.Row").Field("id", &Row::id).Field("label", &Row::label).Constructor<>();
    Describe<Shop>("Shop", "Component")
        .StaticField("discount", &Shop::discount)
        .Field("owner", &Shop::owner)
        .Field("rows", &Shop::rows)
        .Field("price", &Shop::price)
        .Event("onSold", &Shop::onSold)
        .Operation("Sell", &Shop::Sell)
        .Operation("Best", &Shop::Best)
        .Property("sold", &Shop::Sold)
        .Field("best", &Shop::best)
        .Field("shelf", &Shop::shelf)
        .Field("prices", &Shop::prices)
        .Static("Label", &Shop::Label)
        .Operation("Two", &Shop::Two)
        .Operation("Bytes", &Shop::Bytes)
        .Static("Pick", static_cast<std::string (*)(int)>(&Shop::Pick))
        .Static("Pick", static_cast<std::string (*)(float)>(&Shop::Pick))
        .Static("Fail", &Shop::Fail)
        .Static("Same", &Shop::Same)
        .Static("Call", &Shop::Call)
        .Static("Fill", static_cast<std::string (*)(int)>(&Shop::Fill))
        .Static("Fill", static_cast<std::string (*)(int, Function)>(&Shop::Fill))
        .Constant("OPEN", 1);
    // Exposing comes after all descriptions, so that scripts can reach Shop and Row by name.
    state.ExposeTypes();
    shop = SceneObject::Create("shop")->AddComponent<Shop>();
    shop->rows = {std::make_shared<Row>(Row{1, "one"}), std::make_shared<Row>(Row{2, "two"})};
    state.Set("shop", Value(shop));
  }
  void TearDown() override {
    // Some tests destroy the shop themselves. The reference is false then, and nothing is
    // destroyed twice.
    if (shop) DestroyNow(&shop->Owner());
  }
  Value Run(std::string_view source) { return state.Run(source, "=test"); }

  ScriptState state;
  Ref<Shop> shop;
};

}  // namespace

TEST_F(ScriptTest, EveryKindOfMemberIsReachable) {
  // The cases share one state and run in order, so discount is read as 5 before a later case sets
  // it to 7. Lists count from 0. A number may stand on the left of a vector: 5 - (1, 2, 3) is (4,
  // 3, 2), which the sum turns into 432.
  struct Case {
    const char* source;
    Value expected;
  } cases[] = {
      {"return shop:Sell(4)", 5},
      {"local a, b = shop:Two() return a .. b", "a2"},
      {"return Shop.Pick(3)", "whole"},
      {"return Shop.Pick(3.5)", "float"},
      {"return shop:Pick(3)", "whole"},
      {"return Shop.discount + Shop.OPEN", 6},
      {"Shop.discount = 7 return Shop.discount", 7},
      {"return shop.owner", "9007199254740993"},
      {"shop.owner = '9007199254740995' return shop.owner", "9007199254740995"},
      {"return #shop:Bytes('a\\0b')", 5},
      {"return #shop.rows .. shop.rows[1].label", "2two"},
      {"local r = Shop.Row() r.id = 3 shop.rows:Add(r) return shop.rows[2].id", 3},
      {"return shop.rows[0] == shop.rows[0]", true},
      {"return shop.rows == shop.rows and shop.rows ~= shop.shelf", true},
      {"return shop == SceneObject.Find('shop').transform", false},
      {"local t = {} return Shop.Same(t) == t", true},
      {"local v = Vector3(1, 2, 3) * 2 + Vector3(1, 1, 1) return v.x + v.y + v.z", 15},
      {"local v = 5 - Vector3(1, 2, 3) return v.x * 100 + v.y * 10 + v.z", 432},
      {"getmetatable(io.stdout).__gc = print return getmetatable(io.stdout).__gc == print", false},
      {"return (-(7 - Vector3(1, 2, 3)) / 2).z", -2},
      {"shop.transform.localPosition = Vector3(1, 2, 3) return shop.transform.position.z", 3},
      {"return require('cjson').encode({a = 1})", "{\"a\":1}"},
      {"return require('lpeg').match(require('lpeg').P('a'), 'abc') + require('bit').bor(1, 2)", 5},
  };
  // Both sides are compared as text, so a 64 bit value and the string that stands for it count as
  // equal.
  for (const Case& c : cases) EXPECT_EQ(Run(c.source).ToText(), c.expected.ToText()) << c.source;
}

TEST_F(ScriptTest, ChangesReachTheProgram) {
  // A record stays the one that it was, wherever its list moves it.
  Run("second = shop.shelf[1] shop.shelf[0].label = 'first' shop.shelf:Remove(0) second.id = 22");
  ASSERT_EQ(shop->shelf.size(), 1u);
  // The record held as second moved from place 1 to place 0. A reference that remembered only the
  // place would now point past the end.
  EXPECT_EQ(shop->shelf[0].id, 22);
  Run("shop.shelf:Add(second) shop.shelf:Remove(0) shop.shelf:Remove(0) second.id = 23");
  EXPECT_EQ(Run("return second.id"), Value(23)) << "also when no list has it any more";

  // Giving nil to a key removes it from the map, as it would in a plain Lua table.
  Run("shop.prices.cake = 5 shop.prices.tea = nil");
  EXPECT_EQ(shop->prices, (std::map<std::string, int>{{"cake", 5}}));
  EXPECT_EQ(Run("local all = '' for k, v in pairs(shop.prices) do all = all .. k .. v end return all"), Value("cake5"));

  // A plain table stands for a record, and leaves alone what it does not name.
  Run("shop.best = {id = 4, label = 'four'} shop.best = {id = 5} shop.shelf:Add({id = 6})");
  // The second table names only the id, so the label from the first is still there.
  EXPECT_EQ(std::to_string(shop->best.id) + shop->best.label, "5four");
  EXPECT_EQ(shop->shelf.back().id, 6);
  EXPECT_EQ(Run("return Shop.Label({label = 'six'})"), Value("six"));
}

TEST_F(ScriptTest, WhatLiesInsideAnObjectGoesWithIt) {
  // Both are references into the shop and no copies, so the changes show up in its own members.
  Run("best, sold = shop:Best(), shop.sold best.id = 7 sold:Add(3)");
  EXPECT_TRUE(shop->best.id == 7 && shop->sold.size() == 3);
  DestroyNow(&shop->Owner());
  FreeDestroyed();
  EXPECT_EQ(Run("return (pcall(function() return best.id end))"), Value(false));
  // Once the object is gone, a record inside it gives an error when read, while a list inside it
  // counts as empty.
  EXPECT_EQ(Run("return #sold"), Value(0));

  // What lies in a new object is there, also where an old one had its own.
  for (int i = 0; i < 30; ++i) {
    // New objects are likely to get the addresses of freed ones. A reference remembered by address
    // alone would then come back dead, and many rounds make such a reuse probable.
    shop = SceneObject::Create("next")->AddComponent<Shop>();
    state.Set("next", Value(shop));
    EXPECT_EQ(Run("best = next.best return best.id"), Value(0)) << i;
    DestroyNow(&shop->Owner());
    FreeDestroyed();
  }
}

TEST_F(ScriptTest, HandlersAreAddedAndRemovedByIdentity) {
  Run("count = 0 handler = function(id) count = count + id end shop.onSold:Add(handler) shop:Sell(3)");
  Run("shop.onSold:Remove(handler) shop:Sell(5)");
  // Only the sale before the removal was counted, so the sum is 3 and not 8. Remove finds the
  // handler because it is the same function value.
  EXPECT_EQ(state.Get("count"), Value(3));

  // New objects lie where old ones were: what was added to those is nobody's business any more.
  for (int i = 0; i < 30; ++i) {
    Ref<Shop> next = SceneObject::Create("next")->AddComponent<Shop>();
    state.Set("next", Value(next.Get()));
    Run("next.onSold:Add(handler)");
    if (i % 2) Run("next.onSold:Remove(handler)");
    // Odd rounds remove the handler again, and even rounds leave it to end with the object. Either
    // way a new event starts out empty.
    EXPECT_EQ(next->onSold.Count(), i % 2 ? 0u : 1u) << i;
    DestroyNow(&next->Owner());
    FreeDestroyed();
  }
  // With the objects go the functions that their events held.
  Run("next = nil weak = setmetatable({handler}, {__mode = 'v'}) handler = nil");
  // Lua collects in two steps: the first pass may only finalise the objects that held the
  // function, and the second can then free the function itself.
  state.CollectGarbage();
  state.CollectGarbage();
  EXPECT_EQ(Run("return #weak"), Value(0));
}

TEST_F(ScriptTest, NilAtTheEndChoosesTheOverloadThatTakesIt) {
  EXPECT_EQ(Run("return Shop.Fill(1)"), Value("one"));
  // A nil that is written out counts as an argument, so this is a call with two, although the
  // value is nil.
  EXPECT_EQ(Run("return Shop.Fill(1, nil)"), Value("two"));
  EXPECT_EQ(Run("return Shop.Fill(1, nil, nil)"), Value("two")) << "more than anybody takes is nothing";
}

// What a script does wrong is an error that it can catch; the program goes on.
TEST_F(ScriptTest, SlipsAreErrors) {
  // Misused members, wrong kinds of values, refused library calls and runaway requests all have to
  // come back as plain errors. The last one nests coroutines through C++ calls, which uses up the
  // program's own stack and not just Lua's.
  for (const char* slip : {
           "return Transform.position",
           "Shop.owner = 1",
           "return Shop.rows",
           "shop.rows.Add(5)",
           "shop.rows.Remove()",
           "shop.rows:Add(nil)",
           "shop.rows[0] = nil",
           "shop.shelf:Add(nil)",
           "shop.prices.tea = {}",
           "Shop.Label(nil)",
           "Shop.Label({colour = 1})",
           "shop.onSold.Add()",
           "getmetatable(Shop).__index(5, 'a')",
           "setmetatable(Shop, {})",
           "shop.transform:AddComponent('Shop')",
           "SceneObject.Find('shop'):AddComponent('Transform')",
           "SceneObject.Find('shop'):AddComponent('Nothing')",
           "os.exit(3)",
           "assert(loadstring('\\27Lua'))",
           "return string.rep('a', 2000000000)",
           "return string.find(('a'):rep(300000), ('.?'):rep(300000))",
           "local function deeper() Shop.Call(coroutine.wrap(deeper)) end deeper()",
       }) {
    // The extra brackets cut the results of pcall down to the first, the flag. All slips share one
    // state, so none may spoil it for the next.
    EXPECT_EQ(Run("return (pcall(function() " + std::string(slip) + " end))"), Value(false)) << slip;
  }
  EXPECT_EQ(Run("SceneObject.Destroy(shop.transform) return shop.transform.parent == nil"), Value(true));
  // Destroy only marks, and the end comes here. The transform must still answer afterwards.
  DestroyMarked();
  EXPECT_EQ(Run("return shop.transform.childCount"), Value(0)) << "a transform ends with its object only";
}

TEST_F(ScriptTest, PatternsFindWhatTheyAlwaysFound) {
  // Each result lists all returned values, positions counted from 1. An empty match past the end
  // is drawn back to 6 and ends before it starts, at 5. Start -5 in a text of ten is the sixth
  // character, so the month is found. An unknown name in a replacement table keeps its text but
  // still counts.
  const std::pair<const char*, const char*> cases[] = {
      {"('hello world'):find('o w')", "5,7"},
      {"('hello'):find('l+')", "3,4"},
      {"('hello'):find('(l)(l)')", "3,4,l,l"},
      {"('a.b'):find('.', 2, true)", "2,2"},
      {"('hello'):find('', 99)", "6,5"},
      {"('hello'):find('^l')", "nil"},
      {"('hello'):match('.-(l*)o$')", "ll"},
      {"('key = value'):match('^(%w+)%s*=%s*(%w+)$')", "key,value"},
      {"('f(a(b)c)d'):match('%b()')", "(a(b)c)"},
      {"('THE (quick) fox'):find('%f[%a]%a+%f[%A]', 5)", "6,10"},
      {"('abcabc'):match('(abc)%1')", "abc"},
      {"('x]y'):match('[]]')", "]"},
      {"('a-z0'):match('[%w-]+')", "a-z0"},
      {"('2026-12-23'):match('[^-]+', -5)", "12"},
      {"('abc'):match('()b()')", "2,3"},
      {"('abc'):gsub('%w', '%0%0')", "aabbcc,3"},
      {"('abc'):gsub('', '-')", "-a-b-c-,4"},
      {"('hello world'):gsub('o', '0', 1)", "hell0 world,1"},
      {"('$name is $age'):gsub('%$(%w+)', {name = 'Ann'})", "Ann is $age,2"},
      {"('abc'):gsub('b', function(b) return b:upper() end)", "aBc,1"},
      {"('^a'):gsub('^^a', 'x')", "x,1"},
      {"('ab'):rep(3)", "ababab"},
      {"('a\\0b'):find('%z')", "2,2"},
  };
  // select counts the values including nil, which the length of a table would not do reliably.
  Run("function all(...) local t = {...} for i = 1, select('#', ...) do t[i] = tostring(t[i]) end "
      "return table.concat(t, ',') end");
  for (auto& [call, expected] : cases) EXPECT_EQ(Run("return all(" + std::string(call) + ")"), Value(expected)) << call;
  EXPECT_EQ(Run("local t = {} for k, v in ('a=1, b=2'):gmatch('(%w+)=(%w+)') do t[#t + 1] = k .. v end return "
                "all(unpack(t))"),
            Value("a1,b2"));
  // A broken pattern has to be an error, not just a failed match.
  for (const char* bad : {"[a", "%", "(a", "a.)", "%f", "%1", "%b("})
    EXPECT_EQ(Run("return (pcall(string.find, 'aaa', '" + std::string(bad) + "'))"), Value(false)) << bad;
}

TEST_F(ScriptTest, NothingOutlivesTheTimeLimit) {
  // The limit is in seconds and holds for one call from the program.
  state.SetTimeLimit(0.03);
  const std::string endless = "local function endless() while true do end end ";
  // Every snippet tries to swallow the stop or to hide from it: in pcall, in an error handler, in
  // fresh coroutines or behind a C++ call. The last spends its time in a single library call,
  // trying endless ways to split the text, so the matcher has to watch the clock too.
  for (const char* loop : {
           "endless()",
           "repeat local ok = pcall(endless) until ok",
           "repeat local ok = xpcall(endless, print) until ok",
           "xpcall(endless, endless)",
           "xpcall(error, endless)",
           "while true do pcall(coroutine.wrap(endless)) end",
           "while true do coroutine.resume(coroutine.create(endless)) end",
           "while true do coroutine.wrap(function() for i = 1, 9000 do end end)() end",
           "while true do pcall(Shop.Call, endless) end",
           "string.find(('a'):rep(100), ('a-'):rep(40) .. 'b')",
       }) {
    try {
      Run(endless + loop);
      // This is reached only if the loop ended without an error, so the stop was caught inside the
      // script.
      ADD_FAILURE() << loop;
    } catch (const ScriptError& error) {
      EXPECT_NE(std::string(error.what()).find("ran for too long"), std::string::npos) << loop << error.what();
      EXPECT_NE(std::string(error.what()).find("traceback"), std::string::npos) << loop;
    }
  }
  // The limit that ran out belongs to the call before. The same state works again, and pcall
  // catches ordinary errors as usual.
  EXPECT_EQ(Run("return pcall(error, 'again') == false"), Value(true)) << "the next call catches what it likes";
}

TEST_F(ScriptTest, CallbacksReturnValuesAndDieWithTheirState) {
  Run("shop.price = function(id, name) return id * 2 + #name end");
  // The script function stands in a C++ member and is called like any other: 4 * 2 plus the length
  // of abc, 3, makes 11.
  EXPECT_EQ(shop->price(4, "abc"), 11);
  auto dying = std::make_unique<ScriptState>();
  Value kept = dying->Run("return function() return 1 end", "=test");
  Value table = dying->Run("return {a = 1}", "=test");
  EXPECT_EQ(table["a"], Value(1));
  // The function and the table are still held here while their state ends. From now on both give
  // an empty value instead of reaching into freed memory.
  dying.reset();
  EXPECT_TRUE(kept.If<Function>()->Call({}).IsNone());
  EXPECT_TRUE(table["a"].IsNone());
}

TEST_F(ScriptTest, ErrorsCrossBothWaysWithTheirTrace) {
  try {
    Run("local function inner() Shop.Fail() end inner()");
    FAIL();
  } catch (const ScriptError& error) {
    EXPECT_NE(std::string(error.what()).find("on purpose"), std::string::npos);
    EXPECT_NE(std::string(error.what()).find("inner"), std::string::npos) << error.what();
  }
  // Inside a script pcall gets only the message of the exception. The trace is added when the
  // error leaves for the program.
  EXPECT_EQ(Run("local ok, text = pcall(Shop.Fail) return text"), Value("on purpose"));
  // The addition keeps this from being a tail call, so the stack grows until it overflows. A plain
  // return f() would run forever instead.
  EXPECT_THROW(Run("local function f() return 1 + f() end f()"), ScriptError);
  EXPECT_THROW(Run("shop:Sell({}, {}, {})"), ScriptError);
  state.SetTimeLimit(0.05);
  EXPECT_THROW(Run("while true do end"), ScriptError);
  // Zero takes the limit away again.
  state.SetTimeLimit(0);
  DestroyNow(&shop->Owner());
  EXPECT_THROW(Run("shop:Sell(1)"), ScriptError);
  // The global still holds the reference, so a script has to ask IsNone. Calling a method on a
  // destroyed object is an error.
  EXPECT_EQ(Run("return IsNone(shop)"), Value(true));
}

TEST_F(ScriptTest, ThreadsYieldToTheProgram) {
  Run("function work(a) local b = coroutine.yield(a + 1) return b * 2 end");
  auto thread = state.Start(state.Get("work").To<Function>());
  Value one[] = {Value(1)}, ten[] = {Value(10)};
  // The first resume passes 1 as the argument a, and the yield hands out 1 + 1. The second makes
  // 10 the result of that yield, so the function returns 20 and is done.
  EXPECT_EQ(thread.Resume(one), Value(2));
  EXPECT_FALSE(thread.Done());
  EXPECT_EQ(thread.Resume(ten), Value(20));
  EXPECT_TRUE(thread.Done());
}

TEST_F(ScriptTest, PathsReadAndWriteGlobals) {
  Run("RzLuaData = {currentEquip = {{id = 5}}}");
  // A step in the path that is a number finds the entry with that number as its key, counted from
  // 1 as in Lua.
  EXPECT_EQ(state.Get("RzLuaData.currentEquip.1.id"), Value(5));
  EXPECT_TRUE(state.Get("RzLuaData.missing.id").IsNone());
  Run("View = setmetatable({}, {__index = {Greet = function() return 'hello' end}})"
      "strict = setmetatable({}, {__index = function(_, name) error('no ' .. name) end})");
  EXPECT_EQ(state.Call("View.Greet", {}), Value("hello")) << "inherited";
  // Reading follows metatables, and here the lookup raises an error. The program gets an empty
  // value instead of an exception.
  EXPECT_TRUE(state.Get("strict.anything").IsNone());
  // The table sub does not exist yet and is made on the way.
  state.Set("View.sub.value", 7);
  EXPECT_EQ(Run("return View.sub.value"), Value(7));
  auto map = Run("return {b = 1, a = 2, 10}").ToMap();
  // The order is fixed although Lua's own is not: key 1 comes first, then a, then b, whatever
  // order they were written in.
  EXPECT_EQ(map->entries[1].first, Value("a")) << "numbers first, then texts in order";
}
