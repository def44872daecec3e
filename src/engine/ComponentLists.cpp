/*
 * Calls the frame's callbacks on the components that override them, in order of creation. Add only
 * queues a component, and CallAll merges the queue before its loop, so callbacks can create
 * components without changing the list being walked. A component is called while it runs, once
 * Refresh or RunStarts has marked it as started. Destroyed ones stay listed until Compact, which
 * does nothing unless Forget was called.
 */
#include "engine/ComponentLists.h"

#include <algorithm>

namespace engine {

ComponentLists::CallList ComponentLists::lists_[5] = {
    {kUpdate, {}, {}}, {kLateUpdate, {}, {}}, {kFixedUpdate, {}, {}}, {kPanel, {}, {}}, {kApplication, {}, {}}};
std::vector<Component*> ComponentLists::starting_;
bool ComponentLists::anyGone_ = false;

void ComponentLists::Add(Component& component) {
  for (CallList& list : lists_)
    if (component.callbacks_ & list.callback) list.added.push_back(&component);
  if (!component.started_) starting_.push_back(&component);
}

void ComponentLists::CallList::Merge() {
  if (added.empty()) return;
  auto older = [](const Component* a, const Component* b) { return a->order_ < b->order_; };
  std::sort(added.begin(), added.end(), older);
  size_t middle = members.size();
  members.insert(members.end(), added.begin(), added.end());
  // Both parts are sorted, so a merge is needed only when the first new component is older than
  // the last member. Orders 1, 4 followed by 5, 6 are done; followed by 3, 6 they are merged.
  if (middle > 0 && older(members[middle], members[middle - 1]))
    std::inplace_merge(members.begin(), members.begin() + middle, members.end(), older);
  added.clear();
}

void ComponentLists::Compact() {
  if (!anyGone_) return;
  anyGone_ = false;
  auto gone = [](const Component* component) { return component->gone_; };
  for (CallList& list : lists_) {
    std::erase_if(list.members, gone);
    std::erase_if(list.added, gone);
  }
  std::erase_if(starting_, gone);
}

void ComponentLists::RunStarts() {
  // Indexed because Start may add to starting_ and move its memory. A component that is not
  // running keeps its place and gets its Start in a later call.
  for (size_t i = 0; i < starting_.size(); ++i) {
    Component* component = starting_[i];
    if (!component->running_ || component->gone_) continue;
    starting_[i] = nullptr;
    component->started_ = true;
    if (component->callbacks_ & kStart) Guarded("Start", *component, [&] { component->Start(); });
  }
  std::erase(starting_, nullptr);
}

template <class F>
void ComponentLists::CallAll(CallList& list, std::string_view what, F call) {
  list.Merge();
  auto& members = list.members;
  size_t i = 0;
  while (i < members.size()) {
    // The try block is outside the loop because entering it for each component would cost more than most callbacks do.
    try {
      for (; i < members.size(); ++i)
        if (members[i]->running_ && members[i]->started_) call(*members[i]);
    } catch (...) {
      console::CaughtException(members[i]->Name() + "." + std::string(what));
      // Steps over the component that threw; the loop goes on with the next.
      ++i;
    }
  }
}

void ComponentLists::Update() {
  CallAll(lists_[0], "Update", [](Component& component) { component.Update(); });
}
void ComponentLists::LateUpdate() {
  CallAll(lists_[1], "LateUpdate", [](Component& component) { component.LateUpdate(); });
}
void ComponentLists::FixedUpdate() {
  CallAll(lists_[2], "FixedUpdate", [](Component& component) { component.FixedUpdate(); });
}
void ComponentLists::Panels() {
  CallAll(lists_[3], "OnPanel", [](Component& component) { component.OnPanel(); });
}
void ComponentLists::Application(void (*call)(Component& component)) { CallAll(lists_[4], "application event", call); }

}  // namespace engine
