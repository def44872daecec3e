/*
 * Stores single values at an index of a byte buffer and reads them back; the result is the number
 * of bytes used, or a number below 1 on failure. Whole numbers, scaled fractions and the lengths
 * of texts and blobs pass through varint loops, while an unscaled float is copied as raw bytes. A
 * signed number can carry its sign in a bit of its own, at a place chosen by
 * PB_SIGN_BIT_TRANSFER_METHOD. The settings are static and read on each call, so writer and reader
 * must agree on them. A registry of message descriptions by op code closes the code.
 */
#include "net/PBBase.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <limits>
#include <stdexcept>

#include "engine/Bytes.h"
#include "engine/Font.h"

namespace PBBase {

void PBAssert::AssertTrue(bool exp) {
  if (!exp) throw std::runtime_error("Asset Failed");
}
void PBAssert::AssertTrue(bool exp, const std::string& msg) {
  if (!exp) throw std::runtime_error("Asset Failed: " + msg);
}

// ---- whole numbers ----

// Rounds towards zero. Numbers out of range become the nearest possible one, and not-a-number becomes 0.
template <class T>
static T Truncated(float value) {
  using Limits = std::numeric_limits<T>;
  // The three tests keep the cast below in range, since casting a float that does not fit is
  // undefined in C++.
  if (std::isnan(value)) return 0;
  if (value <= static_cast<float>(Limits::min())) return Limits::min();
  // As a float, 4294967295 becomes 4294967296, which uint32_t cannot hold; `>=` catches that
  // number too.
  if (value >= static_cast<float>(Limits::max())) return Limits::max();
  return static_cast<T>(value);
}

// A position that is negative or past the end has no room, so callers need a single test for a
// full buffer and a bad index.
static int RoomFrom(int position, size_t size) {
  return position < 0 || static_cast<size_t>(position) > size ? 0 : static_cast<int>(size) - position;
}

int CPBBase::pbc_encode32(uint32_t number, Target buffer, int iWritePos) {
  return pbc_encode64(number, buffer, iWritePos);
}
// Each byte but the last has 0x80 set: 300 is written as 0xAC 0x02 and gives 2, and 0 still takes
// one byte.
int CPBBase::pbc_encode64(uint64_t number, Target buffer, int iWritePos) {
  int room = RoomFrom(iWritePos, buffer.size()), count = 0;
  for (uint64_t rest = number;; rest >>= 7) {
    // The buffer ended before the number did. A number of at most 32 bits gives -2 if there was
    // room for one byte and -3 for two; other cases give -1.
    if (count == room) return number >> 32 == 0 && (room == 1 || room == 2) ? -1 - room : -1;
    buffer[static_cast<size_t>(iWritePos + count++)] = static_cast<uint8_t>((rest & 0x7f) | (rest > 0x7f ? 0x80 : 0));
    if (rest <= 0x7f) return count;
  }
}

// Without a sign bit, -1 goes out as its 32-bit pattern and takes five bytes. With one, it is
// magnitude 1 plus a flag and takes a single byte.
int CPBBase::pbc_encode32_ex(int32_t number, Target buffer, int iWritePos, bool bSingBitNeeded) {
  auto bits = static_cast<uint32_t>(number);
  if (!bSingBitNeeded) return pbc_encode32(bits, buffer, iWritePos);
  // The smallest number has no magnitude of this width and stays negative.
  auto magnitude = static_cast<int32_t>(number < 0 ? 0 - bits : bits);
  return pbc_encode_i64_with_sign_bit(magnitude, number < 0, buffer, iWritePos);
}
int CPBBase::pbc_encode64_ex(int64_t number, Target buffer, int iWritePos, bool bSingBitNeeded) {
  auto bits = static_cast<uint64_t>(number);
  if (!bSingBitNeeded) return pbc_encode64(bits, buffer, iWritePos);
  // Subtracting unsigned bits avoids the overflow of negating the smallest number. Magnitudes that
  // are too large make the assertion in the next call throw.
  auto magnitude = static_cast<int64_t>(number < 0 ? 0 - bits : bits);
  return pbc_encode_i64_with_sign_bit(magnitude, number < 0, buffer, iWritePos);
}

static bool SignIsInFirstByte() {
  using Method = ePB_SIGN_BIT_TRANSFER_METHOD;
  Method method = CPBBase::PB_SIGN_BIT_TRANSFER_METHOD;
  PBAssert::AssertTrue(method == Method::PB_NEGATIVE_BIT_TRANSFER_FIRST_BYTE ||
                       method == Method::PB_NEGATIVE_BIT_TRANSFER_0_BIT);
  return method == Method::PB_NEGATIVE_BIT_TRANSFER_FIRST_BYTE;
}

int CPBBase::pbc_encode_i64_with_sign_bit(int64_t magnitude, bool bNeg, Target buffer, int iWritePos) {
  // The other side could not read a larger number.
  PBAssert::AssertTrue(magnitude >= 0 && magnitude < int64_t{1} << 62);
  auto bits = static_cast<uint64_t>(magnitude);
  // With the sign in bit 0, -5 becomes 5 << 1 | 1 = 11, the single byte 0x0B.
  if (!SignIsInFirstByte()) return pbc_encode64(bits << 1 | (bNeg ? 1 : 0), buffer, iWritePos);
  if (RoomFrom(iWritePos, buffer.size()) < 1) return -1;
  // The sign takes bit 6 of the first byte, which leaves six bits for the number; the varint after
  // it goes on from there. So -100 gives 0xE4 (36 | 0x40 | 0x80) and then 0x01.
  uint64_t rest = bits >> 6;
  buffer[static_cast<size_t>(iWritePos)] = static_cast<uint8_t>((bits & 0x3f) | (bNeg ? 0x40 : 0) | (rest ? 0x80 : 0));
  if (!rest) return 1;
  int count = pbc_encode64(rest, buffer, iWritePos + 1);
  return count < 1 ? -1 : count + 1;
}

// Reverses pbc_encode_i64_with_sign_bit. Data that ends too early gives -3 and leaves `value`
// alone; a twentieth byte that still asks for more makes the assertion throw.
static int DecodeWithSign(CPBBase::Source bytes, int64_t& value) {
  constexpr size_t kLongest = 20;
  bool first = SignIsInFirstByte();
  uint64_t bits = 0;
  size_t count = 0;
  for (bool more = true; more; ++count) {
    PBAssert::AssertTrue(count < kLongest);
    if (count == bytes.size()) return -3;
    uint8_t byte = bytes[count];
    more = byte & 0x80;
    // With the sign in the first byte, later bytes shift by one bit less: 0xE4 0x01 gives 36 + (1
    // << 6) = 100. The remainder by 64 keeps the shift defined for overlong numbers.
    if (first && count == 0)
      bits = byte & 0x3f;
    else
      bits |= static_cast<uint64_t>(byte & 0x7f) << ((first ? 7 * count - 1 : 7 * count) % 64);
  }
  bool negative = first ? bytes[0] & 0x40 : bits & 1;
  if (!first) bits = static_cast<uint64_t>(static_cast<int64_t>(bits) >> 1);
  value = static_cast<int64_t>(negative ? 0 - bits : bits);
  return static_cast<int>(count);
}

int CPBBase::pbc_decode_int64(Source buffer, int iReadPos, int64_t& i64Val, bool bSignBitNeeded) {
  constexpr int kLongest = 10;
  int left = RoomFrom(iReadPos, buffer.size());
  if (left < 1) return -1;
  const uint8_t* from = buffer.data() + iReadPos;
  if (bSignBitNeeded) return DecodeWithSign({from, static_cast<size_t>(left)}, i64Val);
  uint64_t bits = 0;
  for (int count = 0; count < kLongest; ++count) {
    // The data ended inside the number: -2 after one to three bytes, -3 after more. `i64Val` keeps
    // its old value.
    if (count == left) return count <= 3 ? -2 : -3;
    bits |= static_cast<uint64_t>(from[count] & 0x7f) << 7 * count;
    if (from[count] & 0x80) continue;
    i64Val = static_cast<int64_t>(bits);
    return count + 1;
  }
  // Ten bytes that all ask for more count as read, with the value 0.
  i64Val = 0;
  return kLongest;
}

int CPBBase::pbc_decode_internal(Source buffer, int iReadPos, uint32_t& iLow, uint32_t& iHi) {
  int64_t whole = 0;
  int count = pbc_decode_int64(buffer, iReadPos, whole, false);
  auto bits = static_cast<uint64_t>(whole);
  iLow = static_cast<uint32_t>(bits);
  iHi = static_cast<uint32_t>(bits >> 32);
  return count;
}

// ---- fractions ----

static int DecodeScaled(CPBBase::Source buffer, int iReadPos, float rate, float& val) {
  int64_t whole = 0;
  int count = CPBBase::pbc_decode_int64(buffer, iReadPos, whole, false);
  // After a failure `val` stays as it was.
  if (count >= 1) val = static_cast<float>(whole) / rate;
  return count;
}

int CPBBase::pbc_encode_float(float val, Target buffer, int iWritePos) {
  // This form has five decimals and no sign: 0.5 goes out as 50000, negative numbers become 0, and
  // those above about 42949 are cut to the largest uint32_t.
  if (PB_FLOAT_TRANS_AS_INT) return pbc_encode32(Truncated<uint32_t>(val * 100000.0f), buffer, iWritePos);
  if (RoomFrom(iWritePos, buffer.size()) < static_cast<int>(sizeof(val))) return -1;
  std::memcpy(buffer.data() + iWritePos, &val, sizeof(val));
  return sizeof(val);
}
int CPBBase::pbc_decode_float(Source buffer, int iReadPos, float& val) {
  if (PB_FLOAT_TRANS_AS_INT) return DecodeScaled(buffer, iReadPos, 100000.0f, val);
  if (RoomFrom(iReadPos, buffer.size()) < static_cast<int>(sizeof(val))) return -1;
  std::memcpy(&val, buffer.data() + iReadPos, sizeof(val));
  return sizeof(val);
}

int CPBBase::pbc_encode_float1000(float val, Target buffer, int iWritePos) {
  // The cast keeps the bits of a negative number, so -1.5 travels as -1500 in ten bytes and gets
  // its sign back when read as int64_t.
  return pbc_encode64(static_cast<uint64_t>(Truncated<int64_t>(val * 1000.0f)), buffer, iWritePos);
}
int CPBBase::pbc_decode_float1000(Source buffer, int iReadPos, float& val) {
  return DecodeScaled(buffer, iReadPos, 1000.0f, val);
}

static float CoordRate() { return static_cast<float>(CPBBase::PB_COORD_RATE); }

int CPBBase::pbc_encode_coord(float val, Target buffer, int iWritePos) {
  if (!PB_ENABLE_COORD_PATH_TRANSFER_OPT) return pbc_encode_float(val, buffer, iWritePos);
  // At a rate of 10, 12.34 goes out as 123 and comes back as 12.3. A negative coordinate becomes
  // 0.
  return pbc_encode32(Truncated<uint32_t>(CoordRate() * val), buffer, iWritePos);
}
int CPBBase::pbc_decode_coord(Source buffer, int iReadPos, float& val) {
  if (!PB_ENABLE_COORD_PATH_TRANSFER_OPT) return pbc_decode_float(buffer, iReadPos, val);
  return DecodeScaled(buffer, iReadPos, CoordRate(), val);
}

// `iLastX` and `iLastY` carry the previous point from call to call, so elements must come in
// order. At a rate of 10, x1 = 1.0 writes 10 and x2 = 0.5 writes 5 - 10 = -5.
int CPBBase::pbc_encode_path(float fCoord, int iArrayIdx, Target buffer, int iWritePos, int& iLastX, int& iLastY) {
  if (!PB_ENABLE_COORD_PATH_TRANSFER_OPT) return pbc_encode_float(fCoord, buffer, iWritePos);
  PBAssert::AssertTrue(iArrayIdx > 0 && fCoord >= 0);
  int scaled = Truncated<int32_t>(CoordRate() * fCoord);
  int& last = iArrayIdx % 2 == 1 ? iLastX : iLastY;
  // Coordinates here are not negative, so a difference always fits.
  int change = iArrayIdx > 2 ? scaled - last : scaled;
  // The scaled whole number is kept, not the float, so rounding errors do not add up along the
  // path.
  last = scaled;
  return pbc_encode32_ex(change, buffer, iWritePos, iArrayIdx > 2);
}
int CPBBase::pbc_decode_path(Source buffer, int iReadPos, int iArrayIdx, float& val, int& iLastX, int& iLastY) {
  if (!PB_ENABLE_COORD_PATH_TRANSFER_OPT) return pbc_decode_float(buffer, iReadPos, val);
  int64_t read = 0;
  int count = pbc_decode_int64(buffer, iReadPos, read, iArrayIdx > 2);
  if (count < 1) return count;
  int& last = iArrayIdx % 2 == 1 ? iLastX : iLastY;
  // The unsigned sum wraps where a huge difference would overflow a signed one. A negative total
  // makes the assertion below throw.
  auto sum = static_cast<uint64_t>(read) + (iArrayIdx > 2 ? static_cast<uint64_t>(int64_t{last}) : 0);
  last = static_cast<int>(static_cast<uint32_t>(sum));
  val = static_cast<float>(static_cast<int64_t>(sum)) / CoordRate();
  PBAssert::AssertTrue(val >= 0);
  return count;
}

// ---- texts and blobs ----

int CPBBase::pbc_encode_blob(Source bytes, Target buffer, int iWritePos) {
  if (bytes.size() > static_cast<size_t>(PB_MAX_STRING_LEN)) return -1;
  int count = pbc_encode32(static_cast<uint32_t>(bytes.size()), buffer, iWritePos);
  // `count` is tested first, because a failed one would spoil the index. If the bytes do not fit,
  // their length stays written.
  if (count < 1 || static_cast<size_t>(RoomFrom(iWritePos + count, buffer.size())) < bytes.size()) return -1;
  std::copy(bytes.begin(), bytes.end(), buffer.begin() + iWritePos + count);
  return count + static_cast<int>(bytes.size());
}

// Finds the counted bytes.
static int DecodeCounted(CPBBase::Source buffer, int iReadPos, CPBBase::Source& bytes, bool isText) {
  int64_t read = 0;
  int count = CPBBase::pbc_decode_int64(buffer, iReadPos, read, false);
  if (count < 1) return -1;
  // Only the low 32 bits of a blob's length count.
  auto length = isText ? static_cast<uint64_t>(read) : static_cast<uint32_t>(read);
  if (isText && length > static_cast<uint64_t>(CPBBase::PB_MAX_STRING_LEN)) return -1;
  // This keeps the range inside the buffer, as subspan requires, and ensures that `length` fits
  // the int below.
  if (length > static_cast<uint64_t>(RoomFrom(iReadPos + count, buffer.size()))) return -1;
  bytes = buffer.subspan(static_cast<size_t>(iReadPos + count), length);
  return count + static_cast<int>(length);
}

int CPBBase::pbc_decode_blob(Source buffer, int iReadPos, std::vector<uint8_t>& bytes) {
  Source found;
  int count = DecodeCounted(buffer, iReadPos, found, false);
  if (count >= 1) bytes.assign(found.begin(), found.end());
  return count;
}
int CPBBase::pbc_encode_string(std::string_view text, Target buffer, int iWritePos) {
  return pbc_encode_blob(engine::AsBytes(text), buffer, iWritePos);
}
int CPBBase::pbc_decode_string(Source buffer, int iReadPos, std::string& text) {
  Source found;
  int count = DecodeCounted(buffer, iReadPos, found, true);
  if (count < 1) return count;
  bool isPlain = std::all_of(found.begin(), found.end(), [](uint8_t byte) { return byte < 0x80; });
  // The way through UTF-16 replaces invalid sequences, so the text may differ in size from the
  // bytes read, which `count` still gives.
  text = isPlain ? std::string(engine::AsText(found)) : engine::ToUtf8(engine::ToUtf16(engine::AsText(found)));
  return count;
}

// The range must lie inside `buf`, as indexes are not checked.
std::string CPBBase::Bin2Txt(Source buf, int iFromIndex, int iCount) {
  std::string text;
  for (int i = 0; i < iCount; ++i) {
    if (i > 0) text += ',';
    text += std::to_string(buf[static_cast<size_t>(iFromIndex + i)]);
  }
  return text;
}

// ---- message types by op code ----

void CPBBase::RegisterPBMsg(int iOpCode, std::shared_ptr<CPBMessageInfo> pPBMsgInfo, bool bC2S) {
  (bC2S ? MapID2PBMsgInfo_C2S : MapID2PBMsgInfo_S2C)[iOpCode] = pPBMsgInfo;
  // The pointer is moved here, so the copy above must come first. Both directions share this map:
  // the later registration of an id replaces the earlier one.
  MapID2PBMsgInfo_All[iOpCode] = std::move(pPBMsgInfo);
}
bool CPBBase::GetPBMsgInfo(int iOpCode, std::shared_ptr<CPBMessageInfo>& pMsgInfo) {
  auto found = MapID2PBMsgInfo_All.find(iOpCode);
  pMsgInfo = found == MapID2PBMsgInfo_All.end() ? nullptr : found->second;
  return found != MapID2PBMsgInfo_All.end();
}

}  // namespace PBBase
