/*
 * Turns message objects into bytes and back, guided by the field descriptions in CPBMessageInfo. A
 * table is a byte with the highest field id, a mask with a bit for each field present, and those
 * fields by rising id, each after a two-byte length. Encoding and Decoding mirror each other:
 * Table goes through the fields, Array and IntHash hand their items to Single, and Single uses a
 * row of kForms or returns to Table for an inner message. CPBEncode and CPBDecode find the
 * description and start the walk. Many failures end as text in strErr, but some mismatches throw.
 */
#include "net/PBCodec.h"

#include <bitset>
#include <iostream>
#include <set>

#include "engine/Bytes.h"

using namespace engine;
using namespace PBBase;

using Writer = BinByteBufWriter;
using Reader = BinByteBufReader;

PBLoggerConsole PBLoggerConsole::g_PBLoggerConsole;

void PBLoggerConsole::WriteLog(const std::string& strLev, const std::string& tag, const std::string& strTxt) {
  std::cout << "[" + strLev + "] " + tag + " " + strTxt + "\n";
}

namespace {

constexpr int kMostLevels = 100;  // of tables inside tables; also ends those that hold themselves

// ---- values by type ----

// The value as this type; throws unless it is a number and fits.
template <PlainNumber T>
T Exactly(const Value& value) {
  if (!value.IsNumber()) ThrowMismatch(ValueTraits<T>::Name(), value);
  // Floating types skip the test for exactness below, so a number may be rounded to a float.
  if constexpr (std::is_floating_point_v<T>) return value.To<T>();
  int64_t whole = *IntegerIn(value);
  // The cast there and back finds numbers out of range: 300 as uint8_t becomes 44. The comparison
  // as double finds fractions such as 2.5. For 64-bit types the first test holds for any number.
  if (static_cast<int64_t>(static_cast<T>(whole)) != whole || static_cast<double>(whole) != *NumberIn(value))
    ThrowMismatch(ValueTraits<T>::Name(), value);
  return static_cast<T>(whole);
}

// The signature of the writer's method selects the overload. Each overload takes the sign bit and
// the array index, even if unused, so that Write can call them all alike.
template <PlainNumber T>
bool WriteBy(Writer& bw, bool (Writer::*write)(T), const Value& value, bool, int) {
  return (bw.*write)(Exactly<T>(value));
}
template <PlainNumber T>
bool WriteBy(Writer& bw, bool (Writer::*write)(T, bool), const Value& value, bool bSignBit, int) {
  return (bw.*write)(Exactly<T>(value), bSignBit);
}
bool WriteBy(Writer& bw, bool (Writer::*write)(float, int), const Value& value, bool, int iArrayIdx) {
  return (bw.*write)(Exactly<float>(value), iArrayIdx);
}
// For a method that takes a bool, this plain function wins over the template above.
bool WriteBy(Writer& bw, bool (Writer::*write)(bool), const Value& value, bool, int) {
  return (bw.*write)(value.To<bool>());
}
// The text is used without a test, so the value must be one. Encoding::Single makes sure of that
// through the `kind` of the row in kForms.
bool WriteBy(Writer& bw, bool (Writer::*write)(std::string_view), const Value& value, bool, int) {
  return (bw.*write)(*value.If<std::string>());
}
bool WriteBy(Writer& bw, bool (Writer::*write)(Writer::Source), const Value& value, bool, int) {
  return (bw.*write)(AsBytes(*value.If<std::string>()));
}
// Makes a plain function out of a method of the writer, with the one signature that
// ValueForm::write can hold.
template <auto write>
bool Write(Writer& bw, const Value& value, bool bSignBit, int iArrayIdx) {
  return WriteBy(bw, write, value, bSignBit, iArrayIdx);
}

// The three Read templates differ in the type of their method parameter, so naming a method of the
// reader selects the right one. `value` is set even when the read fails; the caller must look at
// the result first.
template <class T, bool (Reader::*read)(T&)>
bool Read(Reader& br, Value& value, bool, int) {
  T found{};
  bool ok = (br.*read)(found);
  value = ValueTraits<T>::To(found);
  return ok;
}
template <class T, bool (Reader::*read)(T&, bool)>
bool Read(Reader& br, Value& value, bool bSignBit, int) {
  T found{};
  bool ok = (br.*read)(found, bSignBit);
  value = found;
  return ok;
}
template <class T, bool (Reader::*read)(T&, int)>
bool Read(Reader& br, Value& value, bool, int iArrayIdx) {
  T found{};
  bool ok = (br.*read)(found, iArrayIdx);
  value = found;
  return ok;
}

// An `auto` template parameter cannot choose among overloads, so the cast names the signature that
// takes the array index.
constexpr auto kWritePath = static_cast<bool (Writer::*)(float, int)>(&Writer::WritePath);

// How one data type is written and read. Without a `kindError`, the kind is not tested beforehand:
// a value that is no number then makes Exactly throw, while a wrong bool, string or blob ends as
// an error text.
struct ValueForm {
  int type;
  bool (*write)(Writer& bw, const Value& value, bool bSignBit, int iArrayIdx);
  const char* writeError;
  bool (*read)(Reader& br, Value& value, bool bSignBit, int iArrayIdx);
  const char* readName;
  Value::Kind kind = Value::Kind::Number;  // of anything else the value must be, on pain of this error
  const char* kindError = nullptr;
};

// One row for each type that Single handles itself; rows are found by `type`, so their order is
// free. PBDT_MESSAGE has none, because both Single methods pass it to Table before they look here.
const ValueForm kForms[] = {
    {PBDT_INT8, &Write<&Writer::WriteSByte>, "PBEncode_Field error.int8 failed to write field data.",
     &Read<int8_t, &Reader::ReadSByte>, "int8"},
    {PBDT_INT16, &Write<&Writer::WriteInt16>, "PBEncode_Field error.int8 failed to write field data.",
     &Read<int16_t, &Reader::ReadInt16>, "int16"},
    {PBDT_INT32, &Write<&Writer::WriteInt32>, "PBEncode_Field error.int8 failed to write field data.",
     &Read<int32_t, &Reader::ReadInt32>, "int32"},
    {PBDT_INT64, &Write<&Writer::WriteInt64>, "PBEncode value error.PBDT_INT64 failed to write field data.",
     &Read<int64_t, &Reader::ReadInt64>, "int64"},
    {PBDT_UINT8, &Write<&Writer::WriteByte>, "PBEncode value error.PBDT_UINT8 failed to write field data.",
     &Read<uint8_t, &Reader::ReadByte>, "byte"},
    {PBDT_UINT16, &Write<&Writer::WriteUInt16>, "PBEncode value error.PBDT_UINT16 failed to write field data.",
     &Read<uint16_t, &Reader::ReadUInt16>, "uint16"},
    {PBDT_UINT32, &Write<&Writer::WriteUInt32>, "PBEncode value error.PBDT_UINT32 failed to write field data.",
     &Read<uint32_t, &Reader::ReadUInt32>, "uint32"},
    {PBDT_BOOL, &Write<&Writer::WriteBool>, "PBEncode_Field error.PBDT_BOOL failed to write field data.",
     &Read<bool, &Reader::ReadBool>, "bool", Value::Kind::Bool, "PBEncode_Field error.PBDT_BOOL bool wanted."},
    {PBDT_FLOAT, &Write<&Writer::WriteFloat>, "PBEncode value error.float failed to write field data.",
     &Read<float, &Reader::ReadFloat>, "float"},
    {PBDT_UINT64, &Write<&Writer::WriteUInt64>, "PBEncode_Field error.PBDT_UINT64 failed to write field data.",
     &Read<uint64_t, &Reader::ReadUInt64>, "uint64"},
    {PBDT_STRING, &Write<&Writer::WriteString>, "PBEncode Value error.failed to write string.",
     &Read<std::string, &Reader::ReadString>, "PBDT_STRING", Value::Kind::Text, "PBEncode Value error.string wanted."},
    {PBDT_COORD, &Write<&Writer::WriteCoord>, "PBEncode value error.coord failed to write field data.",
     &Read<float, &Reader::ReadCoord>, "coord."},
    {PBDT_PATH, &Write<kWritePath>, "PBEncode value error.path failed to write field data.",
     &Read<float, &Reader::ReadPath>, "path"},
    {PBDT_FLOAT1000, &Write<&Writer::WriteFloat1000>, "PBEncode value error.float1000 failed to write field data.",
     &Read<float, &Reader::ReadFloat1000>, "float1000"},
    {PBDT_FLOAT100, &Write<&Writer::WriteFloat100>, "PBEncode value error.float100 failed to write field data.",
     &Read<float, &Reader::ReadFloat100>, "float100"},
    {PBDT_FLOAT10, &Write<&Writer::WriteFloat10>, "PBEncode value error.float10 failed to write field data.",
     &Read<float, &Reader::ReadFloat10>, "float10"},
    {PBDT_BLOB, &Write<&Writer::WriteBlob>, "PBEncode Value error.failed to write blob.",
     &Read<Bytes, &Reader::ReadBlob>, "PBDT_BLOB", Value::Kind::Text, "PBEncode Value error.blob wanted."},
};

// Null means an unknown type, which both callers report as an error.
const ValueForm* FormOf(int type) {
  for (const ValueForm& form : kForms)
    if (form.type == type) return &form;
  return nullptr;
}

// ---- what both directions share ----

class Walk {
 protected:
  // One object serves a whole message with its inner tables, so the texts are cleared once, at the
  // start. Without dumping, `strTableTxt` keeps what the caller had in it.
  Walk(std::string& strErr, std::string& strTableTxt) : strErr_(strErr), strTableTxt_(strTableTxt) {
    strErr_.clear();
    if (PBLoggerConsole::g_bDumpTableTxt) strTableTxt_.clear();
  }

