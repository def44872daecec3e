// The vertices of a canvas, kept from one picture to the next, so that only graphics that moved or changed are written
// again.
#pragma once

#include <vector>

#include "engine/Ui.h"

namespace engine {

struct CanvasDrawing {
  UiDrawing picture;
  void Update(Canvas& canvas);
  void Prepare(Canvas& canvas);

 private:
  // One graphic as it was when its vertices were written.
  struct Entry {
    Graphic* graphic;
    // These must be equal for graphics to share a batch.
    Texture* texture;
    bool isText, adds;
    int clip;  // index into clips, -1 none
    // These change only the graphic's own vertices.
    uint32_t mesh, place;
    Color tint;
    Vector4 uvTransform;

    bool HasPlaceOf(const Entry& other) const {
      return graphic == other.graphic && texture == other.texture && isText == other.isText && adds == other.adds &&
             clip == other.clip;
    }
    bool operator==(const Entry&) const = default;
  };
  struct Room {
    size_t first, size;  // vertices
  };
  void Walk(SceneObject& object, float alpha, int clip);
  void AddEntry(Graphic& graphic, float alpha, int clip);
  bool Patch();
  void Build();
  void MakeQuads(const Entry& entry) const;
  void WriteQuads(const Entry& entry, Room room);

  const Camera* camera_ = nullptr;
  float scale_ = 1;
  std::vector<Entry> entries_, before_;
  std::vector<Room> rooms_;
  std::vector<Rect> clips_, clipsBefore_;
};

}  // namespace engine
