/*
 * Reads the binary index of an atlas and answers lookups by sprite name. Read fills a separate
 * object, with the sprites in one list and their positions in a map, and replaces the current
 * content only at the end. BinaryIOUtils converts between stored edges and rectangles.
 */
#include "ui/AtlasInfo.h"

#include "core/TextFormat.h"

using namespace engine;

void AtlasInfo::SpriteInfo::Read(ByteReader& reader) {
  name = reader.ReadText();
  tex_idx = reader.Read<uint8_t>();
  BinaryIOUtils::Read(reader, rect);
  BinaryIOUtils::Read(reader, border);
}

void AtlasInfo::Read(ByteReader& reader) {
  // Two bytes for the shortest name and the texture index, then eight floats for rectangle and
  // border: 34 bytes.
  constexpr size_t kSmallestSprite = 2 + 8 * sizeof(float);
  AtlasInfo read;
  if (reader.Read<int32_t>() == VERSION) {
    read._num_tex = reader.Read<uint8_t>();
    const auto count = reader.Read<int32_t>();
    // Checks the count against the bytes left before reading: 340 bytes can hold at most 10
    // sprites, so 11 fails at once.
    if (count < 0 || static_cast<size_t>(count) > reader.Left() / kSmallestSprite) reader.Fail();
    for (int32_t i = 0; i < count && reader.Ok(); ++i) {
      SpriteInfo sprite;
      sprite.Read(reader);
      // Of two with one name the first one counts.
      if (read._places.emplace(sprite.name, read._infos.size()).second) read._infos.push_back(std::move(sprite));
    }
  }
  // Thrown before the assignment, so the old index survives.
  if (!reader.Ok()) throw std::runtime_error("the index of an atlas is damaged");
  *this = std::move(read);
}

std::vector<std::string> AtlasInfo::GetAllNames() const {
  std::vector<std::string> names;
  for (const SpriteInfo& sprite : _infos) names.push_back(sprite.name);
  return names;
}

const AtlasInfo::SpriteInfo* AtlasInfo::Get(const std::string& name) const {
  auto found = _places.find(name);
  // Points into the list, so it is valid only until the next Read.
  return found == _places.end() ? nullptr : &_infos[found->second];
}

std::string AtlasInfo::Dump() const {
  std::string text = Format("Dump AtlasInfo, num_tex:{0}\n", _num_tex);
  for (const SpriteInfo& sprite : _infos) {
    const Rect& r = sprite.rect;
    text += Format("  name:{0}, tex_idx:{1}, rect:{2}\n", sprite.name, sprite.tex_idx,
                   Format("(x:{0:F2}, y:{1:F2}, width:{2:F2}, height:{3:F2})", r.x, r.y, r.width, r.height));
  }
  return text;
}

void BinaryIOUtils::Read(ByteReader& reader, Vector4& vector) {
  for (float* number : {&vector.x, &vector.y, &vector.z, &vector.w}) *number = reader.Read<float>();
}
void BinaryIOUtils::Write(ByteWriter& writer, const Vector4& vector) {
  for (float number : {vector.x, vector.y, vector.z, vector.w}) writer.Write(number);
}
void BinaryIOUtils::Read(ByteReader& reader, Rect& rect) {
  Vector4 edges;  // left, right, bottom, top
  Read(reader, edges);
  // Edges 10, 30, 5, 25 give x 10, y 5, width 20 and height 20.
  rect = {edges.x, edges.z, edges.y - edges.x, edges.w - edges.z};
}
void BinaryIOUtils::Write(ByteWriter& writer, const Rect& rect) {
  Write(writer, Vector4{rect.x, rect.XMax(), rect.y, rect.YMax()});
}
