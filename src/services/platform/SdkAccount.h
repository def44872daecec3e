// The result of signing in: the player's account on the publisher's platform, and the game servers to choose from.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/Value.h"

struct ServerInformation {
  std::string ServerId, ServerName;
  int State = 0, Hot = 0, New = 0, TJ = 0, Index = 0, Port = 0;
  std::string Host;
  std::optional<std::string> OpenDateTime;  // set by scripts
};

// Data of the current login.
struct SdkCacheData {
  uint64_t Uid = 0;
  engine::Value HashValue;  // the platform's last answer with a login hash, or an empty JSON object
  std::vector<std::shared_ptr<ServerInformation>> ServerInfoList;

  SdkCacheData() { Clear(); }
  void Clear();
  // The digits of the server's id. Throws when there is no login hash.
  std::string GetServerId() const;
};

// How far the player has come on the way into the game.
struct SDKConfig {
  static constexpr int ERROR_STATUS = -1;
  static constexpr char ERROR_INFO[] = "出错";
  static inline bool gameInit = false, gameHasInited = false, gameLogin = false, gameHasLogined = false,
                     gameGetServerList = false, gameHasGetServerList = false, gameAddServerItem = false,
                     gameGetHash = false, gameHasGetHash = false, gameEnterMainGame = false, gameShowErrorPanel = false;
  static inline int errorStatus = ERROR_STATUS;
  static inline std::string errorInfor = "出错啦...", newServer = "regist_new_server", hotServer = "login_hot";
  static inline std::string HashValue, HashPid;
  static inline bool gameAllowed = true;
};

struct ServerInfoRegion {
  int id = 0;
  std::string title, login_url, report_url;
  int state = 0, is_recent = 0;
  std::string ip;
  int port = 0;
  std::string key;
  int zone = 0;

  ServerInfoRegion() = default;
  ServerInfoRegion(int id, std::string title, int state, int zone)
      : id(id), title(std::move(title)), state(state), zone(zone) {}
};
