// The lowest layer of tagged messages: how single values are stored in bytes. Numbers are varints of seven bits a byte,
// low ones first; texts and blobs begin with their length; fractions are stored as scaled whole numbers. BinByteBuf.h
// reads and writes these forms, and PBCodec.h uses BinByteBuf.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace PBBase {

struct CPBMessageInfo;

// A failed assertion throws. Others look for its text.
struct PBAssert {
  static void AssertTrue(bool exp);
  static void AssertTrue(bool exp, const std::string& msg);
};

struct IPBLogger {
  virtual ~IPBLogger() = default;
  virtual void WriteLog(const std::string& strLev, const std::string& tag, const std::string& strTxt) = 0;
};

enum class ePB_SIGN_BIT_TRANSFER_METHOD {
  PB_NEGATIVE_BIT_TRANSFER_FIRST_BYTE,  // in bit 6 of the first byte
  PB_NEGATIVE_BIT_TRANSFER_0_BIT,       // in bit 0 of the number
};

// Kinds of field ids. The tables of PBCodec.h do without them.
enum PROTOBUF_WIRETYPE {
  PBVT_VARINT = 0,
  PBC_FLD_ID_SPECIAL_END = 1,
  PBC_FLD_ID_SPECIAL_BEGIN = 1,
  PBVT_STRING = 2,
  PBVT_ENDGROUP = 4
};

struct CPBBase {
  using Source = std::span<const uint8_t>;
  using Target = std::span<uint8_t>;

  // ---- settings, for the whole process ----
  static inline int PB_MAX_STRING_LEN = 0x1000000;  // in bytes
  static inline int PB_COORD_RATE = 10;
  static inline bool PB_ENABLE_COORD_PATH_TRANSFER_OPT = true;  // off: coordinates travel as floats
  static inline bool PB_FLOAT_TRANS_AS_INT = false;
  static inline auto PB_SIGN_BIT_TRANSFER_METHOD = ePB_SIGN_BIT_TRANSFER_METHOD::PB_NEGATIVE_BIT_TRANSFER_0_BIT;
  static inline bool PB_SIGN_BIT_ALWARYS_TRANSFER_SOLE = false;  // for every signed field, not only those that ask
  static inline bool PBDBG_ENABLE_TRACE_ENC_DEC_FIELD = true;
  static inline IPBLogger* g_pIPBLogger = nullptr;

  // ---- forms ----
  // Each function works at the given index and gives the number of bytes it used. The result is below 1 when the bytes
  // do not suffice or are invalid; bytes written so far stay.
  static int pbc_encode32(uint32_t number, Target buffer, int iWritePos);
  static int pbc_encode64(uint64_t number, Target buffer, int iWritePos);
  static int pbc_encode32_ex(int32_t number, Target buffer, int iWritePos, bool bSingBitNeeded);
  static int pbc_encode64_ex(int64_t number, Target buffer, int iWritePos, bool bSingBitNeeded);
  static int pbc_encode_i64_with_sign_bit(int64_t magnitude, bool bNeg, Target buffer, int iWritePos);
  static int pbc_decode_int64(Source buffer, int iReadPos, int64_t& i64Val, bool bSignBitNeeded);
  static int pbc_decode_i64_no_sign_bit(Source buffer, int iReadPos, int64_t& i64Val) {
    return pbc_decode_int64(buffer, iReadPos, i64Val, false);
  }
  static int pbc_decode_i64_with_sign_bit(Source buffer, int iReadPos, int64_t& i64Val) {
    return pbc_decode_int64(buffer, iReadPos, i64Val, true);
  }
  // Gives a number without a sign bit in two halves.
  static int pbc_decode_internal(Source buffer, int iReadPos, uint32_t& iLow, uint32_t& iHi);

  static int pbc_encode_float(float val, Target buffer, int iWritePos);
  static int pbc_decode_float(Source buffer, int iReadPos, float& val);
  // Thousandths.
  static int pbc_encode_float1000(float val, Target buffer, int iWritePos);
  static int pbc_decode_float1000(Source buffer, int iReadPos, float& val);
  static int pbc_encode_coord(float val, Target buffer, int iWritePos);
  static int pbc_decode_coord(Source buffer, int iReadPos, float& val);
  // Element `iArrayIdx`, from 1, of x1, y1, x2, y2, ...: the first two as they are, the others as what has changed.
  static int pbc_encode_path(float fCoord, int iArrayIdx, Target buffer, int iWritePos, int& iLastX, int& iLastY);
  static int pbc_decode_path(Source buffer, int iReadPos, int iArrayIdx, float& val, int& iLastX, int& iLastY);

  static int pbc_encode_blob(Source bytes, Target buffer, int iWritePos);
  static int pbc_decode_blob(Source buffer, int iReadPos, std::vector<uint8_t>& bytes);
  static int pbc_encode_string(std::string_view text, Target buffer, int iWritePos);
  // Invalid UTF-8 becomes U+FFFD.
  static int pbc_decode_string(Source buffer, int iReadPos, std::string& text);

  static int ENCODE_FLD_ID(int iID) { return iID << 1; }
  static int DECODE_REAL_FLD_ID(int iID) { return iID >> 1; }

  // "3,14,200"
  static std::string Bin2Txt(Source buf, int iFromIndex, int iCount);

  // ---- message types by op code ----
  using Registry = std::map<int, std::shared_ptr<CPBMessageInfo>>;
  static inline Registry MapID2PBMsgInfo_All, MapID2PBMsgInfo_S2C, MapID2PBMsgInfo_C2S;
  static void RegisterPBMsg(int iOpCode, std::shared_ptr<CPBMessageInfo> pPBMsgInfo, bool bC2S);
  // True when the id is known, even if it was registered without a description.
  static bool GetPBMsgInfo(int iOpCode, std::shared_ptr<CPBMessageInfo>& pMsgInfo);
};

}  // namespace PBBase
