/*
 * Pairs each graphic with the colour it has when added, so adding must come before Dim or
 * SetAlpha. Both leave the stored colours alone, and Restore writes them back.
 */
#include "ui/GraphicColors.h"

#include "engine/Types.h"
#include "ui/ButtonEffects.h"

using namespace engine;

void GraphicColors::AddOwn(const SceneObject& object) {
  if (auto* graphic = object.GetComponent<Graphic>()) colors_.emplace_back(graphic, graphic->color);
}
void GraphicColors::AddTree(const SceneObject& object, bool inactiveToo) {
  for (Graphic* graphic : object.GetComponentsInChildren<Graphic>(inactiveToo))
    colors_.emplace_back(graphic, graphic->color);
}

void GraphicColors::Dim(float brightness) {
  isChanged_ = true;
  for (auto& [graphic, color] : colors_)
    if (graphic) BtnGradualEffect::DoBrightness(*graphic, color, brightness);
}
// Only the alpha changes here: what Dim did to red, green and blue stays.
void GraphicColors::SetAlpha(float alpha) {
  isChanged_ = true;
  for (auto& [graphic, color] : colors_)
    if (graphic) graphic->color.a = alpha;
}
void GraphicColors::Restore() {
  isChanged_ = false;
  for (auto& [graphic, color] : colors_)
    if (graphic) graphic->color = color;
}

// What lies outside of the copy, or has its own colours by now, is looked at anew.
void GraphicColors::Repoint() {
  for (auto& [graphic, color] : colors_) {
    auto* copy = static_cast<Graphic*>(Cloning::Counterpart(graphic));
    // A copy made while nothing was changed already has its normal colours, so its entries are
    // emptied here and erased below.
    graphic = isChanged_ && copy != graphic ? copy : nullptr;
  }
  std::erase_if(colors_, [](const auto& entry) { return !entry.first; });
}

static const Description kGraphicColors([] { Describe<GraphicColors>("GraphicColors"); });
