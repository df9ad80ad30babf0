#pragma once

#include "match/ecs/error.h"
#include "match/ecs/feature.h"

namespace ecs {

// A system's or feature's class name.
using SystemId = std::string_view;

// Creates systems by id. That way a feature is one ordered list of ids, although its systems are defined in
// many layers. Each layer registers makers for its own systems. Ids that nobody registered are skipped: a
// server, for example, has no makers for what is only shown. A maker gets the Build: what one match's systems
// are made from.
//
//   registry.AddFeature("BallSystems", "Ball Systems", {"BallMovementSystem", "BallShadeSystem"});
//   registry.Add("BallMovementSystem",
//                [](MatchBuild& build) { return std::make_shared<BallMovementSystem>(build.Contexts); });
template <class Build>
class SystemRegistry {
 public:
  using Maker = std::function<std::shared_ptr<ISystem>(Build&)>;

  SystemRegistry() = default;
  SystemRegistry(const SystemRegistry&) = delete;  // makers of features capture `this`
  SystemRegistry& operator=(const SystemRegistry&) = delete;

  void Add(SystemId id, Maker maker) {
    if (!_makers.emplace(id, std::move(maker)).second)
      throw Error("two makers are registered for " + std::string(id));
  }
  // Replaces a registered maker, for example by that of a system that fails on purpose.
  void Replace(SystemId id, Maker maker) { _makers.at(id) = std::move(maker); }
  // Matches for which `isNeeded` returns false go without the feature.
  void AddFeature(SystemId id, std::string_view name, const std::vector<SystemId>& members,
                  std::function<bool(const Build&)> isNeeded = nullptr) {
    _members.insert(members.begin(), members.end());
    Add(id, [this, name, members, isNeeded = std::move(isNeeded)](Build& build) {
      return isNeeded && !isNeeded(build) ? nullptr : MakeFeature(std::string(name), members, build);
    });
  }

  // Null when nobody registered the id, or when its maker leaves the system out of this match.
  std::shared_ptr<ISystem> Make(SystemId id, Build& build) const {
    const auto maker = _makers.find(id);
    return maker == _makers.end() ? nullptr : maker->second(build);
  }
  std::shared_ptr<Feature> MakeFeature(std::string name, std::span<const SystemId> ids, Build& build) const {
    auto feature = std::make_shared<Feature>(std::move(name));
    for (SystemId id : ids) {
      if (auto system = Make(id, build)) feature->Add(std::move(system));
    }
    return feature;
  }
  // For systems that can't be left out: throws if nobody registered the id.
  std::shared_ptr<Feature> MakeFeature(SystemId id, Build& build) const {
    if (!_makers.contains(id)) throw Error("nobody registered " + std::string(id));
    return MakeFeature("", std::span(&id, 1), build);
  }

  // Registered returns the ids that have a maker, Members those that features list: for comparing the two.
  std::set<SystemId> Registered() const {
    std::set<SystemId> ids;
    for (const auto& [id, maker] : _makers) ids.insert(id);
    return ids;
  }
  const std::set<SystemId>& Members() const { return _members; }

 private:
  std::unordered_map<SystemId, Maker> _makers;
  std::set<SystemId> _members;
};

}  // namespace ecs
