#pragma once

#include "match/model/stroke_type.h"

namespace match {
class Contexts;
class GameEntity;
struct GameplayConfig;
struct GameplayRemoteConfig;
}  // namespace match

namespace presentation {

// When and how a player's character prepares to strike.
struct StrokePreparation {
  match::StrokeType type;        // with the strength that the swipe promises
  int32_t start, contact, last;  // ticks; no stroke comes later than `last`

  static StrokePreparation Of(const match::GameEntity& player, const match::Contexts& contexts,
                              const match::GameplayConfig& config,
                              const match::GameplayRemoteConfig& remoteConfig);
  bool Includes(int32_t tick) const { return tick >= start && tick <= last; }
};

// Returns how much faster than its animations the player's character moves.
float PaceOf(const match::GameEntity& player, const match::Contexts& contexts);

// Returns how long the player's swing takes.
int32_t SwingTicks(const match::GameEntity& player, match::StrokeType type, const match::Contexts& contexts,
                   const match::GameplayConfig& config);

// Tells the player's character which kind of stroke it prepares or swings.
void ShowStrokeType(const match::GameEntity& player, match::StrokeType type);

}  // namespace presentation