  template <class... Args>
  void SetError(const char* text, const Args&... args) {
    strErr_ = Format(text, args...);
  }
  // For the text of the message.
  template <class... Args>
  void Tell(const char* text, const Args&... args) {
    // Text without arguments bypasses Format, since a lone "{" or "}" is meant literally here and
    // Format uses braces for its placeholders. After a failure, the text ends where the walk
    // stopped.
    if (PBLoggerConsole::g_bDumpTableTxt) strTableTxt_ += sizeof...(Args) == 0 ? text : Format(text, args...);
  }
  void TellValue(int type, const Value& value) {
    if (!PBLoggerConsole::g_bDumpTableTxt) return;
    // The bytes of a blob are left out, and a fixed word marks their place.
    if (type == PBDT_BLOB) return Tell("'BLOB!!!'");
    Tell(type == PBDT_STRING ? "'{0}'" : "{0}", type == PBDT_BOOL ? (value == Value(true) ? "true" : "false") : value);
  }
  static void Trace(const char* tag, const char* text, const CPBMessageInfo& info, const CPBFieldInfo& field,
                    int position) {
    // Tracing needs both the switch and a logger, and does not depend on g_bDumpTableTxt.
    if (CPBBase::PBDBG_ENABLE_TRACE_ENC_DEC_FIELD && CPBBase::g_pIPBLogger)
      CPBBase::g_pIPBLogger->WriteLog("INFO", tag, Format(text, info.strMsgName, field.strFldName, position));
  }
  // Writer and reader must get the same answer here. With the sign in bit 0, a 5 written with a
  // sign bit is stored as 10, and would be read as 10 without one.
  static bool HasSignBit(const CPBFieldInfo& field) {
    return CPBBase::PB_SIGN_BIT_ALWARYS_TRANSFER_SOLE || field.bSignBitTransferSole;
  }

