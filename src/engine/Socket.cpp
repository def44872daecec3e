/*
 * Serves TCP connections on one I/O thread with epoll. A Socket's calls mostly change its
 * SocketLink, which both sides share, and then touch it: the link goes into a list and an eventfd
 * wakes the thread. Serve then takes the link as far as it can go through look-up, connecting,
 * writing and reading, and reports each step through the link's events. Names are looked up on a
 * thread of their own, whose result reaches the link as a future. Closing only sets a flag and
 * touches the link; the descriptor itself is closed on the I/O thread.
 */
#include "engine/Socket.h"

#include <arpa/inet.h>
#include <netdb.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/epoll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

#include <array>
#include <atomic>
#include <cstring>
#include <deque>
#include <future>
#include <mutex>
#include <thread>
#include <unordered_map>

#include "engine/Console.h"
#include "engine/IoThread.h"

namespace engine {

struct Address {
  sockaddr_storage data{};
  socklen_t size = 0;
};

// Owned jointly by the Socket, the list of touched links and the table of open ones, so it
// outlives a Socket that is destroyed before the I/O thread has closed the connection.
struct SocketLink {
  enum class State { Idle, LookingUp, Connecting, Connected, Ended };

  SocketEvents events;
  // Recursive, because an event may call Close, which locks it again on the same thread.
  std::recursive_mutex calling;  // held during the call of an event
  std::atomic<bool> closed{false};
  std::atomic<State> state{State::Idle};
  std::atomic<int64_t> unhandled{0};

  // Guards the queue, which callers fill on their threads and the I/O thread empties.
  std::mutex sendingLock;
  std::deque<std::shared_ptr<const Bytes>> sending;

  // These are used by the I/O thread only.
  std::future<std::deque<Address>> found;
  std::deque<Address> addresses;  // not tried yet
  int descriptor = -1;
  // Bytes of the front message that the system already took; back to 0 when that message is
  // removed.
  size_t sentOfFirst = 0;

  // Hands out a shared pointer, so the lock need not be held while the system takes the bytes. The
  // front stays the same meanwhile, since only the I/O thread removes messages.
  std::shared_ptr<const Bytes> First() {
    std::lock_guard guard(sendingLock);
    return sending.empty() ? nullptr : sending.front();
  }
  template <class... Args>
  void Tell(const std::function<void(Args...)>& event, std::type_identity_t<Args>... args) {
    // Close sets `closed` under the same lock, so no event can begin after Close has returned.
    std::lock_guard guard(calling);
    if (closed || !event) return;
    try {
      event(args...);
    } catch (...) {
      console::CaughtException("a socket's event");
    }
  }
};

namespace {

using Link = std::shared_ptr<SocketLink>;
using State = SocketLink::State;

// With `lookUp` false, `host` must be a numeric address.
std::deque<Address> Find(const std::string& host, int port, bool lookUp) {
  // Thrown inside the packaged task of Connect, so it arrives through the future and is reported
  // as a failed Lookup.
  if (port < 1 || port > 65535) throw std::runtime_error("there is no port " + std::to_string(port));
  addrinfo wanted{}, *found = nullptr;
  wanted.ai_socktype = SOCK_STREAM;
  wanted.ai_flags = AI_NUMERICSERV | (lookUp ? 0 : AI_NUMERICHOST);
  if (int error = getaddrinfo(host.c_str(), std::to_string(port).c_str(), &wanted, &found))
    throw std::runtime_error(gai_strerror(error));
  std::deque<Address> addresses;
  for (const addrinfo* next = found; next; next = next->ai_next) {
    Address& address = addresses.emplace_back();
    address.size = next->ai_addrlen;
    std::memcpy(&address.data, next->ai_addr, next->ai_addrlen);
  }
  freeaddrinfo(found);
  return addresses;
}

bool IsAddress(const std::string& host) {
  // The larger of the two address types, so the result of either attempt fits.
  in6_addr any;
  return inet_pton(AF_INET, host.c_str(), &any) == 1 || inet_pton(AF_INET6, host.c_str(), &any) == 1;
}

// Waits for edge-triggered events. After each event or call, a connection is read and written until the system has no
// more.
class Sockets {
 public:
  // Never destroyed, because name look-ups may still run when the program ends.
  static Sockets& Get() {
    static auto* sockets = new Sockets;
    return *sockets;
  }
  int Descriptor() const { return events_; }

  // Tells the I/O thread to look after this connection soon. May be called from any thread.
  void Touch(Link link) {
    {
      std::lock_guard guard(lock_);
      touched_.push_back(std::move(link));
    }
    // Comes after the link is in the list, so the woken thread finds it there.
    eventfd_write(wake_, 1);
  }

