/*
 * Describes the look of the signature moves as rows of one constant table and registers a
 * MoveVisualSystem for each row. A row names the move's component and may set its sound, colors,
 * effect parts, stack limit and a function that lights the court. Those functions work out the
 * half to light from the player's position and read the component of their own move, so each must
 * stay in the row of that move. MoveVisual::Of gives access to the same rows by type, and
 * compile-time checks keep the table in line with the list of moves.
 */
#include "match/model/components/back_on_my_feet_component.h"
#include "match/model/components/cant_keep_up_component.h"
#include "match/model/components/cant_touch_this_component.h"
#include "match/model/components/edge_striker_component.h"
#include "match/model/components/one_hit_one_point_component.h"
#include "match/model/components/position_component.h"
#include "match/model/components/sniper_component.h"
#include "match/model/components/the_bastion_component.h"
#include "match/model/components/the_magician_component.h"
#include "match/model/components/the_rockstar_component.h"
#include "match/model/components/the_tiger_component.h"
#include "match/model/components/underarm_serve_component.h"
#include "match/model/components/unstoppable_component.h"
#include "match/model/game_entity.h"
#include "match/model/game_matcher.h"
#include "match/model/target_position.h"
#include "match/simulation/signature_moves/moves.h"
#include "match/simulation/systems/system_registry.h"
#include "presentation/effects/signature_move_court_highlight_area.h"
#include "presentation/signature_moves/move_visual_system.h"

