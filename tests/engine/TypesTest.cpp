/*
 * Checks that C++ members can be reached by name at run time, with arguments and results carried
 * in Value. The fixture describes Wheel and then Garage before every test, and puts a new Garage
 * on a scene object that is destroyed afterwards. Tests write through the dynamic side and read
 * the plain member, or the other way round, so a silent copy in between shows up as a stale
 * number.
 */
#include <gtest/gtest.h>

#include "engine/SceneObject.h"
#include "engine/Types.h"

using namespace engine;

namespace {

enum class Fuel { Petrol, Nitro };

struct Wheel {
  float radius = 0.5f;
  std::vector<int> marks;
};

struct Garage : Component {
  int64_t owner = 0;
  Fuel fuel = Fuel::Petrol;
  std::vector<std::shared_ptr<Wheel>> wheels{std::make_shared<Wheel>()};
  Wheel spare;
  std::function<int(int)> price;
  engine::Event<int> onSold;

  std::string Pick(int a, int b) { return "ints " + std::to_string(a + b); }
  std::string Pick(float a, float) { return "floats " + std::to_string(a); }
  // Each argument adds its own share, so the sum tells which ones arrived: 5 alone gives 5, the
  // text "abc" adds 3, and a callable function would add 100.
  int Missing(int a, std::string text, std::function<void()> call) {
    return a + static_cast<int>(text.size()) + (call ? 100 : 0);
  }
  std::tuple<int, std::string> Both() { return {1, "two"}; }
  void Pump(Wheel& wheel, float by) { wheel.radius += by; }
  static int Count(Arguments all) { return static_cast<int>(all.size()); }
};

class TypesTest : public testing::Test {
 protected:
  void SetUp() override {
    Describe<Wheel>("Wheel").Field("radius", &Wheel::radius).Field("marks", &Wheel::marks).Constructor<>();
    Describe<Garage>("Garage", "Component")
        .Field("owner", &Garage::owner)
        .Field("fuel", &Garage::fuel)
        .Field("wheels", &Garage::wheels)
        .Field("spare", &Garage::spare)
        .Field("price", &Garage::price)
        .Event("onSold", &Garage::onSold)
        .Operation("Pick", static_cast<std::string (Garage::*)(int, int)>(&Garage::Pick))
        .Operation("Pick", static_cast<std::string (Garage::*)(float, float)>(&Garage::Pick))
        .Operation("Missing", &Garage::Missing)
        .Operation("Both", &Garage::Both)
        .Operation("Pump", &Garage::Pump)
        .Static("Count", &Garage::Count);
    garage = SceneObject::Create("garage")->AddComponent<Garage>();
    self = Value(garage);
  }
  void TearDown() override { DestroyNow(&garage->Owner()); }

  template <class... A>
  Value Do(std::string_view name, A... arguments) {
    // The extra Value keeps the array from having no elements when a call has no arguments. The
    // count passed on is sizeof...(A), so the callee does not see it.
    const Value values[] = {Value(arguments)..., Value()};
    return Call(self, name, {values, sizeof...(A)});
  }
  Garage* garage = nullptr;
  Value self;
};

}  // namespace

TEST_F(TypesTest, OverloadsAreChosenByCountThenByKind) {
  // Whole doubles pick the integer overload, 1 + 2 = 3. A fraction, as in 1.5 below, needs the
  // float one, and std::to_string prints six decimals.
  EXPECT_EQ(Do("Pick", 1.0, 2.0), Value("ints 3"));
  EXPECT_EQ(Do("Pick", 1.5, 2.0), Value("floats 1.500000"));
  EXPECT_THROW(Do("Pick", "one", "two"), ConversionError);
  EXPECT_THROW(Do("Nothing"), ConversionError);
}

TEST_F(TypesTest, MissingTrailingArgumentsAreNone) {
  EXPECT_EQ(Do("Missing", 5), Value(5));
  EXPECT_EQ(Do("Missing", 5, "abc", nullptr), Value(8));
  EXPECT_EQ(Do("Count", 1, "2", nullptr), Value(3));
}

