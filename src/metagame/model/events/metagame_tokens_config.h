#pragma once

#include "engine/core/ordered_map.h"

namespace json {
class Value;
}

namespace metagame {

// The kinds of tokens that events take, and how many coins players get for each expired one.
class MetagameTokensConfig {
 public:
  void UpdateConfig(const json::Value& data);

  const std::vector<std::string>& Tokens() const { return _tokens; }
  bool HasToken(std::string_view kind) const { return _coins.contains(kind); }
  int32_t CoinsPerExpiredToken(std::string_view kind) const { return _coins.at(kind); }  // throws if unknown

 private:
  std::vector<std::string> _tokens;
  core::OrderedMap<std::string, int32_t> _coins;
};

}  // namespace metagame
