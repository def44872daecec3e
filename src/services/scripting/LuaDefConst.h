/*
 * Gives the program and its scripts one set of fixed names and switches, along with a few
 * variables for the user and the socket.
 */
#pragma once

#include <string>

namespace LuaSystem {

// Names that scripts and the data folder share.
struct LuaDefConst {
  static constexpr bool DebugMode = false, ExampleMode = false, UpdateMode = true, LuaByteMode = false,
                        LuaBundleMode = true;
  static constexpr int TimerInterval = 1, GameFrameRate = 60;
  static constexpr char AppName[] = "rondel";
  static constexpr char LuaTempDir[] = "Script/Game/LuaBytes/";
  static constexpr char AppPrefix[] = "rondel_";
  static constexpr char ExtName[] = ".ab";
  static constexpr char AssetDir[] = "StreamingAssets";
  static constexpr char WebUrl[] = "http://localhost:6688/";
  static constexpr char ResPrefabPath[] = "Assets/Art/UI/Prefab";
  // A function, since the path is built from the packaged folder at run time.
  static std::string FrameworkRoot();

  // Inline, so the files that include this header share one variable.
  static inline std::string UserId;
  static inline int SocketPort = 0;
  static inline std::string SocketAddress;
};

}  // namespace LuaSystem
