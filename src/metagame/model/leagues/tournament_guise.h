#pragma once

#include "metagame/model/asset.h"

namespace metagame {

// What a tournament is called and looks like: its own metadata says so, and its event's, before players hear more of it.
struct TournamentGuise {
  std::string NameKey;
  Asset CustomizationAsset;

  static TournamentGuise Read(const json::Value& metadata);
};

}  // namespace metagame
