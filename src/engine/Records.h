// A list of records that scripts may change. It is used like a vector. Whoever takes a record from it in a script holds
// the record itself, wherever the list moves it and also when the list is gone.
#pragma once

#include <algorithm>
#include <compare>
#include <initializer_list>
#include <iterator>
#include <memory>
#include <utility>
#include <vector>

namespace engine {

// Keeps each record in a heap block of its own behind a shared pointer, and hides that pointer
// from code that uses the list like a vector. Growing, inserting and erasing move only pointers,
// so a reference to a record stays good as long as somebody holds it. Element access and iterators
// follow the pointers without a check, so no operation may leave an empty one in the list. Copying
// makes new records, while moving hands over the same ones.
template <class T>
class Records {
  using Kept = std::vector<std::shared_ptr<T>>;

  template <class R, class Place>
  struct Iterator {
    using iterator_category = std::random_access_iterator_tag;
    using value_type = T;
    using difference_type = std::ptrdiff_t;
    using pointer = R*;
    using reference = R&;

    // The position in the vector of pointers. Changes to that vector can invalidate it as they do
    // any vector iterator, even though the records themselves stay where they are.
    Place place{};

    // The first star gives the shared pointer, the second the record.
    R& operator*() const { return **place; }
    R* operator->() const { return place->get(); }
    R& operator[](difference_type steps) const { return *place[steps]; }
    Iterator& operator+=(difference_type steps) { return place += steps, *this; }
    Iterator& operator-=(difference_type steps) { return place -= steps, *this; }
    Iterator& operator++() { return *this += 1; }
    Iterator& operator--() { return *this -= 1; }
    Iterator operator++(int) { return {place++}; }
    Iterator operator--(int) { return {place--}; }
    Iterator operator+(difference_type steps) const { return {place + steps}; }
    Iterator operator-(difference_type steps) const { return {place - steps}; }
    friend Iterator operator+(difference_type steps, Iterator from) { return from + steps; }
    difference_type operator-(const Iterator& other) const { return place - other.place; }
    auto operator<=>(const Iterator&) const = default;
  };

 public:
  using value_type = T;
  using iterator = Iterator<T, typename Kept::iterator>;
  using const_iterator = Iterator<const T, typename Kept::const_iterator>;

  Records() = default;
  Records(std::initializer_list<T> records) : Records(records.begin(), records.end()) {}
  template <std::input_iterator From>
  Records(From from, From to) {
    for (; from != to; ++from) push_back(*from);
  }
  // A copy has records of its own.
  Records(const Records& other) : Records(other.begin(), other.end()) {}
  // The records keep their addresses, and scripts that hold them now share them with the new list.
  Records(Records&&) = default;
  // Writes over records that nobody else holds: a list that is copied in every frame asks for no memory.
  Records& operator=(const Records& other) {
    // Growing leaves empty pointers at the end for a moment; the loop fills them before anyone can
    // read them.
    kept_.resize(other.size());
    // A count of 1 means that only this list holds the record, so it is overwritten in place. A
    // record that a script holds too keeps its old value for the script, and the list gets a new
    // one. Empty pointers count 0 and also get a new record: going from 3 to 5 records, places 3
    // and 4 do.
    for (size_t i = 0; i < size(); ++i)
      if (kept_[i].use_count() == 1)
        *kept_[i] = other[i];
      else
        kept_[i] = std::make_shared<T>(other[i]);
    return *this;
  }
  Records& operator=(Records&&) = default;

  size_t size() const { return kept_.size(); }
  bool empty() const { return kept_.empty(); }
  T& operator[](size_t index) { return *kept_[index]; }
  const T& operator[](size_t index) const { return *kept_[index]; }
  T& at(size_t index) { return *kept_.at(index); }
  const T& at(size_t index) const { return *kept_.at(index); }
  T& front() { return *kept_.front(); }
  T& back() { return *kept_.back(); }
  const T& front() const { return *kept_.front(); }
  const T& back() const { return *kept_.back(); }
  iterator begin() { return {kept_.begin()}; }
  iterator end() { return {kept_.end()}; }
  const_iterator begin() const { return {kept_.begin()}; }
  const_iterator end() const { return {kept_.end()}; }

  void reserve(size_t count) { kept_.reserve(count); }
  void resize(size_t count) {
    // Only shrinks here. Added places go through emplace_back, which makes a default record for
    // each instead of an empty pointer.
    kept_.resize(std::min(count, size()));
    while (size() < count) emplace_back();
  }
  void assign(size_t count, const T& record) {
    clear();
    while (size() < count) push_back(record);
  }
  // Takes the record by value, so a record of this same list can be passed even if the vector has
  // to grow.
  void push_back(T record) { kept_.push_back(std::make_shared<T>(std::move(record))); }
  T& emplace_back(auto&&... parts) {
    return *kept_.emplace_back(std::make_shared<T>(std::forward<decltype(parts)>(parts)...));
  }
  void insert(iterator before, T record) { kept_.insert(before.place, std::make_shared<T>(std::move(record))); }
  template <std::input_iterator From>
  void insert(iterator before, From from, From to) {
    // Copies the whole range before the vector changes, so the range may come from this list.
    Records added(from, to);
    kept_.insert(before.place, added.kept_.begin(), added.kept_.end());
  }
  void pop_back() { kept_.pop_back(); }
  // Drops only the list's share: a script that holds the record can go on using it.
  void erase(iterator record) { kept_.erase(record.place); }
  // The test sees records as const, so it can't change them while pointers are being moved.
  friend size_t erase_if(Records& records, auto isMeant) {
    return std::erase_if(records.kept_, [&](const auto& record) { return isMeant(std::as_const(*record)); });
  }
  void clear() { kept_.clear(); }

  // For scripts, which hold the records themselves. No pointer is none.
  std::vector<std::shared_ptr<T>>& Pointers() { return kept_; }
  // Const covers the list of pointers, not the records, which can still be changed through it.
  const std::vector<std::shared_ptr<T>>& Pointers() const { return kept_; }

 private:
  Kept kept_;
};

}  // namespace engine
