// Tagged messages against bytes written by hand, and against bytes that make no sense.
#include <gtest/gtest.h>

#include <map>
#include <optional>
#include <random>

#include "app/Types.h"
#include "net/PBCodec.h"

using namespace PBBase;
using engine::Describe;

namespace {

std::vector<uint8_t> FromHex(std::string_view hex) {
  std::vector<uint8_t> bytes;
  for (size_t i = 0; i < hex.size(); i += 3)
    bytes.push_back(static_cast<uint8_t>(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16)));
  return bytes;
}
std::string Hex(std::span<const uint8_t> bytes) {
  std::string text;
  char digits[4];
  for (uint8_t byte : bytes) text += (snprintf(digits, sizeof(digits), "%02X ", byte), digits);
  if (!text.empty()) text.pop_back();
  return text;
}

using Info = std::shared_ptr<CPBMessageInfo>;
template <class T>
Info Message(const char* name, std::initializer_list<CPBFieldInfo> fields) {
  auto info = std::make_shared<CPBMessageInfo>();
  info->strMsgName = name;
  info->tpCreateMsg = &engine::TypeOf<T>();
  for (const CPBFieldInfo& field : fields) info->AddFldInfo(field);
  return info;
}

struct Example : IPBData {
  int32_t a = 0;
  std::optional<std::string> b;
  std::optional<std::vector<uint16_t>> c;
  static Info GetPBMsgInfo() {
    static Info info = Message<Example>(
        "Example", {{.fld_id = 1, .strFldName = "a", .iDataType = PBDT_INT32, .bSignBitTransferSole = true},
                    {.fld_id = 2, .strFldName = "b", .bOptional = true, .iDataType = PBDT_STRING},
                    {.fld_id = 3, .strFldName = "c", .bRepeat = true, .bOptional = true, .iDataType = PBDT_UINT16}});
    return info;
  }
};

// One of each kind, and itself.
struct Everything : IPBData {
  std::optional<int8_t> i8;
  std::optional<int64_t> i64;
  std::optional<uint64_t> u64;
  std::optional<bool> flag;
  std::optional<float> number, coord, f10;
  std::optional<std::vector<uint8_t>> blob;
  std::optional<std::vector<float>> path;
  std::map<int, std::string> names;
  std::shared_ptr<Everything> inner;
  std::vector<std::shared_ptr<Everything>> more;
  static Info GetPBMsgInfo() {
    static Info info = Make();
    return info;
  }
  static Info Make() {
    auto field = [](int id, const char* name, int type) {
      return CPBFieldInfo{.fld_id = id, .strFldName = name, .bOptional = true, .iDataType = type};
    };
    Info info = Message<Everything>(
        "Everything", {field(1, "i8", PBDT_INT8), field(2, "i64", PBDT_INT64), field(3, "u64", PBDT_UINT64),
                       field(4, "flag", PBDT_BOOL), field(5, "number", PBDT_FLOAT), field(6, "coord", PBDT_COORD),
                       field(7, "f10", PBDT_FLOAT10), field(8, "blob", PBDT_BLOB)});
    CPBFieldInfo path = field(9, "path", PBDT_PATH), names = field(10, "names", PBDT_STRING),
                 inner = field(12, "inner", PBDT_MESSAGE), more = field(13, "more", PBDT_MESSAGE);
    path.bRepeat = more.bRepeat = names.bIsIntHash = true;
    inner.pMsgInfoRef = more.pMsgInfoRef = info.get();
    for (const CPBFieldInfo& each : {path, names, inner, more}) info->AddFldInfo(each);
    return info;
  }
};

