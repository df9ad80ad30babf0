#include "cluster/cluster_config.h"

namespace cluster {

std::string WithoutLogin(std::string addresses) {
  for (size_t at; (at = addresses.find('@')) != std::string::npos;) {
    const size_t start = addresses.find_last_of("/,", at) + 1;  // 0 when there is none
    addresses.erase(start, at + 1 - start);
  }
  return addresses;
}

}  // namespace cluster
