// Downloads that go wrong, against a server that does as the test says.
#include <dlfcn.h>
#include <gtest/gtest.h>
#include <netdb.h>

#include <atomic>
#include <thread>

#include "Peer.h"
#include "app/Types.h"
#include "engine/Frame.h"
#include "net/NetworkUtils.h"
#include "net/WWWLoaderEx.h"
#include "scripting/ScriptState.h"

using namespace engine;

// The system's look-up of names, but with a name server that says nothing about "silent.test" for fifteen seconds, and
// that knows two addresses of "two.test".
static std::atomic<int> silentLookUps = 0;
// An extern "C" definition in the program itself is found by the dynamic linker ahead of the C
// library's, so look-ups made by the network code land here without that code knowing of the test.
extern "C" int getaddrinfo(const char* host, const char* port, const addrinfo* wanted, addrinfo** found) {
  // The host may be null by the rules of getaddrinfo, and a string_view must not be made from a
  // null pointer.
  const std::string_view name = host ? host : "";
  if (name == "silent.test") {
    // Counted before the sleep, so that AskSilentNameServer can tell that a look-up has begun
    // while it is still stuck.
    ++silentLookUps;
    std::this_thread::sleep_for(std::chrono::seconds(15));
    return EAI_AGAIN;
  }
  // RTLD_NEXT asks for the definition that comes after this one. A plain call of getaddrinfo would
  // come back here without end.
  static auto* system = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
  if (name != "two.test") return system(host, port, wanted, found);
  int error = system("127.0.0.2", port, wanted, found);
  return error ? error : system("127.0.0.1", port, wanted, &(*found)->ai_next);
}

namespace {

// The transfers have a thread of their own, so the test itself can be the server.
class Server : public Peer {
 public:
  // Naming the port as well lets two servers share a port number on different loopback addresses,
  // so that a change of address alone decides which of them is asked.
  explicit Server(const char* ip = "127.0.0.1", int port = 0) : Peer(16, ip, port) {}

  // Target and host of the next request.
  std::string Hear() {
    // Accept closes the connection before and waits for a new one, so every call hears a new
    // connection, not a second request on the old one.
    Accept();
    std::string request;
    // One byte at a time, so that reading stops right behind the blank line that ends the headers.
    // An empty Receive means that the connection ended or five seconds passed, and it ends the
    // loop too.
    for (std::string byte; !request.ends_with("\r\n\r\n") && !(byte = Receive(1)).empty();) request += byte;
    auto between = [&](std::string_view from, const char* to) {
      size_t begin = request.find(from) + from.size();
      return request.substr(begin, request.find(to, begin) - begin);
    };
    // "GET /f HTTP/1.1" with "Host: a:80" becomes "/f a:80". Searching for "ost: " leaves the case
    // of the first letter open. When no request came, "nothing" makes the comparison fail with
    // readable text.
    return request.empty() ? "nothing" : between("GET ", " ") + " " + between("ost: ", "\r\n");
  }
};

// The length is given apart from the body, so that a reply can promise more than it brings.
std::string Reply(const std::string& status, const std::string& body, size_t length) {
  return "HTTP/1.1 " + status + "\r\nContent-Length: " + std::to_string(length) + "\r\n\r\n" + body;
}
// kCut promises 8 bytes and brings 4. The closing of the connection after it is what makes the
// download a failure, although its status is 200.
const std::string kBroken = Reply("500 Oops", "", 0), kCut = Reply("200 OK", "half", 8);

template <class F>
void FramesUntil(F done) {
  // The limit is real time, since the frames themselves pass no game time. Running out of it is
  // not reported here, so the caller has to check what it waited for.
  auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
  while (!done() && std::chrono::steady_clock::now() < end) frame::Run(0);
}

// Answers each attempt in the same way; tells what was asked for, up to the end of the download.
std::string Attempts(WWWLoaderEx& loader, Server& server, const std::string& reply, int count) {
  std::string heard;
  for (int i = 0; i < count; ++i) {
    heard += server.Hear() + ", ";
    server.Send(reply);
    server.Close();
    // Kept for comparison: a loader that goes on to another attempt has another www(), and that is
    // how the end of a failed attempt shows. IsDone has to be asked in the frames, because asking
    // is what moves the loader on.
    auto attempt = loader.www();
    FramesUntil([&] { return loader.IsDone() || loader.www() != attempt; });
  }
  return heard;
}
// The first attempt goes without a number and the others carry 2 to 5: "/f h, /f?_retry=2 h, " and
// so on up to 5.
std::string Five(const std::string& path, const std::string& host) {
  std::string all = path + " " + host + ", ";
  for (const char* number : {"2", "3", "4", "5"}) all += path + "?_retry=" + number + " " + host + ", ";
  return all;
}

}  // namespace

