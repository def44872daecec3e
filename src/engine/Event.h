// An event with any number of handlers. While it is being raised, a handler may add and remove handlers, raise the
// event again, or destroy whatever it likes, the event's owner included.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/Object.h"

namespace engine {

struct HandlerLists {
  virtual ~HandlerLists() = default;
  virtual void Remove(uint64_t id) = 0;
};

// Ends the connection when it is destroyed or assigned anew.
class Connection {
 public:
  Connection() = default;
  Connection(std::weak_ptr<HandlerLists> lists, uint64_t id) : lists_(std::move(lists)), id_(id) {}
  Connection(Connection&& other) noexcept : lists_(std::move(other.lists_)), id_(std::exchange(other.id_, 0)) {}
  Connection& operator=(Connection&& other) noexcept {
    if (this != &other) {
      End();
      lists_ = std::move(other.lists_);
      id_ = std::exchange(other.id_, 0);
    }
    return *this;
  }
  ~Connection() { End(); }
  void End() {
    if (auto lists = lists_.lock(); lists && id_ != 0) lists->Remove(id_);
    id_ = 0;
  }
  explicit operator bool() const { return id_ != 0 && !lists_.expired(); }

 private:
  std::weak_ptr<HandlerLists> lists_;
  uint64_t id_ = 0;
};

template <class... Args>
class Event {
 public:
  using Handler = std::function<void(Args...)>;

  // A copy begins without handlers: those of the original belong to it alone.
  Event() = default;
  Event(const Event&) {}
  Event& operator=(const Event&) { return *this; }

  // The handler is no longer called once the owner is destroyed, even while the owner's memory and this connection last
  // until the end of the frame.
  [[nodiscard]] Connection Connect(const Object* owner, Handler handler) {
    return Connect([owner = Ref<const Object>(owner), handler = std::move(handler)](Args... args) {
      if (owner) handler(args...);
    });
  }
  // The handler is called until the connection ends.
  [[nodiscard]] Connection Connect(Handler handler) { return {Lists(), Add(std::move(handler))}; }
  // The handler stays until Remove(id), or as long as the event lives.
  uint64_t Add(Handler handler) {
    auto& lists = *Lists();
    lists.handlers.push_back({++lists.lastId, std::make_shared<Handler>(std::move(handler))});
    return lists.lastId;
  }
  void Remove(uint64_t id) {
    if (lists_) lists_->Remove(id);
  }
  // Removes the first handler for which `matches` is true.
  template <class F>
  void RemoveFirst(F matches) {
    if (!lists_) return;
    for (const Entry& entry : lists_->handlers)
      if (entry.call && matches(*entry.call)) return lists_->Remove(entry.id);
  }
  void Clear() {
    if (lists_) lists_->Clear();
  }
  bool Empty() const { return Count() == 0; }
  size_t Count() const { return lists_ ? lists_->Count() : 0; }

  // Handlers that are added during the call are first called the next time.
  void Raise(Args... args) {
    auto lists = lists_;  // keeps the lists alive when a handler destroys the event
    if (!lists) return;
    struct Depth {
      Content& content;
      explicit Depth(Content& c) : content(c) { ++content.raising; }
      ~Depth() {
        if (--content.raising == 0 && content.hasGaps) content.Compact();
      }
    } depth(*lists);
    for (size_t i = 0, count = lists->handlers.size(); i < count; ++i) {
      auto call = lists->handlers[i].call;
      if (call) (*call)(args...);
    }
  }
  void operator()(Args... args) { Raise(args...); }

 private:
  struct Entry {
    uint64_t id;
    std::shared_ptr<Handler> call;  // empty once removed
  };
  struct Content : HandlerLists {
    std::vector<Entry> handlers;
    uint64_t lastId = 0;
    int raising = 0;
    bool hasGaps = false;

    void Remove(uint64_t id) override {
      for (Entry& entry : handlers) {
        if (entry.id != id) continue;
        entry.call = nullptr;
        hasGaps = true;
      }
      if (raising == 0) Compact();
    }
    void Clear() {
      for (Entry& entry : handlers) entry.call = nullptr;
      hasGaps = true;
      if (raising == 0) Compact();
    }
    void Compact() {
      hasGaps = false;
      std::erase_if(handlers, [](const Entry& entry) { return !entry.call; });
    }
    size_t Count() const {
      size_t count = 0;
      for (const Entry& entry : handlers) count += entry.call != nullptr;
      return count;
    }
  };

  const std::shared_ptr<Content>& Lists() {
    if (!lists_) lists_ = std::make_shared<Content>();
    return lists_;
  }

  std::shared_ptr<Content> lists_;
};

}  // namespace engine
