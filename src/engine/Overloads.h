#pragma once

#include "engine/Types.h"

namespace engine {

// The operation that answers these arguments best, the first one among equals; none when none does. Only those count
// for which `isMeant(operation)` holds.
template <class Operations, class IsMeant>
const OperationInfo* BestOverload(const Operations& operations, Arguments arguments, IsMeant isMeant) {
  const OperationInfo* best = nullptr;
  int bestRank = 0;
  for (const OperationInfo& operation : operations) {
    int rank = isMeant(operation) ? RankOf(operation, arguments) : 0;
    if (rank > bestRank) best = &operation, bestRank = rank;
  }
  return best;
}

}  // namespace engine