TEST(WWWLoaderExTest, TriesTheUrlThenTheBackupAddress) {
  // The backup listens on the same port number, for the loader changes the address and keeps the
  // port.
  Server server, backup("127.0.0.2", server.port);
  std::string host = "content.localhost:" + std::to_string(server.port);
  // The path repeats the name of the host, so a replacement that reached beyond the host would
  // show in what the servers hear.
  WWWLoaderEx loader("http://" + host + "/content.localhost", 100, "127.0.0.2");
  EXPECT_EQ(Attempts(loader, server, kBroken, 5), Five("/content.localhost", host));
  // Five failures use up the URL, but the backup address is still to be tried.
  EXPECT_FALSE(loader.IsDone());
  EXPECT_EQ(Attempts(loader, backup, kCut, 5), Five("/content.localhost", host));
  EXPECT_TRUE(loader.IsDone() && loader.HasError());
  // The 100 given to the constructor counts as loaded once the loader is done, even when it
  // failed.
  EXPECT_EQ(loader.GetLoaded(), 100);
}

TEST(WWWLoaderExTest, TriesTheAddressThenTheUrl) {
  Server server, first("127.0.0.2", server.port);
  std::string host = "content.localhost:" + std::to_string(server.port);
  // With a text in second place the address goes first and the URL is what it falls back on.
  WWWLoaderEx loader("http://" + host + "/f", "127.0.0.2", "");
  EXPECT_EQ(Attempts(loader, first, kBroken, 5), Five("/f", host));
  // One attempt is enough here. It comes without "_retry", because the count starts again with the
  // change from address to URL.
  EXPECT_EQ(Attempts(loader, server, Reply("200 OK", "whole", 5), 1), "/f " + host + ", ");
  EXPECT_TRUE(loader.IsDone() && !loader.HasError());
  EXPECT_EQ(loader.Text(), "whole");
  loader.Dispose();
  EXPECT_FALSE(loader.Bytes());
}

// A 404 or 403 ends the download after one attempt, although four more and a backup address would
// be left. The same goes for a missing file and for a host name that cannot exist.
TEST(WWWLoaderExTest, SomeErrorsAreFinalAtOnce) {
  Server server;
  std::string url = "http://127.0.0.1:" + std::to_string(server.port) + "/f";
  for (const char* status : {"404 Not Found", "403 Forbidden"}) {
    WWWLoaderEx loader(url, 0, "127.0.0.2");
    Attempts(loader, server, Reply(status, "", 0), 1);
    EXPECT_TRUE(loader.IsDone()) << status;
    // The text of the error begins with the status code, so its first three characters are
    // compared.
    EXPECT_EQ(loader.Error().substr(0, 3), std::string(status).substr(0, 3));
  }
  // No name is that long, so nobody is asked for it.
  for (const std::string& lost : {std::string("file:///nowhere/f"), "http://" + std::string(64, 'x') + "/f"}) {
    WWWLoaderEx loader(lost, 0, "127.0.0.2");
    auto attempt = loader.www();
    FramesUntil([&] { return loader.IsDone(); });
    // An unchanged www() shows that no second attempt was begun.
    EXPECT_TRUE(loader.HasError() && loader.www() == attempt) << loader.Error();
  }
}