class CodecTest : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    app::RegisterAllTypes();
    Describe<Example>("Example", "PBBase.IPBData")
        .Constructor<>()
        .Field("a", &Example::a)
        .Field("b", &Example::b)
        .Field("c", &Example::c)
        .Static("GetPBMsgInfo", &Example::GetPBMsgInfo);
    using E = Everything;
    Describe<E>("Everything", "PBBase.IPBData")
        .Constructor<>()
        .Field("i8", &E::i8)
        .Field("i64", &E::i64)
        .Field("u64", &E::u64)
        .Field("flag", &E::flag)
        .Field("number", &E::number)
        .Field("coord", &E::coord)
        .Field("f10", &E::f10)
        .Field("blob", &E::blob)
        .Field("path", &E::path)
        .Field("names", &E::names)
        .Field("inner", &E::inner)
        .Field("more", &E::more);
  }

  // The bytes, or what is wrong.
  std::string Encode(const Info& info, const std::shared_ptr<IPBData>& message) {
    BinByteBufWriter writer;
    if (!PBEncode::CPBEncode().Encode(info, message, error, text, writer)) return error;
    return Hex(writer.GetBuffer().first(static_cast<size_t>(writer.GetLength())));
  }
  template <class T = Example>
  std::shared_ptr<T> Decode(std::string_view hex, const Info& info = T::GetPBMsgInfo()) {
    auto bytes = FromHex(hex);
    position = 0;
    return std::dynamic_pointer_cast<T>(
        decoder.Decode(info, position, error, text, bytes, static_cast<int>(bytes.size())));
  }

  PBDecode::CPBDecode decoder;
  std::string error, text;
  int position = 0;
};

}  // namespace

TEST(BinByteBufTest, ValuesHaveTheirForms) {
  using W = BinByteBufWriter;
  struct Case {
    std::function<bool(W&)> write;
    const char *compact, *plain;
  } cases[] = {
      {[](W& w) { return w.WriteInt32(-1, false); }, "FF FF FF FF 0F", "FF FF FF FF"},
      {[](W& w) { return w.WriteInt64(-1, false); }, "FF FF FF FF FF FF FF FF FF 01", "FF FF FF FF FF FF FF FF"},
      {[](W& w) { return w.WriteInt32(-3, true); }, "07", "FD FF FF FF"},
      {[](W& w) { return w.WriteInt64(-64, true); }, "81 01", "C0 FF FF FF FF FF FF FF"},
      {[](W& w) { return w.WriteUInt16(300); }, "AC 02", "2C 01"},
      {[](W& w) { return w.WriteFloat(1.5f); }, "00 00 C0 3F", "00 00 C0 3F"},
      {[](W& w) { return w.WriteFloat10(1.5f); }, "DC 0B", "00 00 C0 3F"},
      {[](W& w) { return w.WriteFloat1000(-2.5f); }, "BC EC FF FF FF FF FF FF FF 01", "00 00 20 C0"},
      {[](W& w) { return w.WriteCoord(12.34f); }, "7B", "A4 70 45 41"},
      {[](W& w) { return w.WriteCoord(-5); }, "00", "00 00 A0 C0"},
      {[](W& w) {
         return w.WritePath(std::vector<float>{10, 20, 10.5f, 19});
       },
       "04 64 C8 01 0A 15", "04 00 00 00 00 00 20 41 00 00 A0 41 00 00 28 41 00 00 98 41"},
      {[](W& w) { return w.WriteObj(int16_t{-3}, true) && w.WriteObj(true); }, "07 01", "FD FF 01"},
      {[](W& w) { return w.WriteString(""); }, "00", "00"},
      {[](W& w) { return w.WriteString("abc"); }, "03 61 62 63", "03 61 62 63"},
  };
  for (const Case& c : cases)
    for (bool isCompact : {true, false}) {
      W writer;
      writer.SetPBC(isCompact);
      EXPECT_TRUE(c.write(writer));
      EXPECT_EQ(Hex(writer.GetBuffer().first(static_cast<size_t>(writer.GetLength()))),
                isCompact ? c.compact : c.plain);
    }
}

