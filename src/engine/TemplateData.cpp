/*
 * Stores trees of described objects as compact bytes and turns such trees into live objects. The
 * write and read functions mirror each other step by step, so a change to one needs the same
 * change in its partner. Building walks the tree twice: the first pass creates objects and
 * components, the second sets their fields, so that a reference can reach an object anywhere in
 * the tree. The same field setter also fills assets that are stored as plain fields. While bytes
 * are read, damage only marks the reader as failed; the exception comes once, at the end.
 */
#include "engine/TemplateData.h"

#include "engine/Bundle.h"
#include "engine/Console.h"
#include "engine/SceneObject.h"

namespace engine {

namespace {

// Reads from the lowest byte up: 0x52 is R, 0x5a is Z, 0x54 is T and 0x31 is 1.
constexpr uint32_t kMagic = 0x31545a52;  // "RZT1"
// Bounds the recursion of ReadValue and ReadNode, so that nested input cannot exhaust the stack.
// Depth 64 is still read, 65 fails.
constexpr int kDeepest = 64;

// The numbers are part of the stored format, from None as 0 to Asset as 14. A new tag belongs at
// the end; one put in the middle would shift those after it, and existing content would be read as
// other types.
enum class Tag : uint8_t {
  None,
  False,
  True,
  Number,
  Integer,
  Text,
  Vector2,
  Vector3,
  Vector4,
  Quaternion,
  Color,
  List,
  Map,
  Local,
  Asset
};

// Stores the value's memory as it lies, so the layout of T is the format. T must be plain numbers
// without pointers, and a new member in it would make stored content unreadable.
template <class T>
void WriteFloats(ByteWriter& writer, Tag tag, const T& value) {
  writer.Write(static_cast<uint8_t>(tag));
  writer.WriteBytes({reinterpret_cast<const uint8_t*>(&value), sizeof value});
}
template <class T>
Value ReadFloats(ByteReader& reader) {
  T value;
  auto bytes = reader.ReadBytes(sizeof value);
  // A failed read may give fewer bytes than T needs, so nothing is copied then. The value returned
  // in that case means nothing and is dropped when TemplateData::Read finds the reader failed.
  if (reader.Ok()) std::memcpy(&value, bytes.data(), sizeof value);
  return value;
}

void WriteValue(ByteWriter& writer, const Value& value) {
  auto tag = [&](Tag kind) { writer.Write(static_cast<uint8_t>(kind)); };
  if (auto* flag = value.If<bool>()) return tag(*flag ? Tag::True : Tag::False);
  if (auto* number = value.If<double>()) return tag(Tag::Number), writer.Write(*number);
  if (auto* integer = value.If<int64_t>()) return tag(Tag::Integer), writer.Write(*integer);
  if (auto* text = value.If<std::string>()) return tag(Tag::Text), writer.WriteText(*text);
  if (auto* v = value.If<Vector2>()) return WriteFloats(writer, Tag::Vector2, *v);
  if (auto* v = value.If<Vector3>()) return WriteFloats(writer, Tag::Vector3, *v);
  if (auto* v = value.If<Vector4>()) return WriteFloats(writer, Tag::Vector4, *v);
  if (auto* v = value.If<Quaternion>()) return WriteFloats(writer, Tag::Quaternion, *v);
  if (auto* v = value.If<Color>()) return WriteFloats(writer, Tag::Color, *v);
  // References are stored by name, not by what they point to. Builder::Resolve looks them up when
  // the objects are built.
  if (auto* local = ValueTraits<LocalReference>::Find(value)) return tag(Tag::Local), writer.WriteText(local->path);
  if (auto* asset = ValueTraits<AssetReference>::Find(value))
    return tag(Tag::Asset), writer.WriteText(asset->bundle), writer.WriteText(asset->name);
  // An empty list does not enter this branch; it is left to the ToMap test below.
  if (auto* list = value.If<std::shared_ptr<List>>(); list && (*list)->Count() > 0) {
    tag(Tag::List);
    writer.Write<int32_t>((*list)->Count());
    for (int i = 0; i < (*list)->Count(); ++i) WriteValue(writer, (*list)->Get(i));
    return;
  }
  if (auto map = value.ToMap()) {
    tag(Tag::Map);
    writer.Write(static_cast<int32_t>(map->entries.size()));
    for (auto& [key, item] : map->entries) WriteValue(writer, key), WriteValue(writer, item);
    return;
  }
  // A value that matched no kind above would be lost without a trace if it were written as None,
  // so only a truly empty one may pass.
  if (!value.IsNone()) throw ConversionError(std::string("a ") + value.KindName() + " cannot be stored in content");
  tag(Tag::None);
}

// Adds elements one by one instead of reserving room: damaged counts inside each other could fill the memory.
template <class T, class F>
std::vector<T> ReadList(ByteReader& reader, size_t count, F readInto) {
  std::vector<T> list;
  // Stops at the first failure, so a huge count in a short file costs little. The element that
  // failed stays in the list.
  for (; count > 0 && reader.Ok(); --count) readInto(list.emplace_back());
  return list;
}

// Reads what WriteValue wrote. Each list or map adds one to the depth of the values inside it.
Value ReadValue(ByteReader& reader, int depth = 0) {
  if (depth > kDeepest) return reader.Fail(), Value();
  switch (static_cast<Tag>(reader.Read<uint8_t>())) {
    case Tag::None: return {};
    case Tag::False: return false;
    case Tag::True: return true;
    case Tag::Number: return reader.Read<double>();
    case Tag::Integer: return reader.Read<int64_t>();
    case Tag::Text: return reader.ReadText();
    case Tag::Vector2: return ReadFloats<Vector2>(reader);
    case Tag::Vector3: return ReadFloats<Vector3>(reader);
    case Tag::Vector4: return ReadFloats<Vector4>(reader);
    case Tag::Quaternion: return ReadFloats<Quaternion>(reader);
    case Tag::Color: return ReadFloats<Color>(reader);
    case Tag::Local: return ValueTraits<LocalReference>::To({reader.ReadText()});
    case Tag::Asset: {
      std::string bundle = reader.ReadText();
      return ValueTraits<AssetReference>::To({std::move(bundle), reader.ReadText()});
    }
    case Tag::List:
      return Value::ListOf(ReadList<Value>(reader, reader.ReadCount<int32_t>(1),
                                           [&](Value& item) { item = ReadValue(reader, depth + 1); }));
    case Tag::Map: {
      auto map = std::make_shared<Map>();
      for (size_t i = reader.ReadCount<int32_t>(2); i > 0 && reader.Ok(); --i) {
        // The key is read in a statement of its own, because C++ does not fix the order in which
        // the arguments of a call are evaluated, and the item could be read first. Entries are
        // appended without a look for equal keys.
        Value key = ReadValue(reader, depth + 1);
        map->entries.emplace_back(std::move(key), ReadValue(reader, depth + 1));
      }
      return Value(std::move(map));
    }
  }
  // Reached by a byte that is no tag, such as 15.
  reader.Fail();
  return {};
}

using Members = std::vector<std::pair<std::string, Value>>;

// The count takes 16 bits, so a list may hold at most 65535 members.
void WriteMembers(ByteWriter& writer, const Members& members) {
  writer.Write(static_cast<uint16_t>(members.size()));
  for (auto& [name, value] : members) writer.WriteText(name), WriteValue(writer, value);
}
// Each member's value starts again at depth 0, so the nesting of values is counted apart from the
// nesting of nodes.
Members ReadMembers(ByteReader& reader) {
  return ReadList<Members::value_type>(reader, reader.ReadCount<uint16_t>(2), [&](auto& member) {
    member.first = reader.ReadText();
    member.second = ReadValue(reader);
  });
}

// Writes the node, then its children depth first. The sources of nodes and parts are not stored,
// so errors in a tree that was read back name the place that the caller gives.
void WriteNode(ByteWriter& writer, const TemplateData& node) {
  writer.WriteText(node.name);
  writer.WriteText(node.tag);
  writer.Write(static_cast<uint8_t>(node.layer));
  // Bit 0 is active and bit 1 is rect: an active node with a rect gives 1 | 1 << 1 = 3.
  writer.Write(static_cast<uint8_t>(node.active | node.rect << 1));
  WriteMembers(writer, node.placement);
  writer.Write(static_cast<uint16_t>(node.components.size()));
  for (const auto& part : node.components) {
    writer.WriteText(part.type);
    writer.Write(static_cast<uint8_t>(part.enabled));
    WriteMembers(writer, part.fields);
  }
  writer.Write(static_cast<uint16_t>(node.children.size()));
  for (const TemplateData& child : node.children) WriteNode(writer, child);
}

TemplateData ReadNode(ByteReader& reader, int depth = 0) {
  TemplateData node;
  if (depth > kDeepest) return reader.Fail(), node;
  node.name = reader.ReadText();
  node.tag = reader.ReadText();
  // Keeps the layer within 0 to 31 whatever the byte holds; 33 becomes 1.
  node.layer = reader.Read<uint8_t>() & 31;
  uint8_t flags = reader.Read<uint8_t>();
  node.active = flags & 1;
  node.rect = flags & 2;
  node.placement = ReadMembers(reader);
  using Part = TemplateData::Part;
  node.components = ReadList<Part>(reader, reader.ReadCount<uint16_t>(4), [&](Part& part) {
    part.type = reader.ReadText();
    part.enabled = reader.Read<uint8_t>();
    part.fields = ReadMembers(reader);
  });
  node.children = ReadList<TemplateData>(reader, reader.ReadCount<uint16_t>(10),
                                         [&](TemplateData& child) { child = ReadNode(reader, depth + 1); });
  return node;
}

// Names the exact source if there is one, else the general place.
[[noreturn]] void Refuse(const std::string& source, const std::string& where, const std::string& problem) {
  throw std::runtime_error((source.empty() ? where : source) + ": " + problem);
}

// Carries what both passes share. Create must have finished for the whole tree before Fill starts.
struct Builder {
  std::string where;
  // Where local paths start. Null when a lone object's fields are set, and then a local reference
  // is an error.
  SceneObject* root;

