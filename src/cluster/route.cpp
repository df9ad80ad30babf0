#include "cluster/route.h"

#include "cluster/tarrow_exception.h"

namespace cluster {

std::string Route::ToString() const {
  return (svType.empty() ? std::string() : svType + ".") + service + "." + method;
}

Route Route::FromString(std::string_view text) {
  std::vector<std::string> parts(1);
  for (const char c : text)
    if (c == '.')
      parts.emplace_back();
    else
      parts.back() += c;
  if (parts.size() == 2) return {parts[0], parts[1]};
  if (parts.size() == 3) return {parts[0], parts[1], parts[2]};
  throw TarrowException("invalid route: " + std::string(text));
}

}  // namespace cluster
