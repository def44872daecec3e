/*
 * Turns single values into bytes and back at a running position, which moves on only when a value
 * went through. In reading, a decoder or a plain copy gives a byte count, Took turns that into a
 * step or a failure, and Must decides whether the failure also trips an assertion. In writing,
 * Write makes room, lets a callback fill the buffer and steps on by the count it returns. This
 * code adds no mark of type or mode, so both sides have to make matching calls in the same order
 * and mode. Path elements also depend on coordinates kept from earlier calls.
 */
#include "net/BinByteBuf.h"

#include <algorithm>
#include <cstring>
#include <limits>

using PBBase::CPBBase;
using PBBase::PBAssert;

// Hands the condition back after asserting it, so that one expression can both assert and report a
// failure.
static bool Must(bool ok) {
  PBAssert::AssertTrue(ok);
  return ok;
}

// ---- reading ----

void BinByteBufReader::Init(Source bufferNew, int iBufSizeNew, int iReadPosFromRaw) {
  // These checks keep 0 <= start <= end <= size, so GetDataLeft starts at zero or more and the
  // cast of the end cannot wrap.
  Must(iReadPosFromRaw >= 0 && iReadPosFromRaw <= iBufSizeNew && static_cast<size_t>(iBufSizeNew) <= bufferNew.size());
  buffer = bufferNew.first(static_cast<size_t>(iBufSizeNew));
  iReadPos = iReadPosFrom = iReadPosFromRaw;
}

// Decoded values move the position only here. A failure is logged whenever a logger is set, even
// with tracing off. A success is traced with the position behind the value, counted from
// iReadPosFrom.
template <class T>
bool BinByteBufReader::Took(int count, const char* tag, const char* format, const T& val, bool bSignBit) {
  if (count < 1) {
    if (CPBBase::g_pIPBLogger)
      CPBBase::g_pIPBLogger->WriteLog("INFO", tag, Format("CurrentPos:{0} failed!!!!", iReadPos - iReadPosFrom));
    return false;
  }
  iReadPos += count;
  Trace(tag, format, iReadPos - iReadPosFrom, val, bSignBit);
  return true;
}

// Leaves `val` alone and gives -1 when too few bytes are left, which Took treats as a failure. The
// bytes are copied because the position need not be aligned for T.
template <class T>
int BinByteBufReader::Plain(T& val) const {
  if (GetDataLeft() < static_cast<int>(sizeof(T))) return -1;
  std::memcpy(&val, buffer.data() + iReadPos, sizeof(T));
  return sizeof(T);
}

int BinByteBufReader::nonpbc_ReadFloat(Source bytes, int iPos, float& val) const {
  Must(iPos >= 0 && static_cast<size_t>(iPos) + sizeof(val) <= bytes.size());
  std::memcpy(&val, bytes.data() + iPos, sizeof(val));
  // The position in the trace is the reader's own, not `iPos`.
  Trace("nonpbc_ReadFloat", "CurrentPos:{0} val:{1} ", iReadPos - iReadPosFrom, val);
  return sizeof(val);
}
int BinByteBufReader::PlainFloat(float& val) const {
  return GetDataLeft() < static_cast<int>(sizeof(val)) ? -1 : nonpbc_ReadFloat(buffer, iReadPos, val);
}

// Plain mode copies sizeof(T) bytes. PBC mode decodes every width as 64 bits and narrows the
// result afterwards.
template <class T>
bool BinByteBufReader::ReadWhole(const char* tag, const char* format, T& val, bool bSignBit) {
  if (!m_bPBC) return Must(Took(Plain(val), tag, format, val, bSignBit));
  // Has to be asked before Took, which moves the position and so could make a good read of the
  // last number look like an empty buffer.
  bool isEmpty = GetDataLeft() == 0;
  int64_t whole = 0;
  int count = CPBBase::pbc_decode_int64(buffer, iReadPos, whole, bSignBit);
  // Narrowing keeps the low bits: 70000 read into a uint16_t becomes 4464. After a failure `val`
  // keeps its old value.
  if (count >= 1) val = static_cast<T>(whole);
  bool ok = Took(count, tag, format, val, bSignBit);
  // With bytes left, a failed read of a narrower number is only reported as false. With nothing
  // left, or for a 64-bit number, it fails the assertion too.
  return sizeof(T) == 8 || isEmpty ? Must(ok) : ok;
}

