// Films out of pictures and sounds that have been packed; see PackFilms.cpp.
#pragma once

#include "Packer.h"

namespace pack {

// Reads all it needs at once, and takes its time for the rest.
std::future<engine::Bytes> MakeFilm(const engine::Value& body, Packer& packer);

}  // namespace pack
