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

  void ReadBytes(std::span<uint8_t> bytes);
  bool SkipBytes(int iLen);
  uint8_t GetByte(int iPos) const;
  int GetReadPos() const { return iReadPos; }
  int GetReadFrom() const { return iReadPosFrom; }
  int GetDataLeft() const { return static_cast<int>(buffer.size()) - iReadPos; }
  Source GetBuffer() const { return buffer; }

 private:
  // Moves the position behind what was read and reports the value. A count below 1 means failure.
  template <class T>
  bool Took(int count, const char* tag, const char* format, const T& val, bool bSignBit = false);
  template <class T>
  int Plain(T& val) const;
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

  // Changes bytes that were written before. The position stays.
  uint8_t GetByte(int iPos) const;
  void SetByte(int iPos, uint8_t by);
  void SetUInt16(int iPos, uint16_t val);
  void SetUInt32(int iPos, uint32_t val);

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
