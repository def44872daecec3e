#pragma once

#include <atomic>
#include <cstdint>

// How often this program has asked for memory; to show what allocates nothing.
extern std::atomic<uint64_t> allocations;
