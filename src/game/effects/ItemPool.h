// What comes and goes in a race: items in drivers' hands and on the course, beams, clouds. What has ended serves again,
// so that a throw asks for no memory.
#pragma once

#include <initializer_list>
#include <optional>
#include <string_view>

#include "engine/SceneObject.h"

namespace items {

// From the beginning of a race to its end. Otherwise everything is made anew and destroyed.
void OpenPool();
void ClosePool();

// By the parts of its path; none when there is no such template.
engine::SceneObject* FindTemplate(std::initializer_list<std::string_view> path);
// Makes some that wait to be taken. They wake below `parent`.
void Prepare(const engine::SceneObject& source, engine::Transform& parent, int count);
// As Instantiate: all of it is as the template has it, and begins anew. On the template's layers, or on one.
engine::SceneObject* Take(const engine::SceneObject& source, engine::Transform& parent, std::optional<int> layer = {});
// As Destroy, and at once.
void Give(engine::SceneObject* object);
// The name of one of several: "donut(12)".
void Number(engine::SceneObject& object, int number);

}  // namespace items