namespace presentation {

namespace {

using match::GameEntity;
using match::HalfCourtSide;
using Court = SignatureMoveCourtHighlightArea;
using G = match::GameMatcher;

constexpr auto PowerSound = match::SmSfxType::Power, AgilitySound = match::SmSfxType::Agility;
// The parts combine as flags. Ghosts isn't among the usual ones, so a row that wants it has to
// name it.
constexpr int Burst = MoveVisual::Burst, Wisp = MoveVisual::Wisp, Trail = MoveVisual::Trail,
              Ghosts = MoveVisual::Ghosts, Usual = Burst | Wisp | Trail;
constexpr core::Vector3 kTilted{0, 0, -90}, kTurned{0, -90, -90};

// Worked out anew from the player's current position on each call, so the result follows the
// player to the other end of the court.
HalfCourtSide OpposingHalf(const GameEntity& player) {
  return match::moves::GetOpposingHalfCourtSide(player.position().Position);
}
bool AimsAtPositiveHalf(const GameEntity& player) { return OpposingHalf(player) == HalfCourtSide::Positive; }

// --- Where to aim, or to stand

void LightNoMansLand(const GameEntity& player, bool, Court& court) {
  court.HighlightNoMansLandArea(AimsAtPositiveHalf(player));
}

void LightServiceBoxes(const GameEntity& player, bool, Court& court) {
  // One call lights one box, so both the deuce side and the other one are asked for.
  for (const bool deuce : {true, false}) court.HighlightServeArea(AimsAtPositiveHalf(player), deuce);
}

void LightLines(const GameEntity& player, bool, Court& court) {
  court.HighlightLines(AimsAtPositiveHalf(player));
}

void LightOtherSide(const GameEntity& player, bool, Court& court) {
  court.HighlightRightOrLeftArea(AimsAtPositiveHalf(player), player.unstoppable().LastSideHit);
}

void LightOuterLines(const GameEntity& player, bool, Court& court) {
  const match::TheMagicianComponent& move = player.theMagician();
  const bool positive = AimsAtPositiveHalf(player);
  // Acts only when the lines differ from what the move wants, which covers both lighting them and
  // putting them out. A new MaxLineDistanceToActivate therefore doesn't alter the width of lines
  // that are already lit.
  if (court.IsOuterLinesHighlighted(positive) == move.VisualEnabled) return;
  court.ConfigureOuterLinesWidth(move.MaxLineDistanceToActivate);
  court.HighlightOuterLines(positive, move.VisualEnabled);
}

void LightTarget(const GameEntity& player, bool hasBounced, Court& court) {
  const match::TheTigerComponent& move = player.theTiger();
  // A spot that was hit stays lit while the ball flies there, but not for the player's next stroke.
  const bool fliesThere =
      match::moves::IsTriggered(player) && player.isRallyPlayerStrokeCounted() && !hasBounced;
  // Without a trigger a chosen spot is lit for aiming. With one it stays lit only while all three
  // conditions above hold: once the ball has bounced, for example, fliesThere is false and the
  // spot goes out. A negative ChosenIndex means that no spot is chosen, and has to be ruled out
  // before the index is cast to size_t below.
  if (move.ChosenIndex < 0 || (player.hasSignatureMoveTrigger() && !fliesThere))
    court.HideDynamicHighlight(OpposingHalf(player));
  else
    court.HighlightDynamicAt(move.TargetPositions->at(size_t(move.ChosenIndex)), OpposingHalf(player));
}

// The opponent mustn't see from where the player will serve.
void LightServingSpot(const GameEntity& player, bool, Court& court) {
  if (!player.isHomeTeam()) return;
  const match::UnderarmServeComponent& move = player.underarmServe();
  // Must come before the lookup, since a negative index cast to size_t would become a huge one.
  if (move.ChosenIndex < 0) return court.HideUnderarmHighlight();
  const core::Vector3 place = player.position().Position;
  const match::CourtServeSide side = match::moves::GetCourtServeSide(place);
  const match::TargetPosition& spot = move.TargetPositions->at(size_t(move.ChosenIndex));
  court.ShowUnderarmHighlight(spot, side, OpposingHalf(player));
  court.SetIsInsideUnderarmTarget(match::moves::PlayerIsInsideTargetArea(spot, place, side));
}

// Ties the system's name, the type and the matcher to one word: MOVE(Sniper) gives
// "SniperVisualSystem", SignatureMoveType::Sniper and G::Sniper. Renaming a move therefore renames
// its system, too.
#define MOVE(name) .System = #name "VisualSystem", .Type = match::SignatureMoveType::name, .Move = G::name
// Reads the limit from the player's component when called, not when the table is built:
// MOST(sniper, MaxStack) returns float(p.sniper().MaxStack). The player must have that component
// by then.
#define MOST(move, field) .MaxStacks = [](const GameEntity& p) { return float(p.move().field); }
#define PERCENTS .MaxStacks = [](const GameEntity&) { return 100.f; }, .IsPercentage = true

// A field that a row leaves out keeps the default from MoveVisual. The fields have to be written
// in the order in which MoveVisual declares them, or the row doesn't compile; that holds for those
// inside the macros as well.
constexpr MoveVisual kMoves[] = {
    {MOVE(StrongArm)},
    {MOVE(FlyingThroughTheField)},
    {MOVE(CantKeepUp), MOST(cantKeepUp, MaxStack), .LightCourt = LightNoMansLand},
    {MOVE(CantTouchThis), MOST(cantTouchThis, MaxStack), .LightCourt = LightServiceBoxes},
    {MOVE(BackOnMyFeet), .Sound = AgilitySound, .Colors = MoveVisual::Agility, .IsDelayed = true,
     MOST(backOnMyFeet, MaxPointDiference)},
    {MOVE(PutOnAShow), .Sound = AgilitySound, .Colors = MoveVisual::Agility, .IsDelayed = true},
    {MOVE(OneHitOnePoint), .IsDelayed = true, MOST(oneHitOnePoint, MaxPointDiference)},
    {MOVE(Hotshot), .IsDelayed = true},
    {MOVE(Relentless), .Parts = Burst | Wisp},
    {MOVE(Resilient), .Colors = MoveVisual::Precision, .IsDelayed = true},
    {MOVE(Unstoppable), MOST(unstoppable, MaxStack), .LightCourt = LightOtherSide},
    {MOVE(Focused), .Parts = Burst | Wisp, PERCENTS},
    {MOVE(Sniper), .Colors = MoveVisual::Precision, MOST(sniper, MaxStack), .LightCourt = LightLines},
    {MOVE(NetRusher), .Sound = AgilitySound, .Colors = MoveVisual::Agility, .IsDelayed = true},
    {MOVE(EdgeStriker), .WispRotation = kTurned, MOST(edgeStriker, MaxStack)},
    {MOVE(TheClutchPerformer), .Parts = Burst | Wisp | Ghosts},
    {MOVE(SteadyHand), .Colors = MoveVisual::Precision, .WispRotation = kTilted, .Parts = Burst | Wisp},
    {MOVE(Adaptable), .Colors = MoveVisual::Precision, .WispRotation = kTilted, .Parts = Burst},
    {MOVE(TheTiger), .WispRotation = kTilted, .Parts = Burst | Wisp, .LightCourt = LightTarget},
    {MOVE(UnderarmServe), .WispRotation = kTilted, .Parts = Burst, .LightCourt = LightServingSpot},
    {MOVE(TheGladiator), .WispRotation = kTilted},
    {MOVE(TheMagician), .Parts = Burst | Wisp | Ghosts, .LightCourt = LightOuterLines},
    {MOVE(GoldenBoy), .IsDelayed = true, .Parts = Wisp, PERCENTS},
    {MOVE(ThePioneer), .WispRotation = kTilted},
    {MOVE(Smash360), .Parts = Burst | Wisp},
    {MOVE(TheBastion), .Sound = AgilitySound, .WispRotation = kTurned, .Parts = Usual | Ghosts,
     MOST(theBastion, MaxStack)},
    {MOVE(TheRockstar), .WispRotation = kTurned, MOST(theRockstar, MaxStack)},
};
#undef MOVE
#undef MOST
#undef PERCENTS

constexpr bool IsShown(match::SignatureMoveType type) {
  return std::ranges::find(kMoves, type, &MoveVisual::Type) != std::end(kMoves);
}
// Stops the build when a move on the SIGNATURE_MOVES list has no row, and names that move in the
// message.
#define CHECK(name) static_assert(IsShown(match::SignatureMoveType::name), #name " needs a row in kMoves");
SIGNATURE_MOVES(CHECK)
#undef CHECK

}  // namespace

// A type without a row gets the one of StrongArm. That second call ends at once because StrongArm
// is in the table; without its row the function would call itself forever. The reference stays
// valid for the whole program, as the table is static.
const MoveVisual& MoveVisual::Of(match::SignatureMoveType type) {
  const MoveVisual* move = std::ranges::find(kMoves, type, &MoveVisual::Type);
  return move == std::end(kMoves) ? Of(match::SignatureMoveType::StrongArm) : *move;
}

void RegisterSignatureMoveSystems(match::SystemRegistry& registry) {
  REGISTER_SYSTEMS(registry, RegisterSignatureMoveHud);
  // The systems are added in the order of the rows, after those of the HUD. Each lambda keeps a
  // reference to its row, not to the loop variable's own storage, so it may be called long after
  // the loop. Every build gets a system of its own, while the row is shared and constant.
  for (const MoveVisual& move : kMoves)
    registry.Add(move.System, [&move](match::MatchBuild& build) {
      return std::make_shared<MoveVisualSystem>(build.Contexts, move);
    });
}

}  // namespace presentation
