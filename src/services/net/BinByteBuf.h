// Reads and writes single values at a running position. In PBC mode they take the compact forms of PBBase.h, otherwise
// their plain width, low bytes first. Positions count from the buffer's beginning.
//
// A read or write that fails leaves the position unchanged. Mistakes that a caller could have avoided (nothing left, a
// position outside) fail an assertion; other failures are reported by the result.
#pragma once

#include <any>
#include <string>
#include <vector>

#include "core/TextFormat.h"
#include "net/PBBase.h"

struct PBC {
  static inline bool PB_PROTOBUF_ENABLE_PBC = true;    // the mode of tagged messages
  static inline bool PBC_ENABLE_DEBUG_BIN_PKG = true;  // new readers and writers tell CPBBase::g_pIPBLogger each value
};

// The common base of reader and writer.
class BinByteBuf {
 public:
  bool IsPBC() const { return m_bPBC; }
  void SetPBC(bool bPBC) { m_bPBC = bPBC; }
  void enableTraceBin(bool bEnableTraceBin) { m_bEnableTraceBin = bEnableTraceBin; }

 protected:
  template <class... Args>
  void Trace(const char* tag, const char* format, const Args&... args) const {
    if (m_bEnableTraceBin && PBBase::CPBBase::g_pIPBLogger)
      PBBase::CPBBase::g_pIPBLogger->WriteLog("INFO", tag, Format(format, args...));
  }

  bool m_bPBC = false;
  int iLastX = 0, iLastY = 0;  // of the path being read or written

 private:
  bool m_bEnableTraceBin = PBC::PBC_ENABLE_DEBUG_BIN_PKG;
};

class BinByteBufReader : public BinByteBuf {
 public:
  using Source = PBBase::CPBBase::Source;

  // `iBufSizeNew` is the index after the last byte to read.
  void Init(Source bufferNew, int iBufSizeNew, int iReadPosFromRaw);

  bool ReadByte(uint8_t& val);
  bool ReadSByte(int8_t& val);
  bool ReadBool(bool& val);
  bool ReadInt16(int16_t& val, bool bSignBit);
  bool ReadUInt16(uint16_t& val);
  bool ReadInt32(int32_t& val, bool bSignBit);
  bool ReadUInt32(uint32_t& val);
  bool ReadInt64(int64_t& val, bool bSignBit);
  bool ReadUInt64(uint64_t& val);
  bool ReadFloat(float& val);
  bool ReadFloat1000(float& val) { return ReadFloatAsInt(val, 1000); }
  bool ReadFloat100(float& val) { return ReadFloatAsInt(val, 100); }
  bool ReadFloat10(float& val) { return ReadFloatAsInt(val, 10); }
  // Reads thousandths; `iRate` is ignored.
  bool ReadFloatAsInt(float& val, int iRate);
  bool ReadCoord(float& val);
  bool ReadPath(float& val, int iIdx);
  bool ReadString(std::string& val);
  bool ReadBlob(std::vector<uint8_t>& val);
  // A count and that many elements.
  std::vector<float> ReadPath();
  // Uses the sign bit in both modes.
  int32_t ReadInt32WithSignBit();
  // Reads two bytes in both modes.
  bool nonPBCReadUShort(uint16_t& val);
  // Reads the four bytes of a float at `iPos` of any buffer. The reader stays where it is.
  int nonpbc_ReadFloat(Source bytes, int iPos, float& val) const;

  // ---- forms that give the value; what the others report by false fails an assertion here ----
  bool ReadBool() { return Given<bool>(&BinByteBufReader::ReadBool); }
  uint8_t ReadByte() { return Given<uint8_t>(&BinByteBufReader::ReadByte); }
  int8_t ReadSByte() { return Given<int8_t>(&BinByteBufReader::ReadSByte); }
  int16_t ReadInt16(bool bSignBit = false) { return Given<int16_t>(&BinByteBufReader::ReadInt16, bSignBit); }
  uint16_t ReadUInt16() { return Given<uint16_t>(&BinByteBufReader::ReadUInt16); }
  int32_t ReadInt32(bool bSignBit = false) { return Given<int32_t>(&BinByteBufReader::ReadInt32, bSignBit); }
  uint32_t ReadUInt32() { return Given<uint32_t>(&BinByteBufReader::ReadUInt32); }
  int64_t ReadInt64(bool bSignBit = false) { return Given<int64_t>(&BinByteBufReader::ReadInt64, bSignBit); }
  uint64_t ReadUInt64() { return Given<uint64_t>(&BinByteBufReader::ReadUInt64); }
  float ReadFloat() { return Given<float>(&BinByteBufReader::ReadFloat); }
  float ReadFloat1000() { return Given<float>(&BinByteBufReader::ReadFloat1000); }
  float ReadCoord() { return Given<float>(&BinByteBufReader::ReadCoord); }
  float ReadPath(int iIdx) { return Given<float>(&BinByteBufReader::ReadPath, iIdx); }
  std::string ReadString() { return Given<std::string>(&BinByteBufReader::ReadString); }

  // ---- other names ----
  bool ReadShort(int16_t& val, bool bSignBit) { return ReadInt16(val, bSignBit); }
  bool ReadUShort(uint16_t& val) { return ReadUInt16(val); }
  bool ReadInt(int32_t& val, bool bSignBit) { return ReadInt32(val, bSignBit); }
  bool ReadUInt(uint32_t& val) { return ReadUInt32(val); }
  float ReadSingle() { return ReadFloat(); }