TEST(BinByteBufTest, ReadsWhatOthersWrote) {
  auto reader = [](const std::vector<uint8_t>& bytes) {
    BinByteBufReader made;
    made.Init(bytes, static_cast<int>(bytes.size()), 0);
    made.SetPBC(true);
    return made;
  };
  uint64_t whole = 1;
  auto endless = FromHex("FF FF FF FF FF FF FF FF FF FF");
  auto r = reader(endless);
  EXPECT_TRUE(r.ReadUInt64(whole));
  EXPECT_EQ(whole, 0u);
  EXPECT_EQ(r.GetReadPos(), 10);

  int32_t number = 1;
  auto minusZero = FromHex("01");
  EXPECT_TRUE(reader(minusZero).ReadInt32(number, true));
  EXPECT_EQ(number, 0);
  auto cut = FromHex("FF FF");
  r = reader(cut);
  EXPECT_FALSE(r.ReadInt32(number, false));
  EXPECT_EQ(r.GetReadPos(), 0) << "a failed read stays where it was";
  EXPECT_THROW(r.ReadUInt64(whole), std::runtime_error);

  auto path = FromHex("04 64 C8 01 0A 15");
  EXPECT_EQ(reader(path).ReadPath(), (std::vector<float>{10, 20, 10.5f, 19}));
  std::string text;
  auto letters = FromHex("03 61 FF 62"), tooLong = FromHex("FF FF FF FF 0F 61");
  EXPECT_TRUE(reader(letters).ReadString(text));
  EXPECT_EQ(text, "a\uFFFDb");
  EXPECT_FALSE(reader(tooLong).ReadString(text));
  std::vector<uint8_t> blob;
  EXPECT_FALSE(reader(tooLong).ReadBlob(blob));
  EXPECT_THROW(BinByteBufReader().Init(cut, 3, 0), std::runtime_error) << "the end lies outside";

  // The same as results, in both modes.
  auto compact = FromHex("07 AC 02 00 00 C0 3F 03 61 62 63"),
       plain = FromHex("FD FF FF FF 2C 01 00 00 C0 3F 03 61 62 63");
  for (const auto* bytes : {&compact, &plain}) {
    r = reader(*bytes);
    r.SetPBC(bytes == &compact);
    EXPECT_EQ(r.ReadInt32(true), -3);
    EXPECT_EQ(r.ReadUInt16(), 300);
    EXPECT_EQ(r.ReadSingle(), 1.5f);
    EXPECT_EQ(r.ReadString(), "abc");
    EXPECT_THROW(r.ReadString(), std::runtime_error) << "there is no more";
  }
}

TEST(BinByteBufTest, TheSignBitComesBackInBothLayouts) {
  using Method = ePB_SIGN_BIT_TRANSFER_METHOD;
  BinByteBufWriter writer;
  writer.SetPBC(true);
  CPBBase::PB_SIGN_BIT_TRANSFER_METHOD = Method::PB_NEGATIVE_BIT_TRANSFER_FIRST_BYTE;
  EXPECT_TRUE(writer.WriteInt32(-100, true));
  EXPECT_EQ(Hex(writer.GetBuffer().first(2)), "E4 01");
  for (Method method : {Method::PB_NEGATIVE_BIT_TRANSFER_FIRST_BYTE, Method::PB_NEGATIVE_BIT_TRANSFER_0_BIT}) {
    CPBBase::PB_SIGN_BIT_TRANSFER_METHOD = method;
    for (int64_t value : {int64_t{0}, int64_t{63}, int64_t{-64}, int64_t{123456789012}, -(int64_t{1} << 62) + 1}) {
      std::vector<uint8_t> bytes(16);
      int64_t read = 1;
      int count = CPBBase::pbc_encode64_ex(value, bytes, 0, true);
      EXPECT_EQ(CPBBase::pbc_decode_int64(bytes, 0, read, true), count);
      EXPECT_EQ(read, value);
    }
    EXPECT_THROW(writer.WriteInt32(std::numeric_limits<int32_t>::min(), true), std::runtime_error);
  }
}

