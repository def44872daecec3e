// The index "info" of a downloaded atlas: which sprites lie where in its textures "tex_0", "tex_1" and so on.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/Bytes.h"
#include "engine/Math.h"

class AtlasInfo {
 public:
  static constexpr int32_t VERSION = 20150829;

  struct SpriteInfo {
    std::string name;
    int tex_idx = 0;
    engine::Rect rect;       // pixels of the texture
    engine::Vector4 border;  // left, bottom, right, top

    void Read(engine::ByteReader& reader);
  };

  // Nothing is in an index of another version. Throws for a damaged one, and stays as it was.
  void Read(engine::ByteReader& reader);

  int NumTex() const { return _num_tex; }
  std::vector<std::string> GetAllNames() const;  // in the order of the file
  const SpriteInfo* Get(const std::string& name) const;
  std::string Dump() const;

 private:
  int _num_tex = 0;
  std::vector<SpriteInfo> _infos;
  std::map<std::string, size_t> _places;  // in _infos, by name
};

// Records of four numbers, as the index holds them: a rectangle by its edges.
struct BinaryIOUtils {
  static void Read(engine::ByteReader& reader, engine::Rect& rect);
  static void Read(engine::ByteReader& reader, engine::Vector4& vector);
  static void Write(engine::ByteWriter& writer, const engine::Rect& rect);
  static void Write(engine::ByteWriter& writer, const engine::Vector4& vector);
};
