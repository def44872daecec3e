#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <filesystem>

#include "gameserver/GameServer.h"
#include "simrun/RaceSetup.h"

static constexpr char kHelp[] =
    R"(gameserver [options]

Stands in for the game's servers on this machine: it answers a sign-in, brings players together for races over the
internet, referees these races, and sends every other message back.

It is no real server. It keeps no accounts: whoever signs in is believed. It encrypts nothing, ranks nobody, remembers
nothing, and listens on 127.0.0.1 alone.

  --port N         instead of 9000; 0 takes any free one. Races have the same port, for datagrams
  --tells N        sends players to this port for their races, where something stands in between
  --laps N         a race has so many instead of 3
  --late SECONDS   answers come so much later
  --silent         takes every message and answers none
  --damaged        sends an unknown message and one that is cut off before each answer
  --gone N         hangs up in the middle of its Nth answer
)";

int main(int argc, char** argv) {
  std::setvbuf(stdout, nullptr, _IOLBF, 0);  // line by line, because the program that started it reads along
  int port = 9000;
  GameServer::Races races;
  GameServer::Manner manner;
  for (int i = 1; i < argc; ++i) {
    // It looks at the current i with each call, so a branch may step on to its value only after
    // its name has matched.
    auto is = [&](const char* name) { return std::strcmp(argv[i], name) == 0; };
    // Null after the last argument. A trailing --port therefore matches no branch and ends as an
    // unknown option.
    const char* value = i + 1 < argc ? argv[i + 1] : nullptr;
    if (is("--help")) return std::fputs(kHelp, stdout), 0;
    if (is("--silent"))
      manner.silent = true;
    else if (is("--damaged"))
      manner.damaged = true;
    else if (is("--port") && value)
      port = std::atoi(argv[++i]);
    else if (is("--tells") && value)
      races.port = std::atoi(argv[++i]);
    else if (is("--laps") && value)
      races.laps = std::clamp(std::atoi(argv[++i]), 1, 99);
    else if (is("--late") && value)
      manner.lateSeconds = std::atof(argv[++i]);
    else if (is("--gone") && value)
      manner.goneAfter = std::atoi(argv[++i]);
    else
      return std::fprintf(stderr, "what is %s? See gameserver --help\n", argv[i]), 2;
  }
  try {
    // The content lies beside the program's directory: /a/bin/gameserver reads /a/content,
    // wherever it was started from.
    RaceSetup::Open(std::filesystem::canonical("/proc/self/exe").parent_path().parent_path().string() + "/content");
    GameServer server(port, races, manner);
    // Asks the server for its port, because with --port 0 the number is known only now.
    std::printf("listening on 127.0.0.1:%d\n", server.Port());
    server.Run();
  } catch (const std::exception& error) {
    std::fprintf(stderr, "gameserver: %s\n", error.what());
    return 1;
  }
}
