#pragma once

#include "metagame/caches/metagame_cache.h"

namespace metagame {

// The local player, as screens and clients read him.
class IMetagamePlayerCacheReadonly : public MetagameCache<IMetagamePlayerCacheReadonly> {
 public:
  virtual const std::string& PublicId() const = 0;
  virtual const std::string& Name() const = 0;
  virtual const std::string& ProviderUserPicUrl() const = 0;
  virtual int32_t Trophies() const = 0;
  virtual int32_t TotalMatches() const = 0;
};

// What a request will have changed is applied at once, before its answer. Observers hear of it after
// NotifyObservers.
class IMetagamePlayerCache : public IMetagamePlayerCacheReadonly {
 public:
  virtual void AddTrophies(int32_t trophiesDelta) = 0;
  virtual void AddSoftCurrency(int32_t value) = 0;
  virtual void AddHardCurrency(int32_t value) = 0;
  virtual void RemoveHardCurrency(int32_t value) = 0;
};

}  // namespace metagame
