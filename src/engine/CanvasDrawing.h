// What a canvas keeps from one picture to the next: a graphic that moves or changes costs that graphic only.
#pragma once

#include <vector>

#include "engine/Ui.h"

namespace engine {

struct CanvasDrawing {
  UiDrawing picture;
  void Update(Canvas& canvas);
  void Prepare(Canvas& canvas);

 private:
  // One graphic as it was when it was put into the picture.
  struct Entry {
    Graphic* graphic;
    // What it shares with the others of its batch.
    Texture* texture;
    bool isText, adds;
    int clip;  // index into clips, -1 none
    // What concerns its own vertices only.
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
