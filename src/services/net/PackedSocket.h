// A connection that carries messages. Received messages are delivered on the I/O thread.
#pragma once

#include <atomic>
#include <memory>
#include <span>
#include <string>

#include "engine/Socket.h"
#include "net/Frames.h"

class PackedSocket {
 public:
  PackedSocket();
  // Derived classes must call Close in their own destructor, because their functions are called until then.
  virtual ~PackedSocket();
  PackedSocket(const PackedSocket&) = delete;

  // Ends the present connection first.
  void Connect(const std::string& ip, int port);
  void Send(SharedBytes frame);
  void Close(const std::string& msg);
  // Reports the error and closes the connection.
  void Error(const std::string& msg);

  bool IsConnected() const;
  bool IsClosed() const;  // false while it is connecting
  const std::string& Name() const { return _name; }
  // Bytes, counted over all connections of this object.
  int64_t TotalSendSize() const { return _total_send_size; }
  int64_t TotalRecvSize() const { return _total_recv_size; }
  int GetSendQueueSize() const;
  // Messages then begin with a length of four bytes instead of two.
  void SetBigPkgSZ(bool big) { _bIsBigPkgHdr = big; }
  int GetPkgHdrPkgSize() const { return _bIsBigPkgHdr ? 4 : 2; }

 protected:
  virtual void OnError(const std::string& msg) {}
  virtual void OnClose(const std::string& msg) {}
  virtual void OnConnect() {}
  virtual void OnPack(SharedBytes data) = 0;
  // Call it for every message that was handled: reading pauses while too many are waiting.
  void OnHandled(size_t size);

 private:
  void OnConnected();
  void OnReceived(std::span<const uint8_t> bytes);
  void OnEnded(engine::SocketStep step, const std::string& problem);
  void OnLostSync();
  void DumpStray(std::span<const uint8_t> bytes);

  static inline std::atomic<int> index{0};  // sockets made so far
  const std::string _name;
  std::unique_ptr<engine::Socket> _sock;  // replaced only after the old one delivers nothing any more
  std::atomic<int64_t> _total_send_size{0}, _total_recv_size{0};
  std::atomic<bool> _bIsBigPkgHdr{false}, _was_connected{false};

  // The I/O thread's state of one connection.
  struct Reading {
    FrameReader frames;
    SharedBytes last;
    bool isLost = false;  // an empty message arrived, so the start of the next one is unknown
    int stray = 0;        // bytes since
  } _reading;
};