TEST_F(TypesTest, RecordsAndListsAreLive) {
  // A described record travels by reference: what is written through the value reaches the program.
  SetField(GetField(self, "spare"), "radius", 2);
  EXPECT_EQ(garage->spare.radius, 2.0f);
  // Pump takes a Wheel&, so 2 + 0.5 reaches the spare only if the argument refers to the garage's
  // own wheel.
  Do("Pump", GetField(self, "spare"), 0.5f);
  EXPECT_EQ(garage->spare.radius, 2.5f);
  Value marks = GetField(GetField(self, "spare"), "marks");
  (*marks.If<std::shared_ptr<List>>())->Insert(0, 7);
  EXPECT_EQ(garage->spare.marks, std::vector<int>{7});
  EXPECT_EQ(GetField(GetField(self, "wheels")[0], "radius"), Value(0.5));
}

// Lists that are copied in every frame ask for no memory, and nobody finds another record in his hand.
TEST_F(TypesTest, AListIsWrittenOverExceptForRecordsThatSomebodyHolds) {
  Records<int> list{1, 2};
  // This second owner makes the first record untouchable: the assignment has to put 7 into another
  // record. The second one has no other owner, so its address stays although the list grows from
  // two to three.
  const std::shared_ptr<int> held = list.Pointers()[0];
  const int* free = &list[1];
  const Records<int> other{7, 8, 9};
  list = other;
  EXPECT_EQ(*held, 1);
  EXPECT_EQ(&list[1], free);
  EXPECT_TRUE(std::ranges::equal(list, other));
}

TEST_F(TypesTest, WideIntegersStayWhole) {
  // This is 2^53 + 1, the first whole number a double cannot hold. A detour through double would
  // give a number ending in 992.
  SetField(self, "owner", "9007199254740993");
  EXPECT_EQ(garage->owner, 9007199254740993);
  EXPECT_EQ(*GetField(self, "owner").If<int64_t>(), 9007199254740993);
  // Too large a number stops at the limit of int, but a narrower type keeps the low bits: 65537 =
  // 65536 + 1 becomes 1.
  EXPECT_EQ(Value(1e30).To<int>(), 2147483647);
  EXPECT_EQ(Value(std::nan("")).To<int>(), 0);
  EXPECT_EQ(Value(65537.0).To<int16_t>(), 1);
}

TEST_F(TypesTest, FunctionsGoBothWaysAndEventsTakeThem) {
  int sold = 0;
  Function twice = Function::Of([](Arguments a) { return Value(a[0].To<int>() * 2); });
  SetField(self, "price", twice);
  EXPECT_EQ(garage->price(21), 42);
  EXPECT_EQ(GetField(self, "price"), Value(twice)) << "it comes back as the same function";
  const EventInfo* event = garage->Type().FindEvent("onSold");
  // The comma stores the number first and then returns an empty Value as the result.
  Function handler = Function::Of([&](Arguments a) { return sold = a[0].To<int>(), Value(); });
  event->add(&garage->onSold, handler);
  garage->onSold.Raise(3);
  EXPECT_EQ(sold, 3);
  event->remove(&garage->onSold, twice);  // was never added
  garage->onSold.Raise(3);
  EXPECT_EQ(sold, 3);
  event->remove(&garage->onSold, handler);
  garage->onSold.Raise(4);
  EXPECT_EQ(sold, 3);
}

TEST_F(TypesTest, SeveralResultsAndGoneObjects) {
  Value both = Do("Both");
  ASSERT_TRUE(both.If<Value::Tuple>());
  EXPECT_EQ((**both.If<Value::Tuple>())[1], Value("two"));
  Value spare = GetField(self, "spare");
  SceneObject* other = SceneObject::Create("other");
  Value held(other);
  // A Value does not keep a scene object alive. After this the one that held it reads as none, and
  // asking it for a field throws.
  DestroyNow(other);
  EXPECT_TRUE(held.IsNone());
  EXPECT_THROW(GetField(held, "name"), NullReference);
  EXPECT_FALSE(spare.IsNone());
}