  // Replaces references by the objects and assets they stand for, also inside lists and maps.
  Value Resolve(const Value& value, const TypeInfo* wanted, const std::string& source) {
    if (auto* local = ValueTraits<LocalReference>::Find(value)) {
      Transform* found = root ? root->GetTransform().Find(local->path) : nullptr;
      if (!found) Refuse(source, where, "no object " + local->path + " in this template");
      return Value(&found->Owner());
    }
    if (auto* asset = ValueTraits<AssetReference>::Find(value))
      return ResolveAsset(*asset, wanted ? *wanted : TypeOf<Object>());
    // Builds a new list instead of changing the old one, which the data shares; the same data can
    // so be built again. The items are resolved for the type wanted of the list itself.
    if (auto* list = value.If<std::shared_ptr<List>>(); list && (*list)->Count() > 0) {
      std::vector<Value> items;
      for (int i = 0; i < (*list)->Count(); ++i) items.push_back(Resolve((*list)->Get(i), wanted, source));
      return Value::ListOf(std::move(items));
    }
    if (auto map = value.ToMap()) {
      auto copy = std::make_shared<Map>();
      for (auto& [key, item] : map->entries) {
        // If the key names a field of the wanted type, the item is resolved for that field's type.
        // Otherwise an asset in it may be any Object.
        const FieldInfo* field = wanted ? wanted->FindField(key.ToText()) : nullptr;
        copy->entries.emplace_back(key, Resolve(item, field && field->kind ? field->kind->type() : nullptr, source));
      }
      return Value(std::move(copy));
    }
    return value;
  }

