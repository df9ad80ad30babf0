/*
 * Holds the player's event tokens as amounts by kind. A full list, fetched from the back end or
 * handed over as JSON, replaces the whole map, while rewards and spending change single amounts in
 * between. Both ways end by notifying observers. A separate map from kind to event answers whether
 * an event takes the tokens now.
 */
#include "metagame/caches/player_tokens_cache.h"

#include "engine/core/fields.h"
#include "engine/core/text.h"
#include "platform/modules/logger.h"

namespace {

struct LoadPlayerTokensPayload {
  std::vector<metagame::PlayerToken> PlayerTokens;
};

}  // namespace

FIELDS(metagame::PlayerToken, {"amount", &R::Amount}, {"tokenKind", &R::Kind})
FIELDS(LoadPlayerTokensPayload, {"PlayerTokens", &R::PlayerTokens})

namespace metagame {

std::vector<PlayerToken> ReadPlayerTokens(const json::Value& data) {
  return json::Read<LoadPlayerTokensPayload>(data, json::Lenient, "player tokens").PlayerTokens;
}

core::Task<> PlayerTokensCache::UpdateData() {
  std::vector<PlayerToken> tokens;
  Amounts known;
  // With 5 tokens held, a spend of 2 during the wait leaves 3, so the map differs from the copy,
  // the answer is dropped and a new one is requested.
  do {
    known = _amounts;  // the answer doesn't contain tokens that the player wins or spends meanwhile
    tokens = co_await _client->Get();
  } while (!std::ranges::equal(_amounts, known));
  Replace(tokens);
}

void PlayerTokensCache::UpdateCache(const json::Value& data) { Replace(ReadPlayerTokens(data)); }

void PlayerTokensCache::Replace(const std::vector<PlayerToken>& tokens) {
  // Filled aside first, so that a kind that stands twice throws before the held amounts change or
  // observers are told.
  Amounts amounts;
  for (const PlayerToken& token : tokens)
    if (!amounts.try_emplace(token.Kind, token.Amount).second)
      throw core::DuplicateKey("player tokens: " + token.Kind + " stands there twice");
  _amounts = std::move(amounts);
  NotifyObservers();
}

void PlayerTokensCache::Log(int32_t delta, const std::string& kind) const {
  if (_analytics) _analytics(delta, kind, GetAmountOf(kind));
}

void PlayerTokensCache::AddTokenReward(const Amounts& reward) {
  for (const auto& [kind, amount] : reward) {
    // Logged before the change because analytics gets the earlier balance: with 10 held and 5 won
    // it receives 5, the kind and 10.
    Log(amount, kind);
    _amounts[kind] += amount;
  }
  NotifyObservers();
}

void PlayerTokensCache::Consume(int32_t amount, const std::string& kind) {
  Log(-amount, kind);
  // A kind that the player doesn't hold stays absent instead of getting a negative entry.
  if (const auto held = _amounts.find(kind); held != _amounts.end()) held->second -= amount;
  NotifyObservers();
}

void PlayerTokensCache::AddAvailability(std::shared_ptr<const IPlayerTokensAvailability> owner) {
  const std::string kind = owner->TokenKind();
  if (core::IsBlank(kind))
    platform::Logger::LogError("Attempting to set availability for token kind with no name");
  else
    _owners[kind] = std::move(owner);
}

int32_t PlayerTokensCache::GetAmountOf(std::string_view kind) const {
  const auto held = _amounts.find(kind);
  return held == _amounts.end() ? 0 : held->second;
}

std::vector<PlayerToken> PlayerTokensCache::GetTokens() const {
  std::vector<PlayerToken> tokens;
  for (const auto& [kind, amount] : _amounts) tokens.push_back({amount, kind});
  return tokens;
}

bool PlayerTokensCache::CheckTokenAvailability(std::string_view kind) const {
  const auto owner = _owners.find(kind);
  return owner != _owners.end() && owner->second->CheckEventAvailability();
}

}  // namespace metagame
