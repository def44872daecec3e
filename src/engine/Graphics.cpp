/*
 * Holds the current Graphics; the holder is never destroyed, so a UiDrawing that dies while the
 * program ends can still give up its handle.
 */
#include "engine/Graphics.h"

namespace engine {

DrawStatistics drawStatistics;

static std::unique_ptr<Graphics>& Room() {
  static auto* room = new std::unique_ptr<Graphics>(std::make_unique<Graphics>());
  return *room;
}

Graphics& Graphics::Get() { return *Room(); }
void Graphics::Set(std::unique_ptr<Graphics> graphics) {
  Room() = graphics ? std::move(graphics) : std::make_unique<Graphics>();
}

UiDrawing::~UiDrawing() {
  if (handle) Graphics::Get().Forget(*this);
}

}  // namespace engine