  // First pass. Components and children are added in the order of the data, and Fill finds them
  // again by position.
  void Create(const TemplateData& data, SceneObject& object) {
    object.tag = data.tag;
    object.layer = data.layer;
    object.SetActive(data.active);
    for (const auto& part : data.components) {
      const TypeInfo* type = FindType(part.type);
      // A known class that is no component is refused like an unknown one.
      if (!type || !type->IsA(TypeOf<Component>())) Refuse(part.source, where, "unknown component " + part.type);
      object.AddComponent(*type)->SetEnabled(part.enabled);
    }
    for (const TemplateData& child : data.children)
      Create(child, *SceneObject::Create(child.name, &object.GetTransform(), child.rect));
  }

  void SetAll(Object& object, const Members& fields, const std::string& source) {
    for (auto& [name, value] : fields) {
      const FieldInfo* field = object.Type().FindField(name);
      if (!field) Refuse(source, where, object.Type().Name() + " has no field " + name);
      try {
        // Resolving and setting both lie inside the try, so a conversion error from either gets
        // its place in the sources.
        field->Set(&object, Resolve(value, field->kind ? field->kind->type() : nullptr, source));
      } catch (const ConversionError& error) {
        Refuse(source, where, object.Type().Name() + ": " + error.what());
      }
    }
  }

