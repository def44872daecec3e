// A worker that runs parse handlers one after another, away from the main thread.
#pragma once

#include <condition_variable>
#include <functional>
#include <mutex>
#include <queue>
#include <string>
#include <thread>

#include "engine/Bytes.h"
#include "engine/Value.h"

using ParseDataHandler = std::function<void(const std::string& name, const engine::Bytes& data)>;

class ParseDataThread {
 public:
  ParseDataThread();
  // Finishes the whole queue first.
  ~ParseDataThread();
  void Add(std::string name, engine::Bytes data, ParseDataHandler handler);
  // The worker ends once the queue is empty.
  void Destroy();

 private:
  struct DataInfo {
    std::string name;
    engine::Bytes data;
    ParseDataHandler handler;
  };
  void Work();

  std::mutex _lock;
  std::condition_variable _has_data_event;
  std::queue<DataInfo> _data_list;
  bool _can_stop = false;
  std::thread _thread;  // last, because it uses all members above
};

// A result that background work reports to its caller.
struct NotiData {
  std::string evName;
  engine::Value evParam;
};
