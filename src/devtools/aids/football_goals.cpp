/*
 * Puts a box at each end line of a football court and takes the boxes away on request. When a
 * match is built, the old boxes go and the new match is remembered; a check in each frame removes
 * them once that match is gone. The switch on the page has no flag of its own: it reads as on
 * exactly while the list of goals isn't empty.
 */
#include "devtools/aids/football_goals.h"

#include "devtools/menu/option.h"
#include "engine/core/frame.h"
#include "engine/core/scene_object.h"
#include "engine/render/renderer.h"
#include "engine/render/solids.h"
#include "match/assembly/client/client_match.h"
#include "match/model/components/football_rules_component.h"
#include "match/model/contexts.h"
#include "match/model/football_court.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "ui/screens/match/built_match.h"

namespace devtools {

using core::Vector3;

FootballGoals::FootballGoals()
    : _built(ui::MatchBuilt.Add([this](const auto&, const match::ClientMatch& match) {
        // This also turns the switch off, so the goals have to be switched on again for each new
        // match.
        DestroyFootballGoals();
        _match = &match;
      })),
      _step(core::Frame::Add(core::Phase::AfterCamera, "football goals",
                             [this] {
                               if (!_match) DestroyFootballGoals();
                             })),
      _page(Add({"Football",
                 {Switch(
                     "Goals", {"Draw"}, [this] { return HasSpawnedGoals(); },
                     [this](bool shown) { Show(shown); })}})) {}

void FootballGoals::Show(bool shown) {
  // Done even when showing, so that a repeated request doesn't put a second pair on top of the
  // first.
  DestroyFootballGoals();
  if (!shown || !_match) return;
  for (const match::GameStateEntity& state :
       _match->Contexts().gameState.GetGroup(match::GameStateMatcher::FootballRules))
    SpawnFootballGoals(*state.footballRules().FootballCourt);
}

void FootballGoals::SpawnFootballGoals(const match::FootballCourt& court) {
  constexpr float height = 3, depth = 0.1f, middle = 1;
  render::Solids box;
  box.Box({}, {court.GoalBounds.y - court.GoalBounds.x, height, depth},
          render::Paint::Hex("FFFFFF", "C8D0E0", "303848"));
  // Both goals share this mesh, while each gets a material of its own.
  const auto mesh = std::make_shared<render::Mesh>(box.Take("FootballGoal"));
  for (const float line : {court.CourtRect.YMax(), court.CourtRect.y}) {
    core::SceneObject& goal = core::SceneObject::Create("FootballGoal");
    goal.GetTransform().SetPosition({0, middle, line});
    goal.Add<render::MeshFilter>(mesh);
    goal.Add<render::MeshRenderer>(std::make_shared<render::Material>());
    _goals.emplace_back(&goal);
  }
}

void FootballGoals::DestroyFootballGoals() {
  // A goal may have been destroyed elsewhere, so each reference is checked first.
  for (const auto& goal : _goals)
    if (goal) goal->Destroy();
  _goals.clear();
}

}  // namespace devtools
