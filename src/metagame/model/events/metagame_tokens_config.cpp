/*
 * Reads token kinds and their coin rates from the "content" of a configuration answer, keeping the
 * kinds in the order in which it lists them.
 */
#include "metagame/model/events/metagame_tokens_config.h"

#include "engine/core/fields.h"

namespace metagame {
namespace {

struct TokenConfigInstance {
  std::string Type;
  int32_t CoinsPerExpiredToken = 0;
};
struct TokenConfigDto {
  std::vector<TokenConfigInstance> Instances;
};

}  // namespace
}  // namespace metagame

FIELDS(metagame::TokenConfigInstance, {"kind", &R::Type}, {"coinsPerExpiredTicket", &R::CoinsPerExpiredToken})
FIELDS(metagame::TokenConfigDto, {"tickets", &R::Instances})

namespace metagame {

void MetagameTokensConfig::UpdateConfig(const json::Value& data) {
  // Filled apart from the current object, so that a failed read leaves the old kinds and rates
  // untouched.
  MetagameTokensConfig read;
  for (auto& [kind, coins] :
       json::Read<TokenConfigDto>(data.At("content"), json::Complete, "tokens").Instances) {
    read._coins.Add(kind, coins);
    read._tokens.push_back(kind);
  }
  *this = std::move(read);
}

}  // namespace metagame
