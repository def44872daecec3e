/*
 * Fills the tables that describe a message class and gets such a description from the class
 * itself. One shared constant object per field stands in the list and in the maps, so lookups by
 * id and by name lead to the same field.
 */
#include "net/PBMessage.h"

#include "net/PBBase.h"

namespace PBBase {

void CPBMessageInfo::AddFldInfo(CPBFieldInfo fldInfo) {
  PBAssert::AssertTrue(fldInfo.fld_id > 0 && fldInfo.fld_id < 256);
  auto field = std::make_shared<const CPBFieldInfo>(std::move(fldInfo));
  vecFieldInfo.push_back(field);
  if (!field->bOptional) RequiredFlds[field->fld_id] = field;
  fld_id_max = std::max(fld_id_max, field->fld_id);
  MapID2FldInfo[field->fld_id] = field;
  MapName2FldInfo[field->strFldName] = field;
}

const CPBFieldInfo* CPBMessageInfo::GetFldInfoById(uint32_t id) const {
  auto found = MapID2FldInfo.find(static_cast<int>(id));
  return found == MapID2FldInfo.end() ? nullptr : found->second.get();
}

std::shared_ptr<CPBMessageInfo> CPBMessageInfo::Of(const engine::TypeInfo& messageClass) {
  engine::Value info = engine::CallOn(messageClass, nullptr, "GetPBMsgInfo", {});
  auto* record = info.If<engine::Record>();
  // The static cast below checks nothing, so the record's exact type is compared first.
  if (!record || record->type != &engine::TypeOf<CPBMessageInfo>()) return nullptr;
  return std::static_pointer_cast<CPBMessageInfo>(record->data);
}

static const engine::Description kMessageTypes([] {
  engine::Describe<CPBMessageInfo>("PBBase.CPBMessageInfo");
  engine::Describe<IPBData>("PBBase.IPBData");
});

}  // namespace PBBase
