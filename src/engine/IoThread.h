// The one thread that serves http and sockets, between the rooms that share it.
#pragma once

namespace engine::io {

// Http.cpp: starts the thread, once.
void Start();

// Socket.cpp: a descriptor that can be read whenever ServeSockets has something to do.
int SocketsDescriptor();
void ServeSockets();

}  // namespace engine::io