  // Runs when all objects exist, because fields may refer to any of them.
  void Fill(const TemplateData& data, SceneObject& object) {
    SetAll(object.GetTransform(), data.placement, data.source);
    // The object has one component before Create adds any, so data.components[0] belongs to
    // Components()[1]. This holds as long as adding a component appends exactly one.
    for (size_t i = 0; i < data.components.size(); ++i)
      SetAll(*object.Components()[i + 1], data.components[i].fields, data.components[i].source);
    for (size_t i = 0; i < data.children.size(); ++i)
      Fill(data.children[i], object.GetTransform().Child(static_cast<int>(i))->Owner());
  }
};

}  // namespace

Bytes TemplateData::Write() const {
  ByteWriter writer;
  writer.Write(kMagic);
  WriteNode(writer, *this);
  return writer.Take();
}

TemplateData TemplateData::Read(std::span<const uint8_t> bytes) {
  ByteReader reader(bytes);
  bool known = reader.Read<uint32_t>() == kMagic;
  TemplateData node = ReadNode(reader);
  // The only check for damage, made after the whole tree was read. Bytes left over count as damage
  // too.
  if (!known || !reader.Ok() || !reader.AtEnd()) throw std::runtime_error("damaged template");
  return node;
}

// The root's name and rect are used here, since Create handles only what comes after an object
// exists. If either pass throws, the half-built tree is destroyed before the error goes on.
SceneObject* BuildTemplate(const TemplateData& data, const std::string& where) {
  SceneObject* root = SceneObject::CreateTemplate(data.name, data.rect);
  Builder builder{where, root};
  try {
    builder.Create(data, *root);
    builder.Fill(data, *root);
  } catch (...) {
    DestroyNow(root);
    throw;
  }
  return root;
}

// Without a root and a source, so local references are refused and messages name `where`.
void ApplyFields(Object& object, const Members& fields, const std::string& where) {
  Builder{where, nullptr}.SetAll(object, fields, "");
}

// The loader keeps a reference to the type, which must therefore live as long as the registration.
void RegisterDescribedAsset(const char* kind, const TypeInfo& type) {
  RegisterAssetKind(
      {kind, &type, [&type](std::span<const uint8_t> bytes, const Bundle& bundle, const std::string& name) -> Object* {
         // The bytes have the format of a whole template, but only the root's placement is used,
         // as the list of fields.
         TemplateData fields = TemplateData::Read(bytes);
         Object* asset = type.create();
         try {
           ApplyFields(*asset, fields.placement, bundle.name + ":" + name);
         } catch (...) {
           DestroyNow(asset);
           throw;
         }
         return asset;
       }});
}

// Makes the types known by name, so that FindField can serve their fields. SceneAsset and Bundle
// get no fields here, so none of their members can be set by name through these descriptions.
void DescribeReferences() {
  Describe<LocalReference>("LocalReference").Field("path", &LocalReference::path);
  Describe<AssetReference>("AssetReference")
      .Field("bundle", &AssetReference::bundle)
      .Field("name", &AssetReference::name);
  Describe<TextAsset>("TextAsset", "Asset").Field("text", &TextAsset::text);
  Describe<SceneAsset>("SceneAsset", "Asset");
  Describe<Bundle>("Bundle", "Asset");
  Describe<BundleManifest>("BundleManifest", "Asset")
      .Operation("GetAllAssetBundles", &BundleManifest::GetAllAssetBundles)
      .Operation("GetAllDependencies", &BundleManifest::GetAllDependencies);
}

}  // namespace engine
