/*
 * Passes parse jobs through a locked queue to one worker thread, which runs them in the order they
 * were added. Destroy only sets a flag; the worker leaves its loop when the flag is set and the
 * queue is empty. Handlers run on the worker, so what they share with other threads needs its own
 * protection.
 */
#include "core/ParseDataThread.h"

#include <chrono>

#include "core/Log.h"
#include "core/MyExpception.h"

ParseDataThread::ParseDataThread() : _thread([this] { Work(); }) {}

ParseDataThread::~ParseDataThread() {
  // Must come before join, or an idle worker would wait for ever.
  Destroy();
  _thread.join();
}

void ParseDataThread::Add(std::string name, engine::Bytes data, ParseDataHandler handler) {
  {
    std::lock_guard guard(_lock);
    _data_list.push({std::move(name), std::move(data), std::move(handler)});
  }
  _has_data_event.notify_one();
}

void ParseDataThread::Destroy() {
  {
    std::lock_guard guard(_lock);
    _can_stop = true;
  }
  _has_data_event.notify_one();
}

void ParseDataThread::Work() {
  using Clock = std::chrono::steady_clock;
  Log::LogGameState("_ParseDataFunc, start");
  while (true) {
    DataInfo info;
    {
      std::unique_lock guard(_lock);
      _has_data_event.wait(guard, [this] { return !_data_list.empty() || _can_stop; });
      if (_data_list.empty()) break;
      // Moved out under the lock, so that Add need not wait while the handler runs.
      info = std::move(_data_list.front());
      _data_list.pop();
    }
    auto start = Clock::now();
    try {
      info.handler(info.name, info.data);
    } catch (...) {
      // An exception that left the thread function would end the process.
      Log::LogError("parse error! name:{0}, error:{1}", info.name, TextOfException(std::current_exception()));
    }
    auto time = std::chrono::duration_cast<std::chrono::milliseconds>(Clock::now() - start).count();
    Log::LogGameState("_ParseDataFunc, parse, name:{0}, time:{1}", info.name, static_cast<int>(time));
  }
  Log::LogGameState("_ParseDataFunc, done");
}
