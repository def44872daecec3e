// Encodes and decodes a tagged message of ten fields.
#include <benchmark/benchmark.h>

#include "net/PBCodec.h"

using namespace PBBase;

namespace {

// Both benchmarks send a Result with these defaults, so the values here decide how many bytes are
// encoded and decoded.
struct Result : IPBData {
  int32_t rank = 3, laps = 3, coins = 120;
  // This is 2^53 + 1, which a double cannot hold exactly, so the number survives only where it is
  // handled as an integer.
  int64_t player = 9007199254740993;
  uint16_t kart = 301;
  float seconds = 45.25f, speed = 212.5f;
  bool isNew = true;
  std::string name = "Wren", track = "palm_bay";
};

// The type is described before TypeOf hands it to the message info. The names in the two lists
// agree, so a renamed member has to change in both.
std::shared_ptr<CPBMessageInfo> ResultInfo() {
  engine::Describe<Result>("BenchResult", "PBBase.IPBData")
      .Constructor<>()
      .Field("rank", &Result::rank)
      .Field("laps", &Result::laps)
      .Field("coins", &Result::coins)
      .Field("player", &Result::player)
      .Field("kart", &Result::kart)
      .Field("seconds", &Result::seconds)
      .Field("speed", &Result::speed)
      .Field("isNew", &Result::isNew)
      .Field("name", &Result::name)
      .Field("track", &Result::track);
  auto info = std::make_shared<CPBMessageInfo>();
  info->strMsgName = "Result";
  info->tpCreateMsg = &engine::TypeOf<Result>();
  const std::pair<const char*, int> fields[] = {
      {"rank", PBDT_INT32},  {"laps", PBDT_INT32},    {"coins", PBDT_INT32},     {"player", PBDT_INT64},
      {"kart", PBDT_UINT16}, {"seconds", PBDT_FLOAT}, {"speed", PBDT_FLOAT1000}, {"isNew", PBDT_BOOL},
      {"name", PBDT_STRING}, {"track", PBDT_STRING}};
  // Each id is one above fld_id_max as it stands at that moment, so the order of the table
  // matters.
  for (const auto& [name, type] : fields)
    info->AddFldInfo({.fld_id = info->fld_id_max + 1, .strFldName = name, .iDataType = type});
  return info;
}

std::vector<uint8_t> Encoded(const std::shared_ptr<CPBMessageInfo>& info, const std::shared_ptr<Result>& message) {
  // The writer gets room for 256 bytes, and the vector is then cut to the length written. A larger
  // message needs a larger number in both places.
  std::vector<uint8_t> bytes(256);
  std::string error, text;
  BinByteBufWriter writer;
  writer.Init(bytes, 0, 256);
  if (!PBEncode::CPBEncode().Encode(info, message, error, text, writer)) throw std::runtime_error(error);
  bytes.resize(static_cast<size_t>(writer.GetLength()));
  return bytes;
}

void EncodeTenFields(benchmark::State& state) {
  auto info = ResultInfo();
  auto message = std::make_shared<Result>();
  // The time includes creating the buffer, the writer and the encoder, because Encoded makes new
  // ones for each message.
  for (auto _ : state) benchmark::DoNotOptimize(Encoded(info, message));
}
BENCHMARK(EncodeTenFields);

void DecodeTenFields(benchmark::State& state) {
  auto info = ResultInfo();
  auto bytes = Encoded(info, std::make_shared<Result>());
  PBDecode::CPBDecode decoder;
  std::string error, text;
  for (auto _ : state) {
    // Each pass needs a new position, so that decoding starts at the first byte again.
    int position = 0;
    auto message = decoder.Decode(info, position, error, text, bytes, static_cast<int>(bytes.size()));
    if (!message) state.SkipWithError(error.c_str());
  }
}
BENCHMARK(DecodeTenFields);

}  // namespace
