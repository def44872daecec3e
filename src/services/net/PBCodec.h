// Turns tagged messages into bytes and back. A message is a table: the highest field id, one presence bit for each id
// from 0 on, then for each present field two bytes of length and its value. The length lets a reader pass over fields
// that only a newer writer knows.
//
// `strErr` says what is wrong with a message. Damaged data and values of the wrong type may also throw.
#pragma once

#include <span>
#include <string>

#include "net/BinByteBuf.h"
#include "net/PBMessage.h"

namespace PBBase {

// Writes to the standard output.
struct PBLoggerConsole : IPBLogger {
  // With this, `strTableTxt` gets the message as text: {a=-3,b='abc',c={1,300}}
  static inline bool g_bDumpTableTxt = false;
  static PBLoggerConsole g_PBLoggerConsole;  // for CPBBase::g_pIPBLogger, which has none at first
  void WriteLog(const std::string& strLev, const std::string& tag, const std::string& strTxt) override;
};

// Gets an encoder's or decoder's warnings, which are otherwise written to the standard output.
struct IPBDbgOutput {
  virtual ~IPBDbgOutput() = default;
  virtual void PrintEncodeWarning(const CPBMessageInfo& info, const CPBFieldInfo& field, const std::string& strErr) = 0;
  virtual void PrintDecodeWarning(const CPBMessageInfo& info, const CPBFieldInfo& field, const std::string& strErr) = 0;
};

}  // namespace PBBase

namespace PBEncode {

struct CPBEncode {
  using MessageInfo = std::shared_ptr<PBBase::CPBMessageInfo>;
  using Message = std::shared_ptr<PBBase::IPBData>;

  // Appends to the writer's content. After a failure, what was written so far stays.
  bool Encode(const MessageInfo& pMsgInfo, const Message& obj, std::string& strErr, std::string& strTableTxt,
              BinByteBufWriter& bw);
  // If the op code is unknown, it is registered with the description of the message's class.
  bool Encode(int lua_code, const Message& obj, std::string& strErr, std::string& strTableTxt, BinByteBufWriter& bw);

  PBBase::IPBDbgOutput* pIPBDbgOutput = nullptr;
  void PrintEncodeWarning(const PBBase::CPBMessageInfo& info, const PBBase::CPBFieldInfo& field,
                          const std::string& strErr) const;
};

}  // namespace PBEncode

namespace PBDecode {

class CPBDecode {
 public:
  using MessageInfo = std::shared_ptr<PBBase::CPBMessageInfo>;
  using Message = std::shared_ptr<PBBase::IPBData>;

  // Reads from `iCurrentBufPos`, which it moves on. The message must end exactly at `iDataAvailable`. None after a
  // failure.
  Message Decode(const MessageInfo& pMsgInfo, int& iCurrentBufPos, std::string& strErr, std::string& strTableTxt,
                 std::span<const uint8_t> pbBuf, int iDataAvailable);
  Message Decode(int lua_code, int& iCurrentBufPos, std::string& strErr, std::string& strTableTxt,
                 std::span<const uint8_t> pbBuf, int iDataAvailable);

  PBBase::IPBDbgOutput* pIPBDbgOutput = nullptr;
  void PrintDecodeWarning(const PBBase::CPBMessageInfo& info, const PBBase::CPBFieldInfo& field,
                          const std::string& strErr) const;

 private:
  BinByteBufReader m_br;
};

}  // namespace PBDecode