TEST(WWWLoaderExTest, StartsAnewOnlyWhenNothingComes) {
  Server server;
  std::string url = "http://127.0.0.1:" + std::to_string(server.port) + "/f?a=b";
  // TimeOut is static and so shared by all loaders, which is why the end of this test sets it back
  // to 10.
  WWWLoaderEx::TimeOut = 0;  // whoever asks without anything new has waited for too long
  WWWLoaderEx silent(url, 0, "");
  EXPECT_FALSE(silent.IsDone());
  // The address has a query already, so the number is joined with "&" instead of "?".
  EXPECT_EQ(silent.Url(), url + "&_retry=2");
  // The first question above began attempt 2. These four begin 3, 4 and 5, and the last finds no
  // attempt left and gives up.
  for (int i = 0; i < 4; ++i) silent.IsDone();
  EXPECT_EQ(silent.Error(), "time out");

  Server slow;
  WWWLoaderEx loader("http://127.0.0.1:" + std::to_string(slow.port) + "/f", 0, "");
  slow.Hear();
  // A chunked reply has no Content-Length, so the loader can judge progress by the bytes received
  // but not by a share of the whole.
  slow.Send("HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n");
  auto www = loader.www();
  for (int64_t i = 1; i <= 3; ++i) {
    slow.Send("1\r\nx\r\n");
    // The byte must have arrived before the loader is asked. With a TimeOut of 0, a question
    // without news would start the download anew and lose the x's so far.
    FramesUntil([&] { return www->received == i; });
    EXPECT_FALSE(loader.IsDone());
  }
  slow.Send("0\r\n\r\n");
  // This waits on the request itself and not on loader.IsDone(), for the same reason: asking the
  // loader too early would count as a time-out.
  FramesUntil([&] { return www->isDone; });
  EXPECT_TRUE(loader.IsDone());
  EXPECT_EQ(loader.Text(), "xxx");
  EXPECT_EQ(loader.www(), www) << "the length was unknown, but it went on";
  WWWLoaderEx::TimeOut = 10;
}

TEST(HttpTest, NamesOfFilesMayHaveSpaces) {
  Server server;
  std::string host = "127.0.0.1:" + std::to_string(server.port);
  auto request = Fetch("http://" + host + "/my own notes.txt");
  // Hear takes the target up to the first blank, so a space that was sent as it is would cut the
  // path to "/my".
  EXPECT_EQ(server.Hear(), "/my%20own%20notes.txt " + host);
}

static std::shared_ptr<HttpRequest> AskSilentNameServer(float timeoutSeconds) {
  auto request = std::make_shared<HttpRequest>();
  request->url = "http://silent.test/";
  request->timeoutSeconds = timeoutSeconds;
  // Noted before sending. Taken afterwards, it might include this look-up already, and the wait
  // below would see no change.
  int before = silentLookUps;
  request->Send();
  FramesUntil([&] { return silentLookUps > before; });
  return request;
}

// A look-up of silent.test blocks for 15 seconds and the limit here is 8, so the test passes if
// neither the time-out, the cancelling nor the other download waits for one of them.
TEST(HttpTest, ASilentNameServerHoldsUpNobodyElse) {
  auto begin = std::chrono::steady_clock::now();
  auto lost = AskSilentNameServer(0.2f), givenUp = AskSilentNameServer(0);
  givenUp->Cancel();
  FramesUntil([&] { return lost->isDone; });
  EXPECT_FALSE(lost->Succeeded());
  // A file needs no name server, so the outcome hangs on whether the transfers go on beside the
  // stuck look-ups.
  auto other = Fetch("file://" SOURCE_DIR "/README.md");
  FramesUntil([&] { return other->isDone; });
  EXPECT_TRUE(other->Succeeded());
  EXPECT_LT(std::chrono::steady_clock::now() - begin, std::chrono::seconds(8));
}

TEST(HttpTest, ADownloadThatIsGivenUpEndsAlthoughTheServerIsSilent) {
  Server server;
  auto request = Fetch("http://127.0.0.1:" + std::to_string(server.port) + "/f");
  server.Hear();
  request->Cancel();
  // The request was heard and left unanswered, so an end of the connection can come from the
  // client alone.
  EXPECT_TRUE(server.IsLeft());
}

TEST(HttpDeathTest, ASilentNameServerDoesNotHoldUpQuitting) {
  // The threadsafe style starts the test program anew for the child instead of going on from a
  // bare fork, in which the threads of the parent would be missing.
  testing::FLAGS_gtest_death_test_style = "threadsafe";
  auto quit = [] {
    auto request = AskSilentNameServer(0);
    // An exit that waited for the 15 second look-up would be killed by SIGALRM after 8, and that
    // is not an exit with code 0.
    alarm(8);  // ends a program that does not end by itself
    std::exit(0);
  };
  EXPECT_EXIT(quit(), testing::ExitedWithCode(0), "");
}

