#pragma once

namespace foundation {

// An address that leads into the game or out of it: scheme://host/path?name=value&…
struct Link {
  std::string scheme, host, path;                          // path: empty, or begins with a slash
  std::vector<std::pair<std::string, std::string>> query;  // decoded, in their order

  static std::optional<Link> Parse(std::string_view url);
  const std::string* Find(std::string_view name) const;  // the first of that name in any letter case, or null
};

}  // namespace foundation
