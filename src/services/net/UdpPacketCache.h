// Packets that wait to be sent, copied into small nodes of a common store. No line of the game needs it at present.
#pragma once

#include <algorithm>
#include <cstdint>
#include <deque>
#include <memory>
#include <span>

#include "engine/Bytes.h"

struct BufferNode {
  static constexpr size_t MEMORY_NODE_SIZE = 64;
  std::unique_ptr<BufferNode> next;
  uint8_t buff[MEMORY_NODE_SIZE];
};

class BufferCache {
 public:
  using Chain = std::unique_ptr<BufferNode>;
  static constexpr int MEMORY_NODE_CNT = 64;

  BufferCache() {
    for (int i = 0; i < MEMORY_NODE_CNT; ++i) RetNode(std::make_unique<BufferNode>());
  }
  ~BufferCache() { Cut(head_); }

  Chain GetNode() {
    if (!head_) return std::make_unique<BufferNode>();
    Chain node = std::move(head_);
    head_ = std::move(node->next);
    return node;
  }
  void RetNode(Chain node) {
    node->next = std::move(head_);
    head_ = std::move(node);
  }
  void FreeBufferNode(Chain& chain) {
    while (chain) {
      Chain rest = std::move(chain->next);
      RetNode(std::move(chain));
      chain = std::move(rest);
    }
  }
  Chain CreateBufferNode(std::span<const uint8_t> bytes) {
    Chain first;
    for (Chain* end = &first; !bytes.empty(); end = &(*end)->next) {
      *end = GetNode();
      size_t count = std::min(bytes.size(), BufferNode::MEMORY_NODE_SIZE);
      std::copy_n(bytes.begin(), count, (*end)->buff);
      bytes = bytes.subspan(count);
    }
    return first;
  }
  // Returns how many bytes of the chain were copied.
  static size_t GetBufferFromCache(const Chain& chain, std::span<uint8_t> target) {
    size_t copied = 0;
    for (const BufferNode* node = chain.get(); node && copied < target.size(); node = node->next.get()) {
      size_t count = std::min(target.size() - copied, BufferNode::MEMORY_NODE_SIZE);
      std::copy_n(node->buff, count, target.begin() + static_cast<std::ptrdiff_t>(copied));
      copied += count;
    }
    return copied;
  }

 private:
  // One by one: a long chain that destroys itself would need as much stack.
  static void Cut(Chain& chain) {
    while (chain) chain = std::move(chain->next);
  }
  Chain head_;
};

struct UdpCacheItem {
  uint16_t uid = 0;
  bool is_reliable = false;
  size_t cache_size = 0;
  BufferCache::Chain node;
};

class UdpPacketCache {
 public:
  void cache_pkg(uint16_t uid, std::span<const uint8_t> bytes, bool is_reliable) {
    items_.push_back({uid, is_reliable, bytes.size(), nodes_.CreateBufferNode(bytes)});
  }
  const UdpCacheItem* get_top_cache() const { return items_.empty() ? nullptr : &items_.front(); }
  size_t get_cache_cnt() const { return items_.size(); }
  // All packets, one behind the other.
  engine::Bytes get_all_cache() const {
    engine::Bytes all;
    for (const UdpCacheItem& item : items_) {
      size_t at = all.size();
      all.resize(at + item.cache_size);
      BufferCache::GetBufferFromCache(item.node, std::span(all).subspan(at));
    }
    return all;
  }
  // The first one, and those behind it up to the next reliable one, which stays.
  void del_top_and_unreliable_cache() {
    do {
      if (items_.empty()) return;
      nodes_.FreeBufferNode(items_.front().node);
      items_.pop_front();
    } while (!items_.empty() && !items_.front().is_reliable);
  }
  void ClearAllCache() {
    while (!items_.empty()) del_top_and_unreliable_cache();
  }

 private:
  BufferCache nodes_;
  std::deque<UdpCacheItem> items_;
};
