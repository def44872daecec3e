// Describes tagged messages. A message class describes itself once, as a type whose fields have the names given here,
// and with a static operation "GetPBMsgInfo" that returns this description:
//
//   struct Greeting : PBBase::IPBData {
//     int32_t from = 0;
//     std::optional<std::string> text;  // none: absent
//     static std::shared_ptr<PBBase::CPBMessageInfo> GetPBMsgInfo();
//   };
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/Types.h"

namespace PBBase {

enum PBMSG_DATATYPE {
  PBDT_NONE = 0,
  PBDT_INT8 = 10,
  PBDT_INT16,
  PBDT_INT32,
  PBDT_INT64,
  PBDT_UINT8,
  PBDT_UINT16,
  PBDT_UINT32,
  PBDT_BOOL,
  PBDT_FLOAT,
  PBDT_UINT64,
  PBDT_STRING,
  PBDT_MESSAGE,
  PBDT_COORD,
  PBDT_PATH,  // lists and maps only
  PBDT_FLOAT1000,
  PBDT_FLOAT100,
  PBDT_FLOAT10,
  PBDT_BLOB,
};

struct CPBMessageInfo;

struct CPBFieldInfo {
  int fld_id = 0;  // 1 to 255
  std::string strFldName;
  bool bRepeat = false;                         // a list of values
  bool bOptional = false;                       // may be absent
  const CPBMessageInfo* pMsgInfoRef = nullptr;  // of PBDT_MESSAGE; may be the message itself
  int iDataType = PBDT_NONE;
  bool bIsIntHash = false;  // a map with whole numbers as keys; goes before bRepeat
  bool bSignBitTransferSole = false;
};

struct CPBMessageInfo {
  using FieldPtr = std::shared_ptr<const CPBFieldInfo>;

  std::string strMsgName, strPkgName;
  const engine::TypeInfo* tpCreateMsg = nullptr;  // exactly this class
  std::map<std::string, FieldPtr> MapName2FldInfo;
  std::map<int, FieldPtr> RequiredFlds, MapID2FldInfo;
  std::vector<FieldPtr> vecFieldInfo;
  int fld_id_max = 0;

  // Replaces an earlier field with the same id or name.
  void AddFldInfo(CPBFieldInfo fldInfo);
  void AddFldInfoFinished() {}  // called behind the last field
  const CPBFieldInfo* GetFldInfoById(uint32_t id) const;
  int GetMaxFieldId() const { return fld_id_max; }

  // The description that a class gives of itself. Throws when it gives none; the result is none when it gives something
  // else.
  static std::shared_ptr<CPBMessageInfo> Of(const engine::TypeInfo& messageClass);
};

// The base of message classes.
struct IPBData {
  virtual ~IPBData() = default;
};

}  // namespace PBBase
