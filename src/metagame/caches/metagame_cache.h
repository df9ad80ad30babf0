#pragma once

#include "engine/core/event.h"

namespace metagame {

// The base of every cache's interface, through which it is observed:
//
//   class IMetagameBagCache : public MetagameCache<IMetagameBagCache> { … };
//   bags->AddCacheObserverCallback<&BagsView::Show>(this);  // Show(const IMetagameBagCache&), now and later
//
// A cache calls NotifyObservers when it has changed. Observers are called in the order in which they were
// added.
template <class I>
class MetagameCache {
 public:
  virtual ~MetagameCache() = default;

  // Calls the observer at once, unless `addOnly` is set. An observer that is added again moves to the end.
  template <auto Method, class Owner>
  void AddCacheObserverCallback(Owner* owner, bool addOnly = false) const {
    RemoveObserverCallback<Method>(owner);
    _cacheChanged.template Add<Method>(owner);
    if (!addOnly) (owner->*Method)(Self());
  }
  template <std::invocable<const I&> Callback>
  [[nodiscard]] core::Connection AddCacheObserverCallback(Callback callback, bool addOnly = false) const {
    core::Connection connection = _cacheChanged.Add(callback);
    if (!addOnly) callback(Self());
    return connection;
  }

  template <auto Method, class Owner>
  void RemoveObserverCallback(Owner* owner) const {
    _cacheChanged.template Remove<Method>(owner);
  }

  void NotifyObservers() const { _cacheChanged.Raise(Self()); }

 private:
  const I& Self() const { return static_cast<const I&>(*this); }

  mutable core::Event<const I&> _cacheChanged;
};

}  // namespace metagame
