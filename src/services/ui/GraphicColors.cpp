#include "ui/GraphicColors.h"

#include "ui/ButtonEffects.h"

using namespace engine;

void GraphicColors::AddOwn(const SceneObject& object) {
  if (auto* graphic = object.GetComponent<Graphic>()) colors_.emplace_back(graphic, graphic->color);
}
void GraphicColors::AddTree(const SceneObject& object, bool inactiveToo) {
  for (Graphic* graphic : object.GetComponentsInChildren<Graphic>(inactiveToo))
    colors_.emplace_back(graphic, graphic->color);
}

void GraphicColors::Dim(float brightness) const {
  for (auto& [graphic, color] : colors_)
    if (graphic) BtnGradualEffect::DoBrightness(*graphic, color, brightness);
}
void GraphicColors::SetAlpha(float alpha) const {
  for (auto& [graphic, color] : colors_)
    if (graphic) graphic->color.a = alpha;
}
void GraphicColors::Restore() const {
  for (auto& [graphic, color] : colors_)
    if (graphic) graphic->color = color;
}
