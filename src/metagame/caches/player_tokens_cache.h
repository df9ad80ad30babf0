/*
 * Declares the store of event tokens and the two roles it depends on: a client that fetches the
 * tokens, and events that say whether they take their kind now. A kind is worth presenting if at
 * least one token is held or its event takes tokens. The client and the analytics can be set after
 * construction, but there must be a client before UpdateData is called.
 */
#pragma once

#include "engine/core/object.h"
#include "engine/core/ordered_map.h"
#include "engine/core/task.h"
#include "metagame/caches/metagame_cache.h"
#include "metagame/model/events/tickets.h"

namespace metagame {

// An event that takes one kind of tokens.
class IPlayerTokensAvailability {
 public:
  virtual ~IPlayerTokensAvailability() = default;
  virtual bool CheckEventAvailability() const = 0;  // whether the event takes its tokens now
  virtual std::string TokenKind() const = 0;
};

// Has to deliver the complete list, since the cache replaces its whole map with the answer.
class IPlayerTokensClient {
 public:
  virtual ~IPlayerTokensClient() = default;
  virtual core::Task<std::vector<PlayerToken>> Get() = 0;
};

// The player's tokens for events.
class IPlayerTokensCache : public MetagameCache<IPlayerTokensCache> {
 public:
  using Amounts = core::OrderedMap<std::string, int32_t>;  // by kind
  using Analytics = std::function<void(int32_t delta, std::string_view kind, int32_t balanceBefore)>;

  virtual void SetAnalytics(Analytics analytics) = 0;
  virtual core::Task<> UpdateData() = 0;  // asks the back end
  virtual void AddTokenReward(const Amounts& reward) = 0;
  virtual void Consume(int32_t amount, const std::string& kind) = 0;  // callers check the amount first
  // A later event with the same kind takes the place of the earlier one. A blank kind is logged
  // and not registered.
  virtual void AddAvailability(std::shared_ptr<const IPlayerTokensAvailability> owner) = 0;

  // 0 for a kind that isn't held.
  virtual int32_t GetAmountOf(std::string_view kind) const = 0;
  virtual std::vector<PlayerToken> GetTokens() const = 0;
  virtual bool CheckTokenAvailability(std::string_view kind) const = 0;  // whether an event takes them now
  bool ShouldPresentTokens(std::string_view kind) const {
    return GetAmountOf(kind) >= 1 || CheckTokenAvailability(kind);
  }
};

class PlayerTokensCache final : public IPlayerTokensCache, public core::Object {
 public:
  explicit PlayerTokensCache(std::shared_ptr<IPlayerTokensClient> client = nullptr)
      : _client(std::move(client)) {}

  void SetClient(std::shared_ptr<IPlayerTokensClient> client) { _client = std::move(client); }
  void SetAnalytics(Analytics analytics) override { _analytics = std::move(analytics); }
  core::Task<> UpdateData() override;
  void UpdateCache(const json::Value& data);  // {"PlayerTokens": [{"amount", "tokenKind"}]}
  void AddTokenReward(const Amounts& reward) override;
  void Consume(int32_t amount, const std::string& kind) override;
  void AddAvailability(std::shared_ptr<const IPlayerTokensAvailability> owner) override;

  int32_t GetAmountOf(std::string_view kind) const override;
  std::vector<PlayerToken> GetTokens() const override;
  bool CheckTokenAvailability(std::string_view kind) const override;

 private:
  // Kinds that are missing from `tokens` are gone afterwards.
  void Replace(const std::vector<PlayerToken>& tokens);
  void Log(int32_t delta, const std::string& kind) const;

  std::shared_ptr<IPlayerTokensClient> _client;
  // May be empty, in which case nothing is logged.
  Analytics _analytics;
  Amounts _amounts;
  // Shares ownership of the events. The transparent comparison lets a string_view find its entry
  // without building a string.
  std::map<std::string, std::shared_ptr<const IPlayerTokensAvailability>, std::less<>> _owners;
};

// Reads the player's tokens from an answer.
std::vector<PlayerToken> ReadPlayerTokens(const json::Value& data);

}  // namespace metagame
