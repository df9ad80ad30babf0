// Components whose fields don't simply travel one after the other (`listed` in the catalogue), and those that
// keep some of their values when the server's component replaces them (`corrected`).

#include "match/ecs/entity.h"
#include "match/model/components/boosters_component.h"
#include "match/model/components/character_random_buff_skill_component.h"
#include "match/model/components/character_spin_buff_component.h"
#include "match/model/components/character_starting_strokes_skill_component.h"
#include "match/model/components/deck_power_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/components/pending_character_spin_buff_component.h"
#include "match/model/components/rally_player_stroke_counter_component.h"
#include "match/model/components/smash360_component.h"
#include "match/model/components/stamina_consumption_modifier_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/components/the_tiger_component.h"
#include "match/model/components/underarm_serve_component.h"
#include "match/model/game_components_lookup.h"
#include "match/model/random_buff_stats.h"
#include "match/model/spin_type.h"
#include "match/model/stroke_type.h"
#include "match/model/target_position.h"
#include "match/serializer/snapshot_fields.h"
#include "match/simulation/trajectory/world_constants.h"

namespace match {

void VisitFields(BoostersComponent& c, SnapshotFields& f) {
  // The owner precedes the list, whose length varies with the number of boosters.
  f(c.OwnerId);
  // Travels as a count and then three values per booster, so two boosters make seven values in
  // all. A reader replaces the list that was there.
  f.Items(c.EquippedBoosters, [&](PlayerBooster& b) { f(b.BoosterId, b.InitialAmount, b.ConsumedAmount); });
}

// The component gives its values out through getters and takes them back through setters, so the
// visitor works on local copies. After reading, these are stored in the component.
void VisitFields(FlightStateComponent& c, SnapshotFields& f) {
  auto position = c.InitialPosition(), velocity = c.InitialVelocity(), restitution = c.Restitution();
  auto power = c.BallPower(), radius = c.RadiusInFlight(), netHeight = c.NetHeight();
  auto netMesh = c.NetMeshBounds();
  auto strokeType = c.StrokeType();
  auto ball = c.BallParameters();
  auto cord = c.CollisionParameters();
  // Without constants, gravity and terminal velocity travel as zeros, so the number of values
  // stays the same and a reader needs no special case.
  float gravity = c.Constants() ? c.Constants()->Gravity : 0;
  core::Vector3 terminalVelocity = c.Constants() ? c.Constants()->TerminalVelocity : core::Vector3();

  f(position, velocity, restitution, power, gravity);
  // Exact applies to the vector as a whole: a deviation of 0.0005 in one coordinate is already a
  // difference, whereas gravity above has the usual tolerance.
  f.Exact(terminalVelocity);
  f(radius, netHeight, netMesh, strokeType);
  // These must still be visited in this place, since a reader expects them in the data. Only the
  // comparer skips them.
  f.Uncompared(ball.radius, cord.restitution, cord.friction);
  // Writers and comparers haven't changed the locals, so they have nothing to store. For a reader
  // the setters come after the last read, so data that ends too early leaves this component's
  // values untouched.
  if (!f.IsReading()) return;

  c.SetInitialPosition(position);
  c.SetInitialVelocity(velocity);
  c.SetRestitution(restitution);
  // Only gravity and the terminal velocity arrive with the snapshot. The other constants come from
  // the reader's world, and World() throws in visitors that don't read, so this must stay behind
  // the return above.
  c.SetConstants(f.World().With(gravity, terminalVelocity));
  c.SetBallPower(power);
  c.SetRadiusInFlight(radius);
  c.SetNetHeight(netHeight);
  c.SetNetMeshBounds(netMesh);
  c.SetStrokeType(strokeType);
  c.SetBallParameters({ball.radius});
  // cord began as a copy of the component's parameters, so anything in it besides restitution and
  // friction keeps its earlier value.
  c.SetCollisionParameters(cord);
}

void VisitFields(StrokeContactComponent& c, SnapshotFields& f) {
  // A reference, so that what a reader assigns ends up in the component itself.
  ScoreVariables& s = c.ScoreVariables;
  f(c.TicksFromInitialPosition, c.StrokeTick, c.StrokePoint, c.StrokeType, c.LongCatch);
  f(s.StrokeDistance, s.BallSpeedAtStrokePosition, s.BallHeight, s.BallRelativeHeight, s.HandicapTime,
    s.Accuracy);
}

// Players

void VisitFields(DeckPowerComponent& c, SnapshotFields& f) { f.Exact(c.DeckPower); }

void VisitFields(StaminaConsumptionModifierComponent& c, SnapshotFields& f) {
  // A modifier of 1.0005 against 1.0 would be within the tolerance, but here it must be reported.
  f.Exact(c.AllStrokesConsumptionModifier);
  f.Uncompared(c.lastStrokeBaseConsumption, c.lastStrokeModifiedConsumption);
}

// If only the server or only the client had counted the last stroke, also corrects the flag that says whether
// the player's stroke was counted.
void Corrected(RallyPlayerStrokeCounterComponent& now, const RallyPlayerStrokeCounterComponent& before,
               ecs::Entity& player) {
  // The new count is already in place and the old one is passed beside it. Going from 3 to 4 sets
  // the flag and from 4 to 3 clears it; equal counts leave it alone, as client and server agree.
  if (now.count != before.count)
    player.SetFlag(GameComponentsLookup::RallyPlayerStrokeCounted, now.count > before.count);
}

// Skills

template <class SpinBuff>
static void VisitSpin(SpinBuff& c, SnapshotFields& f) {
  // Narrowed to 16 bits for the format, where an enum visited directly would take 32.
  int16_t type = static_cast<int16_t>(c.Type);
  f.Short(type);
  c.Type = static_cast<SpinType>(type);
  f(c.BounceHeightFactor, c.BounceSpeedFactor, c.CriticalMultiplier);
}
// Both spin components go through the same template, so a change there alters the format of both.
void VisitFields(CharacterSpinBuffComponent& c, SnapshotFields& f) { VisitSpin(c, f); }
void VisitFields(PendingCharacterSpinBuffComponent& c, SnapshotFields& f) { VisitSpin(c, f); }

void VisitFields(CharacterStartingStrokesSkillComponent& c, SnapshotFields& f) {
  f(c.forehandPowerBuff, c.servePowerBuff, c.numberOfStrokesActive, c.chanceActivate, c.randomCount,
    c.remainingNumberOfStrokes);
  // Excluding this field from the comparison doesn't remove it from the data, so it has to stay
  // between the two groups.
  f.Uncompared(c.lastCheckedOwner);  // a client learns of the opponent's strokes later
  f(c.triggered, c.lastOfficialRallyChecked, c.lastUnofficialRallyChecked);
}

void VisitFields(CharacterRandomBuffSkillComponent& c, SnapshotFields& f) {
  bool hasStats = c.selectedRandomBuffStats != nullptr;
  // The flag tells a reader whether the stats come next. Since a comparer sees it too, stats that
  // exist on one side only show up here as a difference.
  f(c.randomCount, c.lastOfficialRallyChecked, hasStats);
  // At this point a reader may have hasStats true and a null pointer, so the pointer itself is
  // tested before it is followed.
  RandomBuffStats s = c.selectedRandomBuffStats ? *c.selectedRandomBuffStats : RandomBuffStats();
  if (hasStats)
    f(s.servePower, s.serveAccuracy, s.forehandPower, s.forehandAccuracy, s.backhandPower, s.backhandAccuracy,
      s.volleyPower, s.volleyAccuracy, s.stamina, s.speed);
  // Makes a fresh object instead of writing into the old one, which others may share.
  if (f.IsReading()) c.selectedRandomBuffStats = hasStats ? std::make_shared<RandomBuffStats>(s) : nullptr;
}
// The server never sends the skill's options, so the client keeps its own.
void Corrected(CharacterRandomBuffSkillComponent& now, const CharacterRandomBuffSkillComponent& before,
               ecs::Entity&) {
  // Restores the pointer that the server's component has just displaced; the options themselves
  // aren't copied.
  now.randomBuffAttributes = before.randomBuffAttributes;
}

// Signature moves

// Targets come from the move's configuration and never change, so copies share them.
static void VisitTargets(std::shared_ptr<const TargetPositions>& shared, SnapshotFields& f) {
  // Visiting needs a list that can be changed, so a const shared one is copied first, and null
  // becomes an empty list.
  TargetPositions targets = shared ? *shared : TargetPositions();
  // Covers the count as well as the items, so a comparer ignores even lists of different lengths.
  f.WithoutComparing(
      [&] { f.Items(targets, [&](TargetPosition& target) { f(target.center, target.scale); }); });
  // The local list isn't needed any more and is moved into the new shared one.
  if (f.IsReading()) shared = std::make_shared<TargetPositions>(std::move(targets));
}

void VisitFields(TheTigerComponent& c, SnapshotFields& f) {
  // The setup values, here and in the next line, aren't compared, but the running values after
  // them are.
  VisitTargets(c.TargetPositions, f);
  f.Uncompared(c.CriticalMultiplier);
  f(c.RandomCount, c.ChosenIndex, c.LastCheck);
}

void VisitFields(UnderarmServeComponent& c, SnapshotFields& f) {
  VisitTargets(c.TargetPositions, f);
  f.Uncompared(c.CriticalMultiplier, c.ServeAccuracyBuff, c.ChanceActivate);
  f(c.RandomCount, c.ChosenIndex, c.LastCheckTrigger, c.LastCheckCleanUp, c.LastCheckVisual);
}

void VisitFields(Smash360Component& c, SnapshotFields& f) {
  // Even a large difference in these three isn't reported; a different RandomCount or LastCheck
  // is.
  f.Uncompared(c.CriticalMultiplier, c.ChanceActivate, c.MinBallScoreToActivate);
  f(c.RandomCount, c.LastCheck);
}
// The server never sends MinBallScoreIgnoresScoreBuff, so the client keeps its own value.
void Corrected(Smash360Component& now, const Smash360Component& before, ecs::Entity&) {
  now.MinBallScoreIgnoresScoreBuff = before.MinBallScoreIgnoresScoreBuff;
}

}  // namespace match