TEST(BinByteBufTest, TheCallersBufferDoesNotGrow) {
  BinByteBufWriter own;
  EXPECT_THROW(own.WriteObj(1.5), std::runtime_error) << "no message has fractions of this width";
  for (int i = 0; i < 65; ++i) own.WriteByte(1);
  EXPECT_EQ(own.GetLength(), 65);
  EXPECT_EQ(own.GetBuffer().size(), 128u);

  std::vector<uint8_t> bytes(24, 7);
  own.Init(bytes, 10, 20);
  EXPECT_FALSE(own.WriteInt32(1, false)) << "wants 16 bytes";
  EXPECT_TRUE(own.WriteByte(1));
  EXPECT_EQ(Hex(std::span(bytes).subspan(8, 4)), "00 00 01 00") << "cleared from the beginning";
  EXPECT_EQ(bytes[20], 7);
}

TEST_F(CodecTest, AMessageIsItsBytes) {
  auto message = std::make_shared<Example>();
  message->a = -3;
  message->b = "abc";
  message->c = {1, 300};
  PBLoggerConsole::g_bDumpTableTxt = true;
  const char* bytes = "03 0E 01 00 07 04 00 03 61 62 63 04 00 02 01 AC 02";
  EXPECT_EQ(Encode(Example::GetPBMsgInfo(), message), bytes);
  EXPECT_EQ(text, "{a=-3,b='abc',c={1,300}}");
  auto read = Decode(bytes);
  ASSERT_TRUE(read) << error;
  EXPECT_EQ(text, "{a=-3,b='abc',c={1,300}}");
  PBLoggerConsole::g_bDumpTableTxt = false;
  EXPECT_EQ(read->a, -3);
  EXPECT_EQ(read->b, "abc");
  EXPECT_EQ(read->c, message->c);

  message->b.reset();
  EXPECT_EQ(Encode(Example::GetPBMsgInfo(), message), "03 0A 01 00 07 04 00 02 01 AC 02");
  EXPECT_EQ(Encode(Message<Example>("Empty", {}), message), "00 00");
  EXPECT_TRUE(Decode("00 00", Message<Example>("Empty", {})));
}

TEST_F(CodecTest, EveryKindOfValueComesBack) {
  auto message = std::make_shared<Everything>();
  message->i8 = -8;
  message->i64 = std::numeric_limits<int64_t>::min();
  message->u64 = std::numeric_limits<uint64_t>::max();
  message->flag = false;
  message->number = 0.1f;
  message->coord = 12.34f;
  message->f10 = 1.5f;
  message->blob = {0, 255};
  message->path = {1, 2, 0.5f, 3};
  message->names = {{-1, "minus"}, {7, ""}};
  message->more = {std::make_shared<Everything>(), std::make_shared<Everything>()};
  message->more[1]->i8 = 1;
  auto read = Decode<Everything>(Encode(Everything::GetPBMsgInfo(), message));
  ASSERT_TRUE(read) << error;
  EXPECT_EQ(read->i8, message->i8);
  EXPECT_EQ(read->i64, message->i64);
  EXPECT_EQ(read->u64, message->u64);
  EXPECT_EQ(read->flag, message->flag);
  EXPECT_EQ(read->number, message->number);
  EXPECT_EQ(read->coord, 12.3f);
  EXPECT_EQ(read->f10, message->f10);
  EXPECT_EQ(read->blob, message->blob);
  EXPECT_EQ(read->path, message->path);
  EXPECT_EQ(read->names, message->names);
  EXPECT_FALSE(read->inner);
  ASSERT_EQ(read->more.size(), 2u);
  EXPECT_EQ(read->more[1]->i8, 1);
}