bool BinByteBufReader::ReadByte(uint8_t& val) {
  return Must(Took(Plain(val), "ReadByte", "CurrentPos:{0} val:{1} ", val));
}
bool BinByteBufReader::ReadSByte(int8_t& val) {
  return Must(Took(Plain(val), "ReadByte", "CurrentPos:{0} val:{1} ", val));
}
bool BinByteBufReader::ReadBool(bool& val) {
  uint8_t byte = 0;
  ReadByte(byte);
  val = byte != 0;
  return true;
}
bool BinByteBufReader::ReadInt16(int16_t& val, bool bSignBit) {
  return ReadWhole("ReadInt16", "CurrentPos:{0}  bSignBit:{2} val:{1}", val, bSignBit);
}
bool BinByteBufReader::ReadUInt16(uint16_t& val) { return ReadWhole("ReadUInt16", "CurrentPos:{0}  val:{1}", val); }
bool BinByteBufReader::ReadInt32(int32_t& val, bool bSignBit) {
  return ReadWhole("ReadInt32", "CurrentPos:{0}  bSignBit:{2} val:{1} ", val, bSignBit);
}
bool BinByteBufReader::ReadUInt32(uint32_t& val) { return ReadWhole("ReadUInt32", "CurrentPos:{0} val:{1} ", val); }
bool BinByteBufReader::ReadInt64(int64_t& val, bool bSignBit) {
  return ReadWhole("ReadInt64", "CurrentPos:{0} val:{1} ", val, bSignBit);
}
bool BinByteBufReader::ReadUInt64(uint64_t& val) { return ReadWhole("ReadUInt64", "CurrentPos:{0} val:{1} ", val); }
// Does not look at m_bPBC, so the value is decoded in the compact form even in plain mode and then
// cut to its low 32 bits.
int32_t BinByteBufReader::ReadInt32WithSignBit() {
  int64_t whole = 0;
  int count = CPBBase::pbc_decode_int64(buffer, iReadPos, whole, true);
  Must(Took(count, "ReadInt32WithSignBit", "CurrentPos:{0} val:{1} ", whole));
  return static_cast<int32_t>(whole);
}
bool BinByteBufReader::nonPBCReadUShort(uint16_t& val) {
  return Must(Took(Plain(val), "nonPBCReadUShort", "CurrentPos:{0}  val:{1}", val));
}

bool BinByteBufReader::ReadFloat(float& val) {
  int count = m_bPBC ? CPBBase::pbc_decode_float(buffer, iReadPos, val) : PlainFloat(val);
  return Must(Took(count, "ReadFloat", "CurrentPos:{0} val:{1}", val));
}
// `iRate` must be positive but only ends up in the log tag, such as ReadFloat100.
bool BinByteBufReader::ReadFloatAsInt(float& val, int iRate) {
  Must(iRate > 0);
  int count = m_bPBC ? CPBBase::pbc_decode_float1000(buffer, iReadPos, val) : PlainFloat(val);
  return Must(Took(count, ("ReadFloat" + std::to_string(iRate)).c_str(), "CurrentPos:{0} val:{1}", val));
}
bool BinByteBufReader::ReadCoord(float& val) {
  int count = m_bPBC ? CPBBase::pbc_decode_coord(buffer, iReadPos, val) : PlainFloat(val);
  return Must(Took(count, "ReadCoord", "CurrentPos:{0} val:{1}", val));
}
// In PBC mode iLastX and iLastY carry over from one element to the next, so a path has to be read
// in order, with `iIdx` counting from 1. Plain mode uses neither.
bool BinByteBufReader::ReadPath(float& val, int iIdx) {
  int count = m_bPBC ? CPBBase::pbc_decode_path(buffer, iReadPos, iIdx, val, iLastX, iLastY) : PlainFloat(val);
  return Must(Took(count, "ReadPath", "CurrentPos:{0} val:{1}", val));
}
std::vector<float> BinByteBufReader::ReadPath() {
  std::vector<float> path;
  uint32_t count = 0;
  // An empty path therefore stands for a count of zero as well as for a count that could not be
  // read.
  if (!ReadUInt32(count)) return path;
  // No room is reserved for `count`: as each element takes at least a byte, a wrong count stops at the end of the data.
  for (uint32_t i = 1; i <= count; ++i) {
    float element = 0;
    ReadPath(element, static_cast<int>(i));
    path.push_back(element);
  }
  return path;
}

// Uses the compact form in both modes. Without Must, a failure is only reported to the caller.
bool BinByteBufReader::ReadString(std::string& val) {
  int count = CPBBase::pbc_decode_string(buffer, iReadPos, val);
  return Took(count, "ReadString", "CurrentPos:{0} val:{1} ", val);
}
bool BinByteBufReader::ReadBlob(std::vector<uint8_t>& val) {
  int count = CPBBase::pbc_decode_blob(buffer, iReadPos, val);
  // Traces the length, not the content.
  return Took(count, "ReadBlob", "CurrentPos:{0} BLOB len:{1} ", val.size());
}

