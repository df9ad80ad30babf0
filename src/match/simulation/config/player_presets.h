#pragma once

#include "engine/core/ordered_map.h"
#include "match/simulation/config/attributes_wrapper.h"

namespace match {

class ContentReader;

// Ready-made players without characters or gear, from "minimum" to "maximum": for bots and for matches that
// have no lineups.
class PlayerPresets {
 public:
  explicit PlayerPresets(const ContentReader& players);
  // Returns new objects, for one player of one match.
  AttributesWrapper Get(std::string_view name) const;
  AttributesWrapper GetBot(const json::Value& level) const;  // from the "physics" of a bot level

 private:
  struct Preset {
    PhysicsAttributes Physics;
    DeckDependentAttributes DeckDependent;
  };
  core::OrderedMap<std::string, Preset> _presets;
};

}  // namespace match
