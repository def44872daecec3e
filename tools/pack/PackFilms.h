// Makes films from pictures and sounds that are packed already; see PackFilms.cpp.
#pragma once

#include "Packer.h"

namespace pack {

// Reads its sources at once, and does the rest in the background.
std::future<engine::Bytes> MakeFilm(const engine::Value& body, Packer& packer);

}  // namespace pack
