#pragma once

#include "metagame/caches/metagame_cache.h"

namespace metagame {

// The local player, for screens and clients that only read.
class IMetagamePlayerCacheReadonly : public MetagameCache<IMetagamePlayerCacheReadonly> {
 public:
  virtual const std::string& PublicId() const = 0;
  virtual const std::string& Name() const = 0;
  virtual const std::string& ProviderUserPicUrl() const = 0;
  virtual int32_t Trophies() const = 0;
  virtual int32_t TotalMatches() const = 0;
  virtual int32_t Wins() const = 0;
};

// Clients apply the expected changes of a request at once, without waiting for its answer. Observers aren't
// told until NotifyObservers.
class IMetagamePlayerCache : public IMetagamePlayerCacheReadonly {
 public:
  virtual void AddTrophies(int32_t trophiesDelta) = 0;
  virtual void AddSoftCurrency(int32_t value) = 0;
  virtual void AddHardCurrency(int32_t value) = 0;
  virtual void RemoveHardCurrency(int32_t value) = 0;
};

}  // namespace metagame