  // A message field without a description of its inner message throws.
  static const CPBMessageInfo& InnerOf(const CPBFieldInfo& field) {
    PBAssert::AssertTrue(field.pMsgInfoRef != nullptr);
    return *field.pMsgInfoRef;
  }

  // Raised on entry to a table and lowered on success. A failure leaves it raised, which does no
  // harm, as it ends the whole walk and the next message gets a new object.
  int levels_ = 0;

 private:
  std::string &strErr_, &strTableTxt_;
};

// ---- encoding ----

class Encoding : Walk {
 public:
  Encoding(Writer& bw, std::string& strErr, std::string& strTableTxt) : Walk(strErr, strTableTxt), bw_(bw) {}

  // Gives false, so that a caller can report an error and leave in one statement.
  template <class... Args>
  bool Fail(const char* text, const Args&... args) {
    return SetError(text, args...), false;
  }

  // Writes a table at the current position. After a failure, the bytes written so far remain in
  // the writer, so its content must not be used as a message.
  bool Table(const Value& obj, const CPBMessageInfo& info) {
    const std::string& name = info.strMsgName;
    if (++levels_ > kMostLevels) return Fail("Encode error.too many levels.msg:{0}.", name);
    // The id has to fit the single byte written next.
    if (info.fld_id_max > 255) return Fail("decoding table error.fieldIdMax must not greater than 255.msg:{0}.", name);
    if (!bw_.WriteByte(static_cast<uint8_t>(info.fld_id_max)))
      return Fail("Enncode_Table error.failed to write MaxFieldId.type_name:{0}.", name);
    const TypeInfo* type = nullptr;
    SelfOf(obj, type);
    // The description belongs to one class, and an object of another is refused before its fields
    // are looked up by name.
    if (type != info.tpCreateMsg) return Fail("Encode error.type_name:{0}!={1} msg:{2}.", name, type->Name(), name);
    // Bit 0 belongs to id 0, hence the extra 1: a highest id of 9 needs 9 / 8 + 1 = 2 bytes. The
    // position is kept because the bits are set later, as the fields turn up.
    int maskSize = info.fld_id_max / 8 + 1, mask = bw_.GetWritePos();
    if (bw_.GetBufLeft() < maskSize)
      return Fail("Enncode_Table error.failed to write field cnt.type_name:{0} msg:{1}.", name, name);
    for (int i = 0; i < maskSize; ++i) bw_.WriteByte(0);
    Tell("{");
    const char* comma = "";
    // Decoding::Table expects the fields by rising id, so they must be written in that order.
    for (const auto& [id, field] : info.MapID2FldInfo) {
      Value value = GetField(obj, field->strFldName);
      if (value.IsNone()) {
        // A missing optional field writes nothing, and its zero bit in the mask tells the reader
        // so.
        if (field->bOptional) continue;
        return Fail("field {0}.{1} required!", name, field->strFldName);
      }
      // Id 10 sets bit 2 of the second mask byte.
      bw_.SetByte(mask + id / 8, static_cast<uint8_t>(bw_.GetByte(mask + id / 8) | 1 << id % 8));
      // The first field gets an empty string and the later ones a comma.
      Tell("{0}{1}=", std::exchange(comma, ","), field->strFldName);
      if (!Counted(value, info, *field)) return false;
    }
    Tell("}");
    --levels_;
    return true;
  }

