#pragma once

#include <atomic>
#include <cstdint>

// Counts how often the program allocates memory, to prove that something allocates nothing.
extern std::atomic<uint64_t> allocations;