  void ReadBytes(std::span<uint8_t> bytes);
  bool SkipBytes(int iLen);
  uint8_t GetByte(int iPos) const;
  int GetReadPos() const { return iReadPos; }
  int GetReadFrom() const { return iReadPosFrom; }
  int GetDataLeft() const { return static_cast<int>(buffer.size()) - iReadPos; }
  Source GetBuffer() const { return buffer; }

 private:
  template <class T, class... How>
  T Given(bool (BinByteBufReader::*read)(T&, How...), How... how) {
    T val{};
    PBBase::PBAssert::AssertTrue((this->*read)(val, how...));
    return val;
  }
  // Moves the position behind what was read and reports the value. A count below 1 means failure.
  template <class T>
  bool Took(int count, const char* tag, const char* format, const T& val, bool bSignBit = false);
  template <class T>
  int Plain(T& val) const;
  int PlainFloat(float& val) const;
  template <class T>
  bool ReadWhole(const char* tag, const char* format, T& val, bool bSignBit = false);

  Source buffer;  // up to the last byte to read
  int iReadPos = 0, iReadPosFrom = 0;
};

class BinByteBufWriter : public BinByteBuf {
 public:
  using Source = PBBase::CPBBase::Source;
  using Target = PBBase::CPBBase::Target;

  BinByteBufWriter() : bufferAlloc(64) {}
  // Writes into the caller's buffer from now on, which is cleared up to `iBufSizeNew` and does not grow. Numbers, texts
  // and blobs ask for 16 bytes more than they may need, so they fail near its end.
  void Init(Target byBuf, int iWritePosFromRaw, int iBufSizeNew);

  bool WriteByte(uint8_t val);
  bool WriteSByte(int8_t val);
  bool WriteBool(bool val) { return WriteByte(val ? 1 : 0); }
  bool WriteInt16(int16_t val, bool bSignBit);
  bool WriteUInt16(uint16_t val);
  bool WriteInt32(int32_t val, bool bSignBit);
  bool WriteUInt32(uint32_t val);
  bool WriteInt64(int64_t val, bool bSignBit);
  bool WriteUInt64(uint64_t val);
  bool WriteFloat(float val);
  bool WriteFloat1000(float val) { return WriteFloatAsInt(val, 1000); }
  bool WriteFloat100(float val) { return WriteFloatAsInt(val, 100); }
  bool WriteFloat10(float val) { return WriteFloatAsInt(val, 10); }
  // Writes thousandths; `iRate` is ignored.
  bool WriteFloatAsInt(float val, int iRate);
  bool WriteCoord(float val);
  bool WritePath(float val, int iArrayIdx);
  // A count and the elements.
  bool WritePath(std::span<const float> pos_arr);
  bool WriteString(std::string_view val);
  bool WriteBlob(Source bytes);
  bool WriteBytes(Source bytes, int iLen, int iOffsetBegin);
  // Chooses the form by the type in `obj`: bool, whole number, float or text.
  bool WriteObj(const std::any& obj, bool bSignBit = false);
  // These write their plain width in both modes.
  bool nonPBCWriteUShort(uint16_t val);
  bool nonPBCWriteUInt(uint32_t val);
  bool nonpbc_WriteFloat(float val);

  // ---- other names ----
  bool WriteShort(int16_t val) { return WriteInt16(val, false); }
  bool WriteUShort(uint16_t val) { return WriteUInt16(val); }
  bool WriteInt(int32_t val) { return WriteInt32(val, false); }
  bool WriteUInt(uint32_t val) { return WriteUInt32(val); }

  // Reads and changes what was written before, in its plain width. The position stays.
  uint8_t GetByte(int iPos) const;
  uint16_t GetUInt16(int iPos) const;
  void SetByte(int iPos, uint8_t by);
  void SetUInt16(int iPos, uint16_t val);
  void SetUInt32(int iPos, uint32_t val);
  void nonPBCSetShort(int iPos, int16_t val) { SetUInt16(iPos, static_cast<uint16_t>(val)); }
  void nonPBCSetUShort(int iPos, uint16_t val) { SetUInt16(iPos, val); }

  // The whole buffer, including parts that were never written.
  Source GetBuffer() const { return isUsers ? Source(pbBufUser) : Source(bufferAlloc); }
  int GetLength() const { return iWritePos - iWritePosFrom; }
  int GetWritePos() const { return iWritePos; }
  int GetWriteFrom() const { return iWritePosFrom; }
  int GetBufLeft() const;

 private:
  Target Buffer() { return isUsers ? pbBufUser : Target(bufferAlloc); }
  bool ReAllocBuf(size_t iNewSize);
  // Makes room, lets `form` write, and passes over what it has written.
  template <class Form>
  bool Write(size_t reserve, Form form);
  template <class T>
  bool WritePlain(T val, size_t reserve);
  template <class T>
  bool WriteWhole(T val, bool bSignBit);
  template <class T>
  void SetPlain(int iPos, T val);
  template <class... Args>
  void Tell(const char* tag, const char* format, const Args&... args) const {
    Trace(tag, format, GetLength(), args...);
  }

  std::vector<uint8_t> bufferAlloc;
  Target pbBufUser;
  bool isUsers = false;
  int iWritePos = 0, iWritePosFrom = 0;
};