 private:
  // A field after its length.
  bool Counted(const Value& value, const CPBMessageInfo& info, const CPBFieldInfo& field) {
    int length = bw_.GetWritePos();
    // The length is not known yet, so two zero bytes hold its place until the value has been
    // written.
    if (!bw_.nonPBCWriteUShort(0))
      return Fail("PBEncode_Table nonPBCWriteUShort failed.field {0}.{1}!", info.strMsgName, field.strFldName);
    Trace("PBEncode", "PBEncode_Field {0}.{1} iCurrentBufPos:{2}", info, field, bw_.GetLength());
    // A field marked as both hash and repeated is a hash; Decoding::Field tests in the same order.
    // Index 0 stands for a value outside an array.
    bool ok = field.bIsIntHash ? IntHash(value, info, field)
              : field.bRepeat  ? Array(value, info, field)
                               : Single(value, info, field, 0);
    if (!ok) return false;
    // The two length bytes do not count themselves: a length at 10 and a value that ends at 15
    // give 15 - 10 - 2 = 3.
    int size = bw_.GetWritePos() - length - 2;
    // The length has 16 bits, so a field, with all its elements or inner tables, takes at most
    // 65535 bytes.
    if (size > 0xffff) return Fail("PBEncode_Table iFieldLen:%d cant greater than 1024*1024*1.field %s.%s!");
    bw_.SetUInt16(length, static_cast<uint16_t>(size));
    return true;
  }

  bool Single(const Value& value, const CPBMessageInfo& info, const CPBFieldInfo& field, int iArrayIdx) {
    if (field.iDataType == PBDT_MESSAGE) return Table(value, InnerOf(field));
    auto fail = [&](const char* text) {
      return Fail("{0}type_name:{1}!={2} field:{1}.{3}.", text, info.strMsgName, value.KindName(), field.strFldName);
    };
    const ValueForm* form = FormOf(field.iDataType);
    if (!form)
      return Fail("error on decoding array.invalid field type:{0}.msg:{1} field:{2}.", field.iDataType, info.strMsgName,
                  field.strFldName);
    // This must come before the write, which takes the text out of the value without a test.
    if (form->kindError && !value.Is(form->kind)) return fail(form->kindError);
    if (!form->write(bw_, value, HasSignBit(field), iArrayIdx)) return fail(form->writeError);
    TellValue(field.iDataType, value);
    return true;
  }