// Copies raw bytes without a length in front and without a trace; the size of `bytes` says how
// many.
void BinByteBufReader::ReadBytes(std::span<uint8_t> bytes) {
  Must(bytes.size() <= static_cast<size_t>(GetDataLeft()));
  std::copy_n(buffer.begin() + iReadPos, bytes.size(), bytes.begin());
  iReadPos += static_cast<int>(bytes.size());
}
bool BinByteBufReader::SkipBytes(int iLen) {
  if (iLen < 0 || iLen > GetDataLeft()) return false;
  iReadPos += iLen;
  return true;
}
// `iPos` counts from the buffer's beginning, not from iReadPosFrom, and does not depend on the
// read position.
uint8_t BinByteBufReader::GetByte(int iPos) const {
  Must(iPos >= 0 && static_cast<size_t>(iPos) < buffer.size());
  return buffer[static_cast<size_t>(iPos)];
}

// ---- writing ----

constexpr size_t kLongestNumber = 16;  // bytes of room that are asked for, even if the number takes fewer

void BinByteBufWriter::Init(Target byBuf, int iWritePosFromRaw, int iBufSizeNew) {
  Must(iWritePosFromRaw >= 0 && iWritePosFromRaw <= iBufSizeNew && static_cast<size_t>(iBufSizeNew) <= byBuf.size());
  pbBufUser = byBuf.first(static_cast<size_t>(iBufSizeNew));
  isUsers = true;
  iWritePos = iWritePosFrom = iWritePosFromRaw;
  // Clears the bytes before the write position too, so a head in front of the content has to be
  // filled in after this call.
  std::fill(pbBufUser.begin(), pbBufUser.end(), uint8_t{0});
}

// Makes sure that the buffer holds `iNewSize` bytes in total. Growing may move the writer's own
// buffer, so spans taken earlier from GetBuffer must not be used after a write.
bool BinByteBufWriter::ReAllocBuf(size_t iNewSize) {
  // A caller's buffer never grows, so the answer is whether the size fits. For the writer's own
  // buffer pbBufUser is empty, which makes a size beyond the int positions give false.
  if (isUsers || iNewSize > std::numeric_limits<int>::max()) return iNewSize <= pbBufUser.size();
  // Starts at 64 from the constructor, never at 0, so the doubling ends: a need of 300 gives 512.
  size_t size = bufferAlloc.size();
  while (size < iNewSize) size *= 2;
  bufferAlloc.resize(size);
  return true;
}

// The full `reserve` must fit even if fewer bytes get written: with 16 asked for in a caller's
// buffer of 20, position 4 works and position 5 fails.
template <class Form>
bool BinByteBufWriter::Write(size_t reserve, Form form) {
  if (!ReAllocBuf(static_cast<size_t>(iWritePos) + reserve)) return false;
  // Buffer() is fetched only after ReAllocBuf, as the storage may have moved. `form` writes at
  // iWritePos itself and returns its byte count; below 1 means failure and leaves the position.
  int count = form(Buffer());
  if (count < 1) return false;
  iWritePos += count;
  return true;
}
// `reserve` is apart from the width: a single byte asks for 1 and can fill the last place of a
// caller's buffer, while a plain int16_t asks for 16.
template <class T>
bool BinByteBufWriter::WritePlain(T val, size_t reserve) {
  return Write(reserve, [&](Target buffer) {
    std::memcpy(buffer.data() + iWritePos, &val, sizeof(T));
    return static_cast<int>(sizeof(T));
  });
}
template <class T>
bool BinByteBufWriter::WriteWhole(T val, bool bSignBit) {
  if (!m_bPBC) return WritePlain(val, kLongestNumber);
  return Write(kLongestNumber, [&](Target buffer) {
    // Unsigned types leave here, so `bSignBit` matters only for signed ones. An int16_t is widened
    // and takes the 32-bit form.
    if constexpr (std::is_unsigned_v<T>) return CPBBase::pbc_encode64(val, buffer, iWritePos);
    if constexpr (sizeof(T) == 8) return CPBBase::pbc_encode64_ex(val, buffer, iWritePos, bSignBit);
    return CPBBase::pbc_encode32_ex(static_cast<int32_t>(val), buffer, iWritePos, bSignBit);
  });
}

