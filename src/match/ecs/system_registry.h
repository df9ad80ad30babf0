#pragma once

#include "match/ecs/error.h"
#include "match/ecs/feature.h"

namespace ecs {

// Makes systems by id, so that a feature is one constant array of ids, written where its order belongs,
// though its systems stand in many layers. Each layer registers makers for its own; ids that nobody
// registered are left out, as a server does with everything that is only shown. A maker gets the Build: what
// one match's systems are made from.
//
//   constexpr SystemId kBallSystems[] = {SystemId::BallMovement, SystemId::BallShade};
//   registry.Add(SystemId::BallMovement, [](MatchBuild& b) { return
//   std::make_shared<BallMovementSystem>(b.game); }); registry.MakeFeature("Ball Systems", kBallSystems,
//   build);
template <class Id, class Build>
class SystemRegistry {
 public:
  using Maker = std::function<std::shared_ptr<ISystem>(Build&)>;

  void Add(Id id, Maker maker) {
    if (!_makers.emplace(id, std::move(maker)).second)
      throw Error("two makers are registered for one system id");
  }
  // For a match that does something its own way.
  void Replace(Id id, Maker maker) { _makers.insert_or_assign(id, std::move(maker)); }

  // Null when nobody registered the id, or when its maker leaves the system out of this match.
  std::shared_ptr<ISystem> Make(Id id, Build& build) const {
    const auto maker = _makers.find(id);
    return maker == _makers.end() ? nullptr : maker->second(build);
  }

  std::shared_ptr<Feature> MakeFeature(std::string name, std::span<const Id> ids, Build& build) const {
    auto feature = std::make_shared<Feature>(std::move(name));
    for (Id id : ids) {
      if (auto system = Make(id, build)) feature->Add(std::move(system));
    }
    return feature;
  }

 private:
  std::unordered_map<Id, Maker> _makers;
};

}  // namespace ecs