TEST_F(CodecTest, WhatIsWrongIsTold) {
  CPBFieldInfo word{.fld_id = 8, .strFldName = "b", .iDataType = PBDT_STRING},
      number{.fld_id = 1, .strFldName = "a", .iDataType = PBDT_INT16};
  auto needy = Message<Example>("Needy", {word}), needier = Message<Example>("Needier", {word, number});
  auto message = std::make_shared<Example>();
  EXPECT_EQ(Encode(needy, message), "field Needy.b required!");
  EXPECT_EQ(Encode(Everything::GetPBMsgInfo(), message), "Encode error.type_name:Everything!=Example msg:Everything.");
  EXPECT_EQ(Encode(nullptr, message), "Encode error.pMsgInfo is null.");
  message->b = std::string(70000, 'x');
  EXPECT_EQ(Encode(needy, message), "PBEncode_Table iFieldLen:%d cant greater than 1024*1024*1.field %s.%s!");
  message->a = 70000;
  EXPECT_THROW(Encode(Message<Example>("Narrow", {number}), message), std::runtime_error);
  auto endless = std::make_shared<Everything>();
  endless->inner = endless;
  EXPECT_EQ(Encode(Everything::GetPBMsgInfo(), endless), "Encode error.too many levels.msg:Everything.");
  endless->inner = nullptr;

  EXPECT_FALSE(Decode("00 00", needy));
  EXPECT_EQ(error, "required field not found:Needy.b!");
  EXPECT_FALSE(Decode("00 00", needier));
  EXPECT_EQ(error, "required field not found:Needier.a!") << "the last that was described";
  EXPECT_FALSE(Decode("00 00 05", Message<Example>("Empty", {})));
  EXPECT_EQ(error, ".error on pbc_decode.type_name:Empty.iLenLeft:1!=0.");
  EXPECT_EQ(position, 2);
  // A field that only the writer knows is passed over by its length.
  auto known = Decode("09 02 02 01 00 07 02 00 FF FF");
  ASSERT_TRUE(known) << error;
  EXPECT_EQ(known->a, -3);
  EXPECT_THROW(Decode("03 02 01"), std::runtime_error) << "it ends inside a length";
}

TEST_F(CodecTest, AnUnknownOpCodeIsRegisteredFromTheClass) {
  BinByteBufWriter writer;
  auto message = std::make_shared<Example>();
  EXPECT_TRUE(PBEncode::CPBEncode().Encode(5, message, error, text, writer));
  EXPECT_EQ(CPBBase::MapID2PBMsgInfo_C2S.at(5), Example::GetPBMsgInfo());
  EXPECT_TRUE(decoder.Decode(5, position, error, text, writer.GetBuffer(), writer.GetLength()));
  EXPECT_FALSE(decoder.Decode(6, position, error, text, writer.GetBuffer(), writer.GetLength()));
  EXPECT_THROW(Example::GetPBMsgInfo()->AddFldInfo({.fld_id = 256}), std::runtime_error);
}

// Bytes by chance, and whole messages with a few bytes changed: either a message or an error. CODEC_SECONDS makes it
// go on for longer.
TEST_F(CodecTest, NoBytesDoHarm) {
  const char* wanted = std::getenv("CODEC_SECONDS");
  auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(wanted ? 1000 * std::atoi(wanted) : 100);
  auto message = std::make_shared<Everything>();
  message->path = {1, 2, 0.5f, 3};
  message->names = {{1, "one"}, {7, "seven"}};
  message->blob = {1, 2, 3};
  message->inner = std::make_shared<Everything>(*message);
  message->more = {message->inner, message->inner};
  auto whole = FromHex(Encode(Everything::GetPBMsgInfo(), message));
  std::mt19937 chance(1);
  int read = 0, refused = 0;
  for (int round = 0; round < 200 || std::chrono::steady_clock::now() < end; ++round) {
    auto bytes = whole;
    if (chance() % 2 == 0) {
      bytes.resize(chance() % 200);
      for (uint8_t& byte : bytes) byte = static_cast<uint8_t>(chance());
    }
    for (size_t i = chance() % 4; i > 0 && !bytes.empty(); --i)
      bytes[chance() % bytes.size()] = static_cast<uint8_t>(chance());
    position = 0;
    try {
      auto made =
          decoder.Decode(Everything::GetPBMsgInfo(), position, error, text, bytes, static_cast<int>(bytes.size()));
      ++(made ? read : refused);
    } catch (const std::runtime_error&) {
      ++refused;
    }
  }
  EXPECT_GT(read, 0);
  EXPECT_GT(refused, 0);
}