  void Serve() {
    std::array<epoll_event, 64> events;
    int count = epoll_wait(events_, events.data(), static_cast<int>(events.size()), 0);
    for (int i = 0; i < count; ++i) {
      // The pointer is only compared until the table shows that its link is open. The eventfd was
      // added with null, which is no key there. The link is copied because Release erases the
      // table's own entry while Serve still uses it.
      if (auto found = open_.find(events[static_cast<size_t>(i)].data.ptr); found != open_.end())
        Serve(Link(found->second));
    }
    // The wake-up is cleared before the list is taken. A link that is added in between costs one
    // needless round; in the reverse order its wake-up could be lost.
    eventfd_t calls;
    eventfd_read(wake_, &calls);
    std::vector<Link> touched;
    {
      std::lock_guard guard(lock_);
      // Swapped out, since Serve may call Touch, which needs this lock. Links touched from now on
      // wait for the next round.
      touched.swap(touched_);
    }
    for (const Link& link : touched) Serve(link);
  }

 private:
  Sockets() {
    epoll_event event{EPOLLIN, {nullptr}};
    epoll_ctl(events_, EPOLL_CTL_ADD, wake_, &event);
  }

  // Each step may change the state, so these are separate questions: a connection that has just
  // been made is written and read in the same round.
  void Serve(const Link& link) {
    if (link->closed) {
      // The last chance for queued messages. Tell is silent by now, and whatever the system does
      // not take is dropped by Release.
      if (link->state == State::Connected) Write(link);
      return Release(link);
    }
    if (link->state == State::LookingUp) StartConnecting(link);
    if (link->state == State::Connecting) FinishConnecting(link);
    if (link->state == State::Connected) Write(link);
    if (link->state == State::Connected) Read(link);
  }

