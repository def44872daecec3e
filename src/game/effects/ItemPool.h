// A pool of the objects that come and go in a race: items in drivers' hands and on the course, beams, clouds. Objects
// that have ended are used again, so that a throw allocates no memory.
#pragma once

#include <initializer_list>
#include <optional>
#include <string_view>

#include "engine/SceneObject.h"

namespace items {

// The pool is open from the beginning of a race to its end. While it is closed, Take makes new objects and Give
// destroys them.
void OpenPool();
void ClosePool();

// The template whose path is made of these parts; none when it does not exist.
engine::SceneObject* FindTemplate(std::initializer_list<std::string_view> path);
// Fills the pool with `count` copies of `source`. They wake as children of `parent`.
void Prepare(const engine::SceneObject& source, engine::Transform& parent, int count);
// Like Instantiate: an object from the pool gets the template's state again and begins anew. It lies on the template's
// layers, or all of it on `layer`.
engine::SceneObject* Take(const engine::SceneObject& source, engine::Transform& parent, std::optional<int> layer = {});
// Puts the object back into the pool at once, or destroys it while the pool is closed.
void Give(engine::SceneObject* object);
// Adds a number to the object's name: "donut(12)".
void Number(engine::SceneObject& object, int number);

}  // namespace items