  // Writes the count and then the elements, without a length for each. An empty list is still a
  // present field, with count 0, and comes back as an empty list.
  bool Array(const Value& value, const CPBMessageInfo& info, const CPBFieldInfo& field) {
    auto* list = value.If<std::shared_ptr<List>>();
    if (!list)
      return Fail("PBEncode_Array error.table needed.type_name:{0} field:{0}.{1}.", info.strMsgName, field.strFldName);
    int count = (*list)->Count();
    if (!bw_.WriteUInt32(static_cast<uint32_t>(count)))
      return Fail("PBEncode_Array error.failed to write cnt.type_name:{0}!={1} field:{0}.{2}.", info.strMsgName,
                  value.KindName(), field.strFldName);
    Tell("{");
    for (int i = 0; i < count; ++i) {
      if (i > 0) Tell(",");
      // Elements count from 1, because pbc_encode_path tells x from y, and the first point from
      // later ones, by that index.
      if (!Single((*list)->Get(i), info, field, i + 1)) return false;
    }
    Tell("}");
    return true;
  }

  // Writes a 16-bit count and then pairs of key and value. At most 32766 entries are accepted.
  bool IntHash(const Value& value, const CPBMessageInfo& info, const CPBFieldInfo& field) {
    auto fail = [&](const char* text) {
      return Fail("PBEncode_IntHash error.{0}.type_name:{1} field:{1}.{2}.", text, info.strMsgName, field.strFldName);
    };
    std::shared_ptr<Map> map = value.ToMap();
    if (!map) return fail("hash table needed");
    const auto& entries = map->entries;
    if (entries.size() >= 32767) return fail("too many items");
    if (!bw_.nonPBCWriteUShort(static_cast<uint16_t>(entries.size()))) return fail("failed to write cnt");
    Tell("{");
    int number = 0;
    for (const auto& [key, item] : entries) {
      if (!key.IsNumber()) return fail("key must be int");
      Tell("{0}[{1}]=", number > 0 ? "," : "", key);
      // The key goes out as 32 unsigned bits: -1 becomes 4294967295, and Decoding::IntHash casts
      // it back to -1.
      if (!bw_.WriteUInt32(static_cast<uint32_t>(Exactly<int64_t>(key))))
        return Fail("PBEncode_IntHash error.failed to write key.type_name:{0}.msg:{0}.", info.strMsgName);
      if (!Single(item, info, field, ++number)) return false;
    }
    Tell("}");
    return true;
  }

  Writer& bw_;
};

// ---- decoding ----

Value MakeMessage(const TypeInfo& type) {
  if (type.constructors.empty()) throw ConversionError(type.Name() + " has no constructor");
  const OperationInfo& make = type.constructors.front();
  return make.call(make, nullptr, {});
}

// After a failure, each function gives none.
class Decoding : Walk {
 public:
  Decoding(Reader& br, std::string& strErr, std::string& strTableTxt) : Walk(strErr, strTableTxt), br_(br) {}

  // Gives an empty value, which the callers take as the sign of failure.
  template <class... Args>
  Value Fail(const char* text, const Args&... args) {
    return SetError(text, args...), Value();
  }

  // Reads what Encoding::Table writes and fills a new object. Optional fields that were not sent
  // keep what the constructor gave them.
  Value Table(const CPBMessageInfo& info) {
    const std::string& name = info.strMsgName;
    if (++levels_ > kMostLevels) return Fail("Decode error.too many levels.msg:{0}.", name);
    uint8_t idMax = 0;
    br_.ReadByte(idMax);
    Tell("{");
    Value obj = MakeMessage(*info.tpCreateMsg);
    int mask = br_.GetReadPos();
    // The mask is skipped but not copied; its bits are looked up at `mask` while the reader moves
    // on through the fields.
    if (!br_.SkipBytes(idMax / 8 + 1)) return Fail("PBDecode_Table error.failed to read field cnt.msg:{0}.", name);
    // Ids come from a single byte, so 256 places cover them.
    std::bitset<256> present;
    const char* comma = "";
    for (int id = 1; id <= idMax; ++id) {
      if (!(br_.GetByte(mask + id / 8) >> id % 8 & 1)) continue;
      present[static_cast<size_t>(id)] = true;
      uint16_t length = 0;
      // The length matters just for fields that the description lacks: it lets the loop step over
      // them and go on. A known field finds its own end.
      br_.nonPBCReadUShort(length);
      const CPBFieldInfo* field = info.GetFldInfoById(static_cast<uint32_t>(id));
      if (!field) {
        if (!br_.SkipBytes(length)) return {};
        continue;
      }
      Tell("{0}{1}=", std::exchange(comma, ","), field->strFldName);
      Value value = Field(info, *field);
      // The inner call has failed, so its error is left as it is.
      if (value.IsNone()) return {};
      SetField(obj, field->strFldName, value);
    }
    // The mask shows what was sent, so it takes the description to find what is missing.
    if (!HasRequired(info, present)) return {};
    Tell("}");
    --levels_;
    return obj;
  }

