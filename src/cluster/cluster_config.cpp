#include "cluster/cluster_config.h"

namespace cluster {

std::string WithoutCredentials(std::string addresses) {
  for (size_t at; (at = addresses.find('@')) != std::string::npos;) {
    const size_t start = addresses.find_last_of("/,", at) + 1;  // 0 if there is no separator (npos + 1)
    addresses.erase(start, at + 1 - start);
  }
  return addresses;
}

}  // namespace cluster
