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
  AttributesWrapper Get(std::string_view name) const;  // a new one, for one player of one match

 private:
  struct Preset {
    PhysicsAttributes Physics;
    DeckDependentAttributes DeckDependent;
  };
  core::OrderedMap<std::string, Preset> _presets;
};

}  // namespace match