  void StartConnecting(const Link& link) {
    // A Send during the look-up touches the link too, before there is a result.
    if (link->found.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
    try {
      link->addresses = link->found.get();
    } catch (const std::exception& error) {
      return End(link, SocketStep::Lookup, error.what());
    }
    link->state = State::Connecting;
    ConnectToNext(link);
  }

  // Needs at least one address that was not tried.
  void ConnectToNext(const Link& link) {
    Address address = link->addresses.front();
    link->addresses.pop_front();
    int descriptor = socket(address.data.ss_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    if (descriptor < 0) return FailToConnect(link, errno);
    link->descriptor = descriptor;
    open_[link.get()] = link;
    int on = 1;
    setsockopt(descriptor, IPPROTO_TCP, TCP_NODELAY, &on, sizeof(on));
    // A non-blocking connect usually answers EINPROGRESS. Nothing is missed by adding the
    // descriptor to epoll afterwards, because one that is already ready is reported when it is
    // added.
    if (connect(descriptor, reinterpret_cast<sockaddr*>(&address.data), address.size) && errno != EINPROGRESS)
      return FailToConnect(link, errno);
    epoll_event event{EPOLLIN | EPOLLOUT | EPOLLET, {link.get()}};
    epoll_ctl(events_, EPOLL_CTL_ADD, descriptor, &event);
  }

  // A server may listen on only one of its host's addresses.
  void FailToConnect(const Link& link, int error) {
    // The error that is reported is that of the last address. ConnectToNext and this method call
    // each other, but each round uses up one address, so that ends.
    if (link->addresses.empty()) return End(link, SocketStep::Connect, std::strerror(error));
    CloseDescriptor(link);
    ConnectToNext(link);
  }

  void FinishConnecting(const Link& link) {
    // Without this question a link touched too early would pass for connected, because SO_ERROR is
    // also 0 while the attempt still runs.
    pollfd ready{link->descriptor, POLLOUT, 0};
    if (poll(&ready, 1, 0) != 1) return;
    int error = 0;
    socklen_t size = sizeof(error);
    getsockopt(link->descriptor, SOL_SOCKET, SO_ERROR, &error, &size);
    if (error != 0) return FailToConnect(link, error);
    link->state = State::Connected;
    link->Tell(link->events.connected);
  }

  // Sends until the queue is empty or the system is full; epoll reports when there is room again.
  // If 60000 of 100000 bytes are taken, the next turn offers the other 40000, and only then is the
  // message removed. So one message can cause several `sent` events.
  void Write(const Link& link) {
    while (auto bytes = link->First()) {
      size_t& done = link->sentOfFirst;
      ssize_t sent = send(link->descriptor, bytes->data() + done, bytes->size() - done, MSG_NOSIGNAL);
      if (sent < 0 && errno == EINTR) continue;
      if (sent < 0 && errno == EAGAIN) return;
      if (sent < 0) return End(link, SocketStep::Send, std::strerror(errno));
      done += static_cast<size_t>(sent);
      if (done == bytes->size()) {
        done = 0;
        std::lock_guard guard(link->sendingLock);
        link->sending.pop_front();
      }
      link->Tell(link->events.sent, static_cast<size_t>(sent));
    }
  }

  void Read(const Link& link) {
    // At most 16 times 65536 bytes, which is 1 MiB, for each connection in a round. Epoll does not
    // repeat an event for data that was left unread, so leaving early needs the Touch below. A
    // pause for unhandled bytes needs none, as Handled touches the link.
    for (int turn = 0; turn < 16; ++turn) {
      if (link->unhandled >= Socket::kMostUnhandled || link->closed) return;
      ssize_t got = recv(link->descriptor, buffer_.data(), buffer_.size(), 0);
      if (got < 0 && errno == EINTR) continue;
      if (got < 0 && errno == EAGAIN) return;
      if (got <= 0) return End(link, SocketStep::Receive, got < 0 ? std::strerror(errno) : "");
      // Counted before the event, which may already call Handled. The event must copy what it
      // wants to keep, since all connections share the buffer.
      link->unhandled += got;
      link->Tell(link->events.received, std::span<const uint8_t>(buffer_.data(), static_cast<size_t>(got)));
    }
    Touch(link);  // there may be more to read, but the other connections get their turn first
  }

  void End(const Link& link, SocketStep step, const std::string& problem) {
    // Released first, so the event already finds the connection ended.
    Release(link);
    link->Tell(link->events.ended, step, problem);
  }

  void Release(const Link& link) {
    link->state = State::Ended;
    {
      std::lock_guard guard(link->sendingLock);
      link->sending.clear();
    }
    CloseDescriptor(link);
  }

  void CloseDescriptor(const Link& link) {
    // May be called again: the second call finds -1 and does nothing.
    if (link->descriptor < 0) return;
    shutdown(link->descriptor, SHUT_RDWR);
    close(std::exchange(link->descriptor, -1));
    open_.erase(link.get());
  }

  int events_ = epoll_create1(EPOLL_CLOEXEC);
  int wake_ = eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC);
  std::mutex lock_;
  std::vector<Link> touched_;
  std::unordered_map<void*, Link> open_;
  std::array<uint8_t, 65536> buffer_;
};

}  // namespace

int io::SocketsDescriptor() { return Sockets::Get().Descriptor(); }
void io::ServeSockets() { Sockets::Get().Serve(); }

Socket::Socket(SocketEvents events) : link_(std::make_shared<SocketLink>()) { link_->events = std::move(events); }

void Socket::Close() {
  {
    // A caller must not hold a lock that a running event waits for, or neither gets on.
    std::lock_guard guard(link_->calling);  // waits for a running event, even if already closed
    if (link_->closed.exchange(true)) return;
  }
  if (link_->state != State::Idle) Sockets::Get().Touch(link_);
}

void Socket::Connect(const std::string& host, int port) {
  bool lookUp = !IsAddress(host);
  std::packaged_task<std::deque<Address>()> find([=] { return Find(host, port, lookUp); });
  // The future and the state are set before the task can run, because its Touch may make the I/O
  // thread look at both at once.
  link_->found = find.get_future();
  link_->state = State::LookingUp;
  io::Start();
  auto run = [link = link_, find = std::move(find)]() mutable {
    find();
    Sockets::Get().Touch(std::move(link));
  };
  // A name look-up can take long, so it gets a thread of its own instead of blocking the I/O thread.
  if (lookUp)
    std::thread(std::move(run)).detach();
  else
    run();
}

bool Socket::IsConnecting() const {
  return !link_->closed && (link_->state == State::LookingUp || link_->state == State::Connecting);
}
bool Socket::IsConnected() const { return !link_->closed && link_->state == State::Connected; }

void Socket::Send(std::shared_ptr<const Bytes> bytes) {
  if (bytes->empty()) return;
  {
    // Also works before the connection is made: messages wait here until Serve finds it connected.
    std::lock_guard guard(link_->sendingLock);
    link_->sending.push_back(std::move(bytes));
  }
  Sockets::Get().Touch(link_);
}

size_t Socket::Waiting() const {
  std::lock_guard guard(link_->sendingLock);
  return link_->sending.size();
}

void Socket::Handled(size_t count) {
  // Only the call that crosses the limit wakes the reader. From 67108900 unhandled bytes,
  // Handled(100) leaves 67108800, below the limit of 67108864, and touches the link; the next call
  // does not.
  int64_t before = link_->unhandled.fetch_sub(static_cast<int64_t>(count));
  if (before >= kMostUnhandled && before - static_cast<int64_t>(count) < kMostUnhandled) Sockets::Get().Touch(link_);
}

void Socket::Keeps(size_t more) { link_->unhandled += static_cast<int64_t>(more); }

}  // namespace engine
