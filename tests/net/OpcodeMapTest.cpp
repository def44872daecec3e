/*
 * Checks how messages find their handlers by number or by class name. The tests drive the map from
 * Lua through the fixture's script state and read refusals from the console lines it collects.
 * Names become known to the map by way of the described enum and class, so the second test tries a
 * name before and after describing it.
 */
#include "NetTest.h"
#include "net/OpcodeMap.h"
#include "net/PBBase.h"
#include "net/PBMessage.h"

using engine::Value;

namespace {

// An empty message class; its name and its GetPBMsgInfo are all that the map needs to find it.
struct S2C_Greeting : PBBase::IPBData {
  static std::shared_ptr<PBBase::CPBMessageInfo> GetPBMsgInfo() { return std::make_shared<PBBase::CPBMessageInfo>(); }
};

class OpcodeMapTest : public NetTest {};

}  // namespace

TEST_F(OpcodeMapTest, MessagesGoToTheHandlerOfTheirId) {
  // The second Lua callback for 5 takes the place of the first, while the AddCallback handler for
  // the same number stands beside it. Hence "one " replaces nothing and "two" is added behind it.
  Run("said, map = '', GameNet.OpcodeMap"
      " map.AddLuaCallback(5, function(m) said = said .. m end) map.AddLuaCallback(5, function(m) said = 'second' end)"
      " map.AddCallback(5, function(ok, data) said = said .. tostring(ok) .. data.name end)");
  EXPECT_EQ(Run("return map.DispathLuaMessage(5, 'one ') and map.DispatchMessage(5, true, {name = ' two'}) and said"),
            Value("one true two"));
  EXPECT_EQ(Run("return map.DispathLuaMessage(6, '') or map.DispatchMessage(6, true, {})"), Value(false));
  EXPECT_THROW(Run("map.AddCallback(5, function() end)"), std::exception) << "the id has a handler";
}

TEST_F(OpcodeMapTest, TaggedMessagesAreKnownByTheirClass) {
  Run("map = GameNet.OpcodeMap"
      " map.AddCallback('Greeting', print) map.AddCallback('S2C_Greeting', print) map.AddCallback(9, print, "
      "'S2C_Greeting')");
  EXPECT_TRUE(IsLogged("AddCallback failed .message name must like X2C_.type:Greeting."));
  EXPECT_TRUE(IsLogged("AddCallback failed .opcode not defined yet.type:S2C_Greeting."));

  engine::DescribeEnum("OpCodes_S2C").Constant("S2C_Greeting", 9);
  engine::Describe<S2C_Greeting>("S2C_Greeting", "PBBase.IPBData").Static("GetPBMsgInfo", &S2C_Greeting::GetPBMsgInfo);
  // The enum now says 9, so asking for 8 is refused, while the name alone is enough to register
  // under 9.
  Run("map.AddCallback(8, print, 'S2C_Greeting') map.AddCallback('S2C_Greeting', function(m) said = m end)");
  EXPECT_TRUE(IsLogged("AddCallback failed .opcode:8!=S2C_Greeting."));
  EXPECT_TRUE(PBBase::CPBBase::MapID2PBMsgInfo_S2C.contains(9));
  EXPECT_EQ(Run("return map.DispatchProbuf(9, 'hello') and said"), Value("hello"));
}
