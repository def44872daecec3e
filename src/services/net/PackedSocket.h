// A connection that carries messages. The received ones arrive on the I/O thread.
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
  // A derived class closes in its own destructor: its operations are called until then.
  virtual ~PackedSocket();
  PackedSocket(const PackedSocket&) = delete;

  // Ends the present connection first.
  void Connect(const std::string& ip, int port);
  void Send(SharedBytes frame);
  void Close(const std::string& msg);
  // Tells of it and closes.
  void Error(const std::string& msg);

  bool IsConnected() const;
  bool IsClosed() const;  // false while it is connecting
  const std::string& Name() const { return _name; }
  // In bytes, over all connections of this object.
  int64_t TotalSendSize() const { return _total_send_size; }
  int64_t TotalRecvSize() const { return _total_recv_size; }
  int GetSendQueueSize() const;
  // Lengths of four bytes instead of two.
  void SetBigPkgSZ(bool big) { _bIsBigPkgHdr = big; }
  int GetPkgHdrPkgSize() const { return _bIsBigPkgHdr ? 4 : 2; }

 protected:
  virtual void OnError(const std::string& msg) {}
  virtual void OnClose(const std::string& msg) {}
  virtual void OnConnect() {}
  virtual void OnPack(SharedBytes data) = 0;
  // Every message has to be told of once it has been dealt with: reading pauses while too many wait.
  void OnHandled(size_t size);

 private:
  void OnConnected();
  void OnReceived(std::span<const uint8_t> bytes);
  void OnEnded(engine::SocketStep step, const std::string& problem);
  void OnLostSync();
  void DumpStray(std::span<const uint8_t> bytes);

  static inline std::atomic<int> index{0};  // sockets made so far
  const std::string _name;
  std::unique_ptr<engine::Socket> _sock;  // the latest; replaced only once nothing comes from it any longer
  std::atomic<int64_t> _total_send_size{0}, _total_recv_size{0};
  std::atomic<bool> _bIsBigPkgHdr{false}, _was_connected{false};

  // What the I/O thread knows of one connection.
  struct Reading {
    FrameReader frames;
    SharedBytes last;
    bool isLost = false;  // an empty message came: where messages begin is no longer known
    int stray = 0;        // bytes since
  } _reading;
};
