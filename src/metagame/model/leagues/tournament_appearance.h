#pragma once

#include "metagame/model/asset.h"

namespace metagame {

// A tournament's name and look. The metadata of the tournament and of its event both contain them; players
// receive the event's first.
struct TournamentAppearance {
  std::string NameKey;
  Asset CustomizationAsset;

  static TournamentAppearance Read(const json::Value& metadata);
};

}  // namespace metagame