bool BinByteBufWriter::WriteByte(uint8_t val) {
  // Writers trace before they write, so the log shows the position in front of the value, also for
  // a write that then fails. The reader logs the position behind it.
  Tell("WriteByte", "CurrentPos:{0} value:{1}", val);
  return WritePlain(val, 1);
}
bool BinByteBufWriter::WriteSByte(int8_t val) {
  Tell("WriteSByte", "CurrentPos:{0} value:{1}", val);
  // Passes through WriteByte and so is traced twice, the second time as unsigned: -1 shows up as
  // 255.
  return WriteByte(static_cast<uint8_t>(val));
}
bool BinByteBufWriter::WriteInt16(int16_t val, bool bSignBit) {
  Tell("WriteInt16", "CurrentPos:{0} value:{1} bSignBit:{2}", val, bSignBit);
  return WriteWhole(val, bSignBit);
}
bool BinByteBufWriter::WriteUInt16(uint16_t val) {
  Tell("WriteUInt16", "CurrentPos:{0} value:{1}", val);
  return WriteWhole(val, false);
}
bool BinByteBufWriter::WriteInt32(int32_t val, bool bSignBit) {
  Tell("WriteInt32", "CurrentPos:{0} value:{1} bSignBit:{2}", val, bSignBit);
  return WriteWhole(val, bSignBit);
}
bool BinByteBufWriter::WriteUInt32(uint32_t val) {
  Tell("WriteUInt32", "CurrentPos:{0} value:{1}", val);
  return WriteWhole(val, false);
}
bool BinByteBufWriter::WriteInt64(int64_t val, bool bSignBit) {
  Tell("WriteInt64", "CurrentPos:{0} value:{1} bSignBit:{2}", val, bSignBit);
  return WriteWhole(val, bSignBit);
}
bool BinByteBufWriter::WriteUInt64(uint64_t val) {
  Tell("WriteUInt64", "CurrentPos:{0} value:{1}", val);
  return WriteWhole(val, false);
}

bool BinByteBufWriter::WriteFloat(float val) {
  Tell("WriteFloat", "CurrentPos:{0} value:{1}", val);
  if (!m_bPBC) return nonpbc_WriteFloat(val);
  return Write(kLongestNumber, [&](Target buffer) { return CPBBase::pbc_encode_float(val, buffer, iWritePos); });
}
bool BinByteBufWriter::WriteFloatAsInt(float val, int iRate) {
  Must(iRate > 0);
  Tell(("WriteFloat" + std::to_string(iRate)).c_str(), "CurrentPos:{0} value:{1}", val);
  if (!m_bPBC) return nonpbc_WriteFloat(val);
  return Write(kLongestNumber, [&](Target buffer) { return CPBBase::pbc_encode_float1000(val, buffer, iWritePos); });
}
bool BinByteBufWriter::WriteCoord(float val) {
  Tell("WriteCoord", "CurrentPos:{0} value:{1}", val);
  if (!m_bPBC) return nonpbc_WriteFloat(val);
  return Write(kLongestNumber, [&](Target buffer) { return CPBBase::pbc_encode_coord(val, buffer, iWritePos); });
}
// The encoder works with iLastX and iLastY, so elements have to be written in order, from index 1.
// The trace shows both as they were before this element.
bool BinByteBufWriter::WritePath(float val, int iArrayIdx) {
  Tell("WritePath", "CurrentPos:{0} value:{1} iArrayIdx:{2} iLastX_Read:{3} iLastY_Read:{4}", val, iArrayIdx, iLastX,
       iLastY);
  if (!m_bPBC) return nonpbc_WriteFloat(val);
  return Write(kLongestNumber, [&](Target buffer) {
    return CPBBase::pbc_encode_path(val, iArrayIdx, buffer, iWritePos, iLastX, iLastY);
  });
}
bool BinByteBufWriter::WritePath(std::span<const float> pos_arr) {
  bool ok = WriteUInt32(static_cast<uint32_t>(pos_arr.size()));
  // Stops at the first element that fails; the count and the elements before it stay in the
  // buffer. Indexes start at 1, as in the reader's ReadPath.
  for (size_t i = 0; ok && i < pos_arr.size(); ++i) ok = WritePath(pos_arr[i], static_cast<int>(i + 1));
  return ok;
}

