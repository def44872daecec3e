// The connections to the game servers.
#pragma once

#include "app/Modules.h"

namespace GameNet {

// There is no connection yet: nothing comes in, and nothing has to be closed.
class NetworkControl : public Control {
 public:
  NetworkControl() : Control("GameNet.NetworkControl") {}
  void Update() {}
  void Close() {}
};

}  // namespace GameNet

struct TcpManager {
  static void Update() {}
};