 private:
  // If several fields are missing, the error names the last one described.
  bool HasRequired(const CPBMessageInfo& info, const std::bitset<256>& present) {
    bool all = true;
    for (const auto& field : info.vecFieldInfo) {
      if (field->bOptional || present[static_cast<size_t>(field->fld_id)]) continue;
      SetError("required field not found:{0}.{1}!", info.strMsgName, field->strFldName);
      all = false;
    }
    return all;
  }

  Value Field(const CPBMessageInfo& info, const CPBFieldInfo& field) {
    // The position is given relative to the start of the message, not of the buffer.
    Trace("PBDecode_", "PBDecode_Field{0}.{1} iCurrentBufPos:{2}", info, field, br_.GetReadPos() - br_.GetReadFrom());
    if (field.bIsIntHash) return IntHash(info, field);
    return field.bRepeat ? Array(info, field) : Single(info, field, 0);
  }

  Value Single(const CPBMessageInfo& info, const CPBFieldInfo& field, int iArrayIdx) {
    if (field.iDataType == PBDT_MESSAGE) return Table(InnerOf(field));
    // Inner messages do not reach this test; Table finds the end of the data itself.
    if (br_.GetDataLeft() == 0)
      return Fail("error on decoding value.PBDecode Value no more data.msg:{0} field:{1}.", info.strMsgName,
                  field.strFldName);
    const ValueForm* form = FormOf(field.iDataType);
    if (!form)
      return Fail("error on decoding value.invalid field type:{0}.field:{1}.{2}.", field.iDataType, info.strMsgName,
                  field.strFldName);
    Value value;
    if (!form->read(br_, value, HasSignBit(field), iArrayIdx))
      return Fail("error on decoding value {0}.field:{1}.{2}.", form->readName, info.strMsgName, field.strFldName);
    TellValue(field.iDataType, value);
    return value;
  }

  // No room is reserved for a count from outside: as each element takes at least a byte, a wrong count stops at the end
  // of the data.
  Value Array(const CPBMessageInfo& info, const CPBFieldInfo& field) {
    uint32_t count = 0;
    if (!br_.ReadUInt32(count))
      return Fail("decoding array error.failed to get element count.field:{0}.{1}.", info.strMsgName, field.strFldName);
    std::vector<Value> items;
    Tell("{");
    for (uint32_t i = 1; i <= count; ++i) {
      if (i > 1) Tell(",");
      // The index starts at 1 as in Encoding::Array, or the elements of a path would be decoded
      // wrongly.
      items.push_back(Single(info, field, static_cast<int>(i)));
      if (items.back().IsNone()) return {};
    }
    Tell("}");
    return Value::ListOf(std::move(items));
  }

  Value IntHash(const CPBMessageInfo& info, const CPBFieldInfo& field) {
    auto map = std::make_shared<Map>();
    // The entries are appended to a sequence that does not notice a repeated key, so the keys are
    // also collected here. A repeated one throws instead of setting the error text.
    std::set<int32_t> keys;
    uint16_t count = 0;
    br_.nonPBCReadUShort(count);
    Tell("{");
    for (int i = 1; i <= count; ++i) {
      uint32_t read = 0;
      if (!br_.ReadUInt32(read))
        return Fail("decoding inthash error.failed to get key.msg:{0} field:{1}.", info.strMsgName, field.strFldName);
      // Restores negative keys: 4294967295 becomes -1.
      auto key = static_cast<int32_t>(read);
      Tell("{0}[{1}]=", i > 1 ? "," : "", key);
      Value value = Single(info, field, i);
      if (value.IsNone()) return {};
      if (!keys.insert(key).second) throw ConversionError(field.strFldName + " has a key twice");
      map->entries.emplace_back(key, std::move(value));
    }
    Tell("}");
    return map;
  }