bool BinByteBufWriter::WriteString(std::string_view val) {
  Tell("WriteString", "CurrentPos:{0} value:{1}", val);
  // The extra 16 bytes leave room for what the encoder adds to the text.
  return Write(val.size() + kLongestNumber,
               [&](Target buffer) { return CPBBase::pbc_encode_string(val, buffer, iWritePos); });
}
bool BinByteBufWriter::WriteBlob(Source bytes) {
  Tell("WriteBlob", "CurrentPos:{0} BLOB uLen:{1}", bytes.size());
  return Write(bytes.size() + kLongestNumber,
               [&](Target buffer) { return CPBBase::pbc_encode_blob(bytes, buffer, iWritePos); });
}
// Copies `iLen` bytes from `iOffsetBegin` with no length in front, so the reading side must know
// how many to expect. Unlike in Write, a length of 0 succeeds.
bool BinByteBufWriter::WriteBytes(Source bytes, int iLen, int iOffsetBegin) {
  if (iLen < 0 || iOffsetBegin < 0) return false;
  auto length = static_cast<size_t>(iLen), begin = static_cast<size_t>(iOffsetBegin);
  if (begin + length > bytes.size() || !ReAllocBuf(static_cast<size_t>(iWritePos) + begin + length)) return false;
  std::copy_n(bytes.begin() + iOffsetBegin, length, Buffer().begin() + iWritePos);
  iWritePos += iLen;
  return true;
}
// any_cast matches the exact type and converts nothing, so a double, a const char* or an empty
// `obj` reaches the failing assertion at the end.
bool BinByteBufWriter::WriteObj(const std::any& obj, bool bSignBit) {
  if (auto* val = std::any_cast<bool>(&obj)) return WriteBool(*val);
  if (auto* val = std::any_cast<int8_t>(&obj)) return WriteSByte(*val);
  if (auto* val = std::any_cast<uint8_t>(&obj)) return WriteByte(*val);
  if (auto* val = std::any_cast<int16_t>(&obj)) return WriteInt16(*val, bSignBit);
  if (auto* val = std::any_cast<uint16_t>(&obj)) return WriteUInt16(*val);
  if (auto* val = std::any_cast<int32_t>(&obj)) return WriteInt32(*val, bSignBit);
  if (auto* val = std::any_cast<uint32_t>(&obj)) return WriteUInt32(*val);
  if (auto* val = std::any_cast<int64_t>(&obj)) return WriteInt64(*val, bSignBit);
  if (auto* val = std::any_cast<uint64_t>(&obj)) return WriteUInt64(*val);
  if (auto* val = std::any_cast<float>(&obj)) return WriteFloat(*val);
  if (auto* val = std::any_cast<std::string>(&obj)) return WriteString(*val);
  return Must(false);
}
bool BinByteBufWriter::nonPBCWriteUShort(uint16_t val) {
  Tell("nonPBCWriteUShort", "CurrentPos:{0} value:{1} ", val);
  return WritePlain(val, sizeof(val));
}
// The fixed four bytes make this usable as a placeholder that SetUInt32 fills in later.
bool BinByteBufWriter::nonPBCWriteUInt(uint32_t val) {
  Tell("nonPBCWriteUInt", "CurrentPos:{0} value:{1} ", val);
  return WritePlain(val, sizeof(val));
}
bool BinByteBufWriter::nonpbc_WriteFloat(float val) {
  Tell("nonpbc_WriteFloat", "CurrentPos:{0} value:{1} ", val);
  return WritePlain(val, kLongestNumber);
}

uint8_t BinByteBufWriter::GetByte(int iPos) const {
  Must(iPos >= 0 && static_cast<size_t>(iPos) < GetBuffer().size());
  return GetBuffer()[static_cast<size_t>(iPos)];
}
// Low byte first: 0x34 followed by 0x12 gives 0x1234. Both positions are checked by GetByte.
uint16_t BinByteBufWriter::GetUInt16(int iPos) const {
  return static_cast<uint16_t>(GetByte(iPos) | GetByte(iPos + 1) << 8);
}
// Overwrites in place within the present buffer size; it neither grows the buffer nor moves
// iWritePos, so bytes set behind the position do not count in GetLength.
template <class T>
void BinByteBufWriter::SetPlain(int iPos, T val) {
  Must(iPos >= 0 && static_cast<size_t>(iPos) + sizeof(T) <= GetBuffer().size());
  std::memcpy(Buffer().data() + iPos, &val, sizeof(T));
}
void BinByteBufWriter::SetByte(int iPos, uint8_t by) { SetPlain(iPos, by); }
void BinByteBufWriter::SetUInt16(int iPos, uint16_t val) { SetPlain(iPos, val); }
void BinByteBufWriter::SetUInt32(int iPos, uint32_t val) { SetPlain(iPos, val); }

int BinByteBufWriter::GetBufLeft() const {
  // The writer's own buffer grows on demand, hence the largest int. For a caller's buffer, 15
  // bytes left are still too few for a number that asks for 16.
  return isUsers ? static_cast<int>(pbBufUser.size()) - iWritePos : std::numeric_limits<int>::max();
}