// The host is replaced where it stands as host, not in the path or query; a port stays and an IPv6
// address gets brackets. localhost and plain addresses are left alone but still reported as host.
// For https, or a line break inside the host, the URL comes back unchanged and host is empty.
TEST(NetworkUtilsTest, OnlyTheHostIsReplaced) {
  struct Case {
    const char *url, *ips, *replaced, *host;
  } cases[] = {
      {"http://a.b/a.b?x=a.b", "1.2.3.4", "http://1.2.3.4/a.b?x=a.b", "a.b"},
      {"http://a.b:8000/f", "1.2.3.4", "http://1.2.3.4:8000/f", "a.b:8000"},
      {"http://a.b", "fe80::1", "http://[fe80::1]", "a.b"},
      {"http://localhost:8000/f", "1.2.3.4", "http://localhost:8000/f", "localhost:8000"},
      {"http://[::1]:8000/f", "1.2.3.4", "http://[::1]:8000/f", "[::1]:8000"},
      {"https://a.b/f", "1.2.3.4", "https://a.b/f", ""},
      {"http://a.b\r\nx: y/f", "1.2.3.4", "http://a.b\r\nx: y/f", ""},
  };
  for (const Case& c : cases) {
    std::string host;
    EXPECT_EQ(NetworkUtils::ReplaceHost2Ip(c.url, c.ips, host), c.replaced);
    EXPECT_EQ(host, c.host) << c.url;
  }
  EXPECT_EQ(NetworkUtils::GetIpType("10.0.0.1"), 2);
  EXPECT_EQ(NetworkUtils::GetIpType("fe80::1"), 23);
  EXPECT_EQ(NetworkUtils::GetIpType("a.b"), -1);
  EXPECT_EQ(NetworkUtils::GetIpType(""), -1);
}

// ---- requests of the scripts ----

TEST(WebRequestHelperTest, ScriptsHearOfEveryAnswer) {
  app::RegisterAllTypes();
  scripting::ScriptState state;
  state.ExposeTypes();
  Server server;
  state.Set("url", "http://127.0.0.1:" + std::to_string(server.port) + "/f");
  // Clears told, starts the request by script, plays the server, then pumps frames until the
  // callback has set told. That also means a script must call tell with something, or the wait
  // runs to its end.
  auto run = [&](const char* script, const std::string& reply) {
    state.Run("told = nil function tell(...) told = table.concat({...}, ' ') end " + std::string(script), "=test");
    server.Hear();
    server.Send(reply);
    server.Close();
    FramesUntil([&] { return !state.Run("return told", "=test").IsNone(); });
    return state.Run("return told", "=test").ToText();
  };
  const char* get = "WebRequestHelper.Get(url, function(ok, text) tell(tostring(ok), text) end)";
  EXPECT_EQ(run(get, Reply("200 OK", "text", 4)), "true text");
  EXPECT_EQ(run(get, Reply("500 Oops", "page", 4)), "true page") << "any answer counts";
  // The wording of the error is left open; just the flag in front of it is compared.
  EXPECT_EQ(run(get, kCut).substr(0, 6), "false ");

  const char* load =
      "WebRequestHelper.DownLoad(url, nil, function(bytes, e) tell(bytes or 'none', e and 'error' or '') end)";
  // The zero byte has to survive the way into Lua and back, hence the explicit lengths. The fourth
  // byte is the blank that table.concat puts before the empty second value.
  EXPECT_EQ(run(load, Reply("200 OK", std::string("a\0b", 3), 3)), std::string("a\0b ", 4));
  EXPECT_EQ(run(load, kCut), "none error");

  // request is a global of the scripts on purpose: the next script sends the same object again.
  const char* send = R"(request = HttpRequest() request.url = url request:SetHeader('Accept', 'x')
                        WebRequestHelper.Send(request, function() tell(request.status, request.data, request.received) end))";
  EXPECT_EQ(run(send, Reply("200 OK", "here", 4)), "200 here 4");
  const char* sendAgain = "WebRequestHelper.Send(request, function() tell(request.status, request.data) end)";
  // The second answer has to replace status and data of the first, 200 and "here".
  EXPECT_EQ(run(sendAgain, Reply("404 Not Found", "gone", 4)), "404 gone");

  // A server that does not answer costs the time-out and no more.
  state.Run("told = nil WebRequestHelper.TimeOut = 1 " + std::string(get), "=test");
  server.Hear();
  FramesUntil([&] { return !state.Run("return told", "=test").IsNone(); });
  EXPECT_EQ(state.Run("return told", "=test").ToText().substr(0, 6), "false ");
  state.Run("WebRequestHelper.TimeOut = 5", "=test");
  EXPECT_EQ(state.Run("return request.error and not HttpRequest().error", "=test"), Value(true))
      << "nil, not an empty text";
  frame::Shutdown();
}
