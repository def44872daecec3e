// The one thread that serves both http and sockets: what Http.cpp and Socket.cpp offer each other.
#pragma once

namespace engine::io {

// Http.cpp: starts the thread, once.
void Start();

// Socket.cpp: a descriptor that can be read whenever ServeSockets has something to do.
int SocketsDescriptor();
void ServeSockets();

}  // namespace engine::io
