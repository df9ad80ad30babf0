/*
 * Makes random numbers from random bytes, and ids from UniqueId.
 */
#include "foundation/values/generators.h"

#include "foundation/security/crypto.h"
#include "foundation/security/unique_id.h"

namespace foundation {

double RandomGenerator::GenerateRandom() const {
  std::array<uint8_t, 8> bytes;
  FillRandom(bytes);
  // A double holds 53 bits exactly, so the largest result is 1 - 2^-53 and never 1.
  return static_cast<double>(std::bit_cast<uint64_t>(bytes) >> 11) * 0x1p-53;
}

std::string GuidGenerator::GenerateId() const { return UniqueId::Generate().ToString(); }

}  // namespace foundation