  Reader& br_;
};

}  // namespace

namespace PBEncode {

// An unknown id is described from the class of the object at its first use and registered for
// later calls. From then on, an object of another class under this id fails in Encoding::Table. A
// null object throws for an unknown id, but gives an error text for a known one.
bool CPBEncode::Encode(int lua_code, const Message& obj, std::string& strErr, std::string& strTableTxt, Writer& bw) {
  MessageInfo info;
  if (!CPBBase::GetPBMsgInfo(lua_code, info)) {
    if (!obj) throw NullReference();
    info = CPBMessageInfo::Of(*TypeBehind(obj.get()));
    CPBBase::RegisterPBMsg(lua_code, info, true);
  }
  return Encode(info, obj, strErr, strTableTxt, bw);
}

bool CPBEncode::Encode(const MessageInfo& pMsgInfo, const Message& obj, std::string& strErr, std::string& strTableTxt,
                       Writer& bw) {
  // Made before the tests for null, because its constructor clears the old error text.
  Encoding encoding(bw, strErr, strTableTxt);
  if (!pMsgInfo) return encoding.Fail("Encode error.pMsgInfo is null.");
  if (!obj) return encoding.Fail("Encode error.obj is null.");
  bw.enableTraceBin(false);
  // Decode sets its reader from the same flag; the two sides must agree for the bytes to be
  // readable.
  bw.SetPBC(PBC::PB_PROTOBUF_ENABLE_PBC);
  return encoding.Table(ValueTraits<Message>::To(obj), *pMsgInfo);
}

// Goes to the debug output if one is set, and to the console otherwise.
void CPBEncode::PrintEncodeWarning(const CPBMessageInfo& info, const CPBFieldInfo& field,
                                   const std::string& strErr) const {
  if (pIPBDbgOutput) return pIPBDbgOutput->PrintEncodeWarning(info, field, strErr);
  std::cout << Format("[EncodeWarning] {0}.field:{1}.{2}.\n", strErr, info.strMsgName, field.strFldName);
}

}  // namespace PBEncode

namespace PBDecode {

// Unlike Encode, this cannot describe an unknown id, since there is no object to take the class
// from. The description is then null, and the call below reports it.
CPBDecode::Message CPBDecode::Decode(int lua_code, int& iCurrentBufPos, std::string& strErr, std::string& strTableTxt,
                                     std::span<const uint8_t> pbBuf, int iDataAvailable) {
  MessageInfo info;
  CPBBase::GetPBMsgInfo(lua_code, info);
  return Decode(info, iCurrentBufPos, strErr, strTableTxt, pbBuf, iDataAvailable);
}

// The reader is a member that each call sets up again, so one CPBDecode must not decode two
// messages at the same time.
CPBDecode::Message CPBDecode::Decode(const MessageInfo& pMsgInfo, int& iCurrentBufPos, std::string& strErr,
                                     std::string& strTableTxt, std::span<const uint8_t> pbBuf, int iDataAvailable) {
  Decoding decoding(m_br, strErr, strTableTxt);
  if (!pMsgInfo) return decoding.Fail("Decode error.pMsgInfo is null.").To<Message>();
  m_br.Init(pbBuf, iDataAvailable, iCurrentBufPos);
  m_br.enableTraceBin(false);
  m_br.SetPBC(PBC::PB_PROTOBUF_ENABLE_PBC);
  Value message = decoding.Table(*pMsgInfo);
  // The caller's position moves on even if the decoding failed, to the place where the reader
  // stopped.
  iCurrentBufPos = m_br.GetReadPos();
  if (int left = m_br.GetDataLeft(); left > 0) {
    // Bytes left over make the whole message fail. The text is appended, so an earlier error that
    // stopped the walk stays in front of it.
    strErr += Format(".error on pbc_decode.type_name:{0}.iLenLeft:{1}!=0.", pMsgInfo->strMsgName, left);
    return nullptr;
  }
  return message.To<Message>();
}

void CPBDecode::PrintDecodeWarning(const CPBMessageInfo& info, const CPBFieldInfo& field,
                                   const std::string& strErr) const {
  if (pIPBDbgOutput) return pIPBDbgOutput->PrintDecodeWarning(info, field, strErr);
  std::cout << Format("[DecodeWarning] {0}.field:{1}.{2}.\n", strErr, info.strMsgName, field.strFldName);
}

}  // namespace PBDecode
